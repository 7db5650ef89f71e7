/**
 * A check. Its receiver may cash it.
 */
import { amountWords, type Explanation, line, transfer } from '#/ledger/model/explanation';
import { AccountID, Amount, Hash256, RippleTime, UInt32, UInt64 } from '#/ledger/model/fields';
import { ledgerObject } from './ledger-object';

/**
 * Turns the field table into typed members over the raw ledger entry. The name `Expiration`
 * matters: `BaseLedgerObject` reads its `Expiry` from it, so `isExpired` and `Date` work here
 * without an override.
 */
export class Check extends ledgerObject('Check', {
  Account: AccountID,
  DestinationTag: UInt32,
  Destination: AccountID,
  SourceTag: UInt32,
  Expiration: RippleTime,
  InvoiceID: Hash256,
  SendMax: Amount,
  DestinationNode: UInt64,
  Sequence: UInt32,
}) {}

/**
 * Only the members that the explanation reads, so that a transaction with the same members fits
 * too.
 */
type CheckTerms = Pick<Check, 'Account' | 'Destination' | 'DestinationTag' | 'SourceTag' | 'SendMax'>;

/** Also explains the transaction that writes the check. */
export const CheckInfo: Explanation<CheckTerms> = {
  label: 'global.check',
  lines: ({ Account, Destination, SourceTag, DestinationTag, SendMax }) => [
    line('events.theCheckIsFromTo', { address: Account, destination: Destination }),
    line('events.theCheckHasASourceTag', { tag: SourceTag }),
    line('events.theCheckHasADestinationTag', { tag: DestinationTag }),
    line('events.maximumAmountCheckIsAllowToDebit', amountWords(SendMax)),
  ],
  end: ({ Destination, DestinationTag }) => ({ address: Destination, tag: DestinationTag }),
  // `SendMax` is an upper limit and nothing moves until the check is cashed, hence a potential
  // effect.
  factor: (item, viewer) => transfer(item, item.SendMax, 'POTENTIAL_EFFECT', viewer),
};
