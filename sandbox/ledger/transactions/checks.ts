/*
 * Lets an account promise an amount that the destination collects later. Creating a check stores
 * an entry and moves no funds, so the writer may turn out to have too little when the check is
 * cashed. Cashing and cancelling look the entry up by `CheckID`, and both delete it through
 * `remove`, the counterpart of the `own` in `checkCreate`.
 */
import { disown, findDestination, own } from '../accounts';
import { amountOf, assetOf, isSameAsset, least, quantityOf } from '../amounts';
import type { Check } from '../entries';
import { accountFlags, has } from '../flags';
import { move, passOn, spendable } from '../funds';
import { checkKey } from '../keys';
import { demand, refuse } from '../results';
import { hasExpired } from '../time';
import type { View } from '../view';
import { transactionType } from './transaction-type';

export const checkCreate = transactionType({
  required: ['Destination', 'SendMax'],
  optional: ['DestinationTag', 'Expiration', 'InvoiceID'],
  apply(context) {
    const { tx, view, now, sequence } = context;
    const { Account, Destination, SendMax, DestinationTag, SourceTag, Expiration, InvoiceID } = tx;
    demand(Account !== Destination, 'temREDUNDANT');
    demand(quantityOf(SendMax).gt(0), 'temBAD_AMOUNT');
    const destination = findDestination(context, Destination);
    demand(!has(destination.Flags, accountFlags.disallowIncomingCheck), 'tecNO_PERMISSION');
    // An `Expiration` equal to the current time is refused too, since it already counts as
    // expired.
    demand(!hasExpired(tx, now), 'tecEXPIRED');
    own(context);
    view.set(checkKey(Account, sequence), {
      LedgerEntryType: 'Check',
      Account,
      Destination,
      DestinationNode: '0',
      DestinationTag,
      Expiration,
      Flags: 0,
      InvoiceID,
      OwnerNode: '0',
      SendMax,
      Sequence: sequence,
      SourceTag,
    });
  },
});

/** Pays an exact amount, or as much as possible above a minimum. */
export const checkCash = transactionType({
  required: ['CheckID'],
  optional: ['Amount', 'DeliverMin'],
  apply(context) {
    const { tx, view, now, outcome } = context;
    const { Account, CheckID, Amount, DeliverMin } = tx;
    // The least that has to arrive. With `Amount` it is also the most, which makes the payment
    // exact. With `DeliverMin` the most is the whole `SendMax`.
    const least_ = Amount ?? DeliverMin;
    demand(least_ && !(Amount && DeliverMin), 'temMALFORMED');
    demand(quantityOf(least_).gt(0), 'temBAD_AMOUNT');
    const check = view.find('Check', CheckID) ?? refuse('tecNO_ENTRY');
    demand(check.Destination === Account, 'tecNO_PERMISSION');
    demand(!hasExpired(check, now), 'tecEXPIRED');
    const asset = assetOf(check.SendMax);
    demand(isSameAsset(asset, assetOf(least_)), 'temMALFORMED');
    demand(quantityOf(least_).lte(quantityOf(check.SendMax)), 'tecPATH_PARTIAL');

    // Removes the check first, because its reserve may be needed for the payment.
    remove(view, CheckID, check);
    const budget = quantityOf(check.SendMax);
    const most = quantityOf(Amount ?? check.SendMax);
    // For example, `SendMax` is 10,000,000 drops and the writer can spend 6,000,000. A
    // `DeliverMin` of 4,000,000 then delivers 6,000,000, while an `Amount` of 8,000,000 fails the
    // check that follows.
    const value = asset.issuer
      ? passOn(context, asset, check.Account, Account, { most, budget })
      : least(most, spendable(context, check.Account, asset));
    demand(value.gte(quantityOf(least_)), 'tecPATH_PARTIAL');
    if (!asset.issuer) move(view, asset, check.Account, Account, value);
    outcome.delivered = amountOf(asset, value);
  },
});

export const checkCancel = transactionType({
  required: ['CheckID'],
  apply({ tx, view, now }) {
    const check = view.find('Check', tx.CheckID) ?? refuse('tecNO_ENTRY');
    // Either party may cancel at any time, others only after the expiry. Without an `Expiration`,
    // nobody but the two can remove the check.
    const isParty = [check.Account, check.Destination].includes(tx.Account);
    demand(isParty || hasExpired(check, now), 'tecNO_PERMISSION');
    remove(view, tx.CheckID, check);
  },
});

/**
 * The entry counts for the account that wrote the check, so `disown` gets that account and not the
 * sender of the transaction.
 */
function remove(view: View, index: string, { Account }: Check): void {
  view.delete(index);
  disown(view, Account);
}
