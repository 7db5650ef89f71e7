/*
 * Checks the percentage that calculateTransferFee derives from the balance changes of made-up
 * payments. The helpers write ledger metadata: `line` changes a token balance on a trust line, and
 * `spent` lowers a native balance. The table then pairs a payment with the account that views it,
 * because the same payment gives sender and receiver different percentages.
 */
import { expect, test } from 'vitest';
import { TransactionFactory } from '#/ledger/model/factory';
import { calculateTransferFee } from './transfer-fee';

const [sender, receiver, issuer] = ['rSender', 'rReceiver', 'rIssuer'];

/** The issuer is on the low side of the trust line. */
const line = (holder: string, before: string, after: string) => ({
  ModifiedNode: {
    LedgerEntryType: 'RippleState',
    FinalFields: {
      Balance: { currency: 'USD', value: `-${after}` },
      LowLimit: { issuer },
      HighLimit: { issuer: holder },
    },
    PreviousFields: { Balance: { value: `-${before}` } },
  },
});

/**
 * The issuer's debt falls by 5 here, which looks like a gain on his side. It must not count as a
 * fee, because he is the destination himself.
 */
const refund = TransactionFactory.fromLedger({
  tx: {
    TransactionType: 'Payment',
    Account: sender,
    Destination: issuer,
    Amount: { currency: 'USD', issuer, value: '5' },
  },
  meta: { AffectedNodes: [line(sender, '5', '0')] },
});

/**
 * The receiver gains 100 in each case, from 5 to 105, so what the sender spends above 100 stays
 * with the issuer. With '101', the sender goes from 1000 to 899 and the issuer keeps 1.
 */
const payment = (spent: string, Amount: unknown = { currency: 'USD', issuer, value: '100' }) =>
  TransactionFactory.fromLedger({
    tx: { TransactionType: 'Payment', Account: sender, Destination: receiver, Amount, SendMax: Amount },
    meta: { AffectedNodes: [line(sender, '1000', String(1000 - Number(spent))), line(receiver, '5', '105')] },
  });

/** An account that has paid in the native asset. */
const spent = (Account: string, drops: number) => ({
  ModifiedNode: {
    LedgerEntryType: 'AccountRoot',
    FinalFields: { Account, Balance: '50000000' },
    PreviousFields: { Balance: String(50000000 + drops) },
  },
});

/** The tokens become the native asset on their way, because somebody's offer buys them. */
const exchange = (...offers: object[]) =>
  TransactionFactory.fromLedger({
    tx: {
      TransactionType: 'Payment',
      Account: sender,
      Destination: receiver,
      Amount: '2000000',
      SendMax: { currency: 'USD', issuer, value: '101' },
    },
    meta: { AffectedNodes: [line(sender, '1000', '899'), ...offers] },
  });

// The fee is relative to what the viewer has moved: 1 of 101 is 0.99 % for the sender, 1 of 100 is
// 1 % for the receiver. Spending 100.01 gives 0.01 after rounding, but 100.000001 rounds to 0 and
// therefore gives `undefined`.
test.each([
  ['the sender', payment('101'), sender, '0.99'],
  ['the receiver', payment('101'), receiver, '1'],
  ['the issuer (none)', payment('101'), issuer, undefined],
  ['a sender who has paid no fee (none)', payment('100'), sender, undefined],
  ['a sender who has paid a small fee', payment('100.01'), sender, '0.01'],
  ['a sender whose amount was rounded (none)', payment('100.000001'), sender, undefined],
  ['a holder who has given tokens back to their issuer (none)', refund, sender, undefined],
  [
    'a sender whose tokens a trader has bought',
    exchange(line('rTrader', '5', '105'), spent('rTrader', 2e6)),
    sender,
    '0.99',
  ],
  ['a sender whose tokens the issuer has bought (none)', exchange(spent(issuer, 2e6)), sender, undefined],
  [
    'a sender whose tokens the issuer and a trader have bought (none)',
    exchange(line('rTrader', '5', '55'), spent('rTrader', 1e6), spent(issuer, 1e6)),
    sender,
    undefined,
  ],
  ['a sender who has paid in the native asset (none)', payment('101', '1000000'), sender, undefined],
])('computes the fee for %s', (_, item, viewer, fee) => expect(calculateTransferFee(item, viewer)).toBe(fee));
