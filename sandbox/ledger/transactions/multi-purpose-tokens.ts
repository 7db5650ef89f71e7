/**
 * Transactions that make multi-purpose tokens and decide who may hold them. This ledger can't pay with them.
 */
import { decodeAccountID } from '#/ledger/codec/address';
import { bytesToHex, numberToBytes } from '#/ledger/codec/bytes';
import { disown, own } from '../accounts';
import { has, withFlag } from '../flags';
import { issuanceKey, mpTokenKey } from '../keys';
import { demand, refuse } from '../results';
import { type Context, transactionType } from './transaction-type';

/** The transaction's flags are stored without a change. */
const issuanceFlags = { locked: 1, canLock: 2, requireAuthorization: 4, canTransfer: 32 };
/**
 * These flags belong to MPTokenIssuanceSet and differ from the stored ones above: 2 means unlock
 * here, but canLock in an issuance.
 */
const [lock, unlock] = [1, 2];
/**
 * This flag is stored in the holder's entry, whereas unauthorize below is a flag of the
 * transaction.
 */
const isAuthorized = 2;
const unauthorize = 1;
/**
 * Fees count in hundred-thousandths, so this is 50 %.
 */
const highestFee = 50_000;

export const mptIssuanceCreate = transactionType({
  asset: 'XRP',
  optional: ['AssetScale', 'MaximumAmount', 'MPTokenMetadata', 'TransferFee'],
  apply(context) {
    const { tx, flags, view, sequence, outcome } = context;
    const { Account, AssetScale, MaximumAmount, MPTokenMetadata, TransferFee } = tx;
    demand(!TransferFee || TransferFee <= highestFee, 'temBAD_TRANSFER_FEE');
    // A fee needs a token that holders can transfer. A missing fee or one of zero passes both
    // checks.
    demand(!TransferFee || has(flags, issuanceFlags.canTransfer), 'temMALFORMED');
    own(context);
    // The ID has 48 hexadecimal digits: 8 for the sequence number and 40 for the issuer's account.
    // The sequence keeps several tokens of one issuer apart.
    const id = bytesToHex(numberToBytes(sequence, 4)) + bytesToHex(decodeAccountID(Account));
    view.set(issuanceKey(id), {
      LedgerEntryType: 'MPTokenIssuance',
      AssetScale,
      Flags: flags,
      Issuer: Account,
      MaximumAmount,
      MPTokenMetadata,
      OutstandingAmount: '0',
      OwnerNode: '0',
      Sequence: sequence,
      TransferFee,
    });
    // The sender can't read the new ID from its own fields, so it is reported with the outcome.
    outcome.identifiers = { mpt_issuance_id: id };
  },
});

export const mptIssuanceDestroy = transactionType({
  asset: 'XRP',
  required: ['MPTokenIssuanceID'],
  apply(context) {
    const { tx, view } = context;
    // This is called only for its checks: the issuance must exist and belong to the sender before
    // anything is deleted.
    ownIssuance(context);
    view.delete(issuanceKey(tx.MPTokenIssuanceID));
    disown(view, tx.Account);
  },
});

/** Locks or unlocks all tokens, or those of one holder. */
export const mptIssuanceSet = transactionType({
  asset: 'XRP',
  required: ['MPTokenIssuanceID'],
  optional: ['Holder'],
  apply(context) {
    const { tx, flags, view } = context;
    const issuance = ownIssuance(context);
    demand(!(has(flags, lock) && has(flags, unlock)), 'temINVALID_FLAG');
    // The permission was fixed when the token was created, and it is needed for locking a single
    // holder as well as for locking all.
    demand(has(issuance.Flags, issuanceFlags.canLock), 'tecNO_PERMISSION');
    // Both kinds of entry use the same bit for locked, so the line below works on either.
    const locked = tx.Holder
      ? (view.find('MPToken', mpTokenKey(tx.MPTokenIssuanceID, tx.Holder)) ?? refuse('tecOBJECT_NOT_FOUND'))
      : issuance;
    // Both flags together were refused above, so the lock flag alone decides the direction. With
    // neither flag, nothing changes.
    if (has(flags, lock | unlock)) locked.Flags = withFlag(locked.Flags, issuanceFlags.locked, has(flags, lock));
  },
});

/** A holder asks for the right to hold the token, and the issuer grants it. */
export const mptAuthorize = transactionType({
  asset: 'XRP',
  required: ['MPTokenIssuanceID'],
  optional: ['Holder'],
  // Three cases share this type. With a Holder, the issuer grants or withdraws the right. Without
  // one, the sender is the holder, who creates an entry, or deletes it if unauthorize is set.
  apply(context) {
    const { tx, flags, view } = context;
    const { Account, Holder, MPTokenIssuanceID } = tx;
    const isTakenBack = has(flags, unauthorize);
    const index = mpTokenKey(MPTokenIssuanceID, Holder ?? Account);
    const token = view.find('MPToken', index);
    if (Holder) {
      // Granting makes sense only for tokens that require it, and ownIssuance makes sure that the
      // sender is the issuer.
      demand(has(ownIssuance(context).Flags, issuanceFlags.requireAuthorization), 'tecNO_AUTH');
      demand(token, 'tecOBJECT_NOT_FOUND');
      // Withdrawing the right only clears the flag. The entry stays with the holder, so no reserve
      // changes hands.
      token.Flags = withFlag(token.Flags, isAuthorized, !isTakenBack);
    } else if (isTakenBack) {
      demand(token, 'tecOBJECT_NOT_FOUND');
      view.delete(index);
      disown(view, Account);
    } else {
      demand(!token, 'tecDUPLICATE');
      const { Issuer } = findIssuance(context);
      // An issuer can't be a holder of its own token, so this case uses findIssuance, which
      // doesn't demand ownership.
      demand(Issuer !== Account, 'tecNO_PERMISSION');
      own(context);
      // The new entry starts without the authorized flag, which the issuer sets in the first case
      // above.
      view.set(index, { LedgerEntryType: 'MPToken', Account, Flags: 0, MPTokenIssuanceID, OwnerNode: '0' });
    }
  },
});

const findIssuance = ({ tx, view }: Context) =>
  view.find('MPTokenIssuance', issuanceKey(tx.MPTokenIssuanceID ?? '')) ?? refuse('tecOBJECT_NOT_FOUND');

/**
 * Finds the issuance and refuses senders other than its issuer, so callers can change or delete it
 * without a check of their own.
 */
function ownIssuance(context: Context) {
  const issuance = findIssuance(context);
  demand(issuance.Issuer === context.tx.Account, 'tecNO_PERMISSION');
  return issuance;
}
