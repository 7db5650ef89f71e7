import type { SignableTransaction } from '#/ledger/model/factory';
import type { Payload } from '#/services/payload/payload';
import type { Account } from '#/storage/models/account';

export interface TemplateProps {
  /** The account that signs. */
  source: Account;
  /** What will be signed. Templates complete it. */
  transaction: SignableTransaction;
  payload: Payload;
  /** Holds the slide back as long as something is missing. */
  setReady: (isReady: boolean) => void;
  /** Whatever else is drawn of the transaction is drawn again. */
  forceRender: () => void;
  /** In drops. */
  setServiceFee: (drops: number) => void;
}

/** For the template of one type. */
export type PropsFor<Item> = Omit<TemplateProps, 'transaction'> & { transaction: SignableTransaction & Item };
