/**
 * Deletes the sender's account. Its remaining balance goes to another account.
 */
import { amountWords, type Explanation, hasFailed, line, transfer } from '#/ledger/model/explanation';
import { AccountID, type AmountValue, STArray, UInt32 } from '#/ledger/model/fields';
import { transaction } from '#/ledger/model/transaction';
import { deliveredAmount } from './outcome';

export class AccountDelete extends transaction('AccountDelete', {
  Destination: AccountID,
  DestinationTag: UInt32,
  CredentialIDs: STArray,
}) {
  /** `undefined` until the account is deleted. */
  get DeliveredAmount(): AmountValue | undefined {
    // Reads the metadata, not the transaction's own fields, because the transaction names a
    // receiver but no amount.
    return deliveredAmount(this._meta);
  }
}

export const AccountDeleteInfo: Explanation<AccountDelete> = {
  label: 'events.deleteAccount',

  lines(item) {
    // Takes only the first decrease. If there is none, `remainder` is `undefined`, and
    // `amountWords` is called with that.
    const [remainder] = item.BalanceChange().DEC;
    return [
      hasFailed(item)
        ? `This is an ${item.Type} transaction`
        : line('events.itDeletedAccount', { address: item.Account }),
      line('events.itWasInstructedToDeliverTheRemainingBalanceOf', {
        ...amountWords(remainder),
        destination: item.Destination,
      }),
      line('events.theTransactionHasASourceTag', { tag: item.SourceTag }),
      line('events.theTransactionHasADestinationTag', { tag: item.DestinationTag }),
    ];
  },

  // The tag goes along with the address, since several customers of one receiver can share an
  // account.
  end: ({ Destination, DestinationTag }) => ({ address: Destination, tag: DestinationTag }),

  // Uses the amount from the metadata, not the decrease that `lines` shows. Until the account is
  // deleted, `transfer` therefore gets `undefined` as its amount.
  factor: (item, viewer) => transfer(item, item.DeliveredAmount, 'IMMEDIATE_EFFECT', viewer),
};
