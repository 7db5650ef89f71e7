import type { SignableTransaction } from '#/ledger/model/factory';
import type { Payload } from '#/services/payload/payload';
import type { Account } from '#/storage/models/account';

/** A template that still misses something holds back the slide with `useHold`. */
export interface TemplateProps {
  /** The account that signs. */
  source: Account;
  /** The transaction that will be signed. Templates fill it in. */
  transaction: SignableTransaction;
  payload: Payload;
  /** Draws the rest of the review again. Call it after each change of the transaction. */
  forceRender: () => void;
  setServiceFee: (drops: number) => void;
  /** Call it if the ledger only accepts this account as the signer. */
  preferSource: (address: string) => void;
}

/** The props of a template for one type of transaction. */
export type PropsFor<Item> = Omit<TemplateProps, 'transaction'> & { transaction: SignableTransaction & Item };
