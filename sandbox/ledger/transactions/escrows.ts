/**
 * Escrows of the native asset.
 */
import { sha256 } from '@noble/hashes/sha2.js';
import { bytesToHex, hexToBytes } from '#/ledger/codec/bytes';
import { disown, findAccount, findDestination, own, pay, reserveOf } from '../accounts';
import { decimal, isToken, quantityOf } from '../amounts';
import { escrowKey } from '../keys';
import { demand, refuse } from '../results';
import { type Context, transactionType } from './transaction-type';

/**
 * Takes the amount out of the sender's balance and records it in an entry, until `close` pays it
 * to the destination or back to the owner.
 */
export const escrowCreate = transactionType({
  required: ['Amount', 'Destination'],
  optional: ['CancelAfter', 'Condition', 'DestinationTag', 'FinishAfter'],
  apply(context) {
    const { tx, view, account, balanceBefore, network, now, sequence } = context;
    const { Account, Amount, Destination, CancelAfter, FinishAfter, Condition, DestinationTag, SourceTag } = tx;
    demand(!isToken(Amount) && quantityOf(Amount).gt(0), 'temBAD_AMOUNT');
    demand(CancelAfter || FinishAfter, 'temBAD_EXPIRATION');
    demand(!CancelAfter || !FinishAfter || CancelAfter > FinishAfter, 'temBAD_EXPIRATION');
    // With `CancelAfter` alone, nothing would hold the payment back, so a condition is needed.
    demand(FinishAfter || Condition, 'temMALFORMED');
    demand(
      [CancelAfter, FinishAfter].every((time) => !time || time > now),
      'tecNO_PERMISSION',
    );
    findDestination(context, Destination);
    own(context);
    // The amount must fit on top of the reserve, so that the reserve can't be locked up in an
    // escrow.
    demand(decimal(balanceBefore).gte(reserveOf(network, account.OwnerCount).plus(Amount)), 'tecUNFUNDED');
    // `Amount` is a text of drops here, since tokens were refused above. The minus sign turns the
    // payment into a debit.
    pay(account, `-${Amount}`);
    view.set(escrowKey(Account, sequence), {
      LedgerEntryType: 'Escrow',
      Account,
      Amount,
      CancelAfter,
      Condition,
      Destination,
      DestinationNode: '0',
      DestinationTag,
      FinishAfter,
      Flags: 0,
      OwnerNode: '0',
      SourceTag,
    });
  },
});

/**
 * The extra fee grows with the fulfillment, which has two hex characters per byte. A text of 72
 * characters is 36 bytes long, so it costs 32 + 2 = 34 base fees more.
 */
export const escrowFinish = transactionType({
  required: ['Owner'],
  optional: ['Condition', 'EscrowID', 'Fulfillment', 'OfferSequence'],
  // Checking the fulfillment costs more.
  extraFee: ({ Fulfillment }, { baseFee }) =>
    Fulfillment ? baseFee * (32 + Math.floor(Fulfillment.length / 2 / 16)) : 0,
  apply(context) {
    const { tx, now } = context;
    const { index, escrow } = findEscrow(context);
    const { FinishAfter, CancelAfter, Condition } = escrow;
    // Finishing and cancelling never overlap. With `FinishAfter` 100 and `CancelAfter` 200, the
    // escrow can be finished from 101 to 200 and cancelled from 201.
    demand(!FinishAfter || now > FinishAfter, 'tecNO_PERMISSION');
    demand(!CancelAfter || now <= CancelAfter, 'tecNO_PERMISSION');
    // The transaction must repeat the stored condition exactly, so naming one for an escrow that
    // has none fails too.
    const isFulfilled = Condition === tx.Condition && (!Condition || Condition === conditionOf(tx.Fulfillment));
    demand(isFulfilled, 'tecCRYPTOCONDITION_ERROR');
    close(context, index, escrow.Account, escrow.Destination, escrow.Amount);
  },
});

export const escrowCancel = transactionType({
  required: ['Owner'],
  optional: ['EscrowID', 'OfferSequence'],
  apply(context) {
    const { index, escrow } = findEscrow(context);
    // An escrow without `CancelAfter` can't be cancelled at all.
    demand(escrow.CancelAfter && context.now > escrow.CancelAfter, 'tecNO_PERMISSION');
    close(context, index, escrow.Account, escrow.Account, escrow.Amount);
  },
});

function findEscrow({ tx, view }: Context) {
  const { Owner = '', OfferSequence, EscrowID } = tx;
  demand(OfferSequence !== undefined || EscrowID, 'temMALFORMED');
  // Without an `EscrowID`, the key is built as in `escrowCreate`: from the owner and the sequence
  // number of the transaction that created the escrow.
  const index = EscrowID ?? escrowKey(Owner, OfferSequence ?? 0);
  const escrow = view.find('Escrow', index) ?? refuse('tecNO_TARGET');
  return { index, escrow };
}

/**
 * The owner and the receiver are separate, because the entry counts for the owner even if the
 * destination gets the drops.
 */
function close({ view }: Context, index: string, owner: string, receiver: string, drops: string): void {
  const account = findAccount(view, receiver) ?? refuse('tecNO_DST');
  pay(account, drops);
  view.delete(index);
  disown(view, owner);
}

/**
 * Calculates the published form of the condition from its fulfillment, for secrets of up to 127 bytes. Returns
 * `undefined` for any other text.
 */
function conditionOf(fulfillment = ''): string | undefined {
  const [, length = '', secret = ''] = fulfillment.match(/^A0..80(..)((?:..)*)$/) ?? [];
  // Without a match the empty length gives `NaN`, which differs from 0, so other texts end here as
  // well. Otherwise the length byte must agree with the secret: '20' requires 64 hex characters.
  if (Number.parseInt(length, 16) !== secret.length / 2) return undefined;
  return `A0258020${bytesToHex(sha256(hexToBytes(secret)))}8101${length}`;
}
