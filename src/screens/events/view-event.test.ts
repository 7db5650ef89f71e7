/*
 * Checks how `viewEvent` divides amounts into sent, received and possible, and for whom
 * `isServiceFee` sees a fee. The events are built by the ledger factories and viewed from the
 * account `me`.
 */
import { expect, test } from 'vitest';
import { AppConfig } from '#/base/constants';
import { LedgerObjectFactory, TransactionFactory } from '#/ledger/model/factory';
import { isServiceFee, type LedgerEvent, viewEvent } from './view-event';

const me = 'rwN63U6tC4Kp181osbRoFywJurKsG8FDrb';
const friend = 'rMBPiX9d2JDyHxrsg8aYo7BzGgSAhF3uCW';

const sides = { Account: me, Destination: friend };
/**
 * Without affected nodes there are no balance changes, so `movements` has to rely on the amounts
 * that the explainer names. Only a successful payment may count them as moved.
 */
const pay = (parties: object, TransactionResult = 'tesSUCCESS') => {
  const Amount = { mpt_issuance_id: '00000004A407AF5856CCF3C42619DAA925813FC955C72983', value: '7' };
  return TransactionFactory.fromLedger({
    tx: { TransactionType: 'Payment', ...parties, Amount },
    meta: { TransactionResult, AffectedNodes: [] },
  });
};
/**
 * 7000000 drops are 7 XRP, hence the expected "7". An open object isn't a transaction, so its
 * amount stays possible.
 */
const open = (LedgerEntryType: string) =>
  LedgerObjectFactory.fromLedger({ LedgerEntryType, ...sides, Amount: '7000000' }) as LedgerEvent;

test.each<[string, LedgerEvent, object]>([
  ['a multi-purpose token that was sent', pay(sides), { sent: ['7'], received: [], possible: [] }],
  [
    'a multi-purpose token that was received',
    pay({ Account: friend, Destination: me }),
    { sent: [], received: ['7'], possible: [] },
  ],
  [
    'a multi-purpose token whose payment has failed',
    pay(sides, 'tecHOOK_REJECTED'),
    { sent: [], received: [], possible: ['7'] },
  ],
  ["the money in the user's own channel", open('PayChannel'), { sent: [], received: [], possible: ['7'] }],
  ['an escrow that may still return', open('Escrow'), { sent: [], received: [], possible: ['7'] }],
])('shows whether an amount has moved or may still move: %s', (_, item, expected) => {
  const { sent, received, possible } = viewEvent(item, me);
  const valuesOf = (amounts: { value: string }[]) => amounts.map(({ value }) => value);
  expect({ sent: valuesOf(sent), received: valuesOf(received), possible: valuesOf(possible) }).toEqual(expected);
});

test('a service fee is a fee for the payer, but an ordinary payment for the recipient', () => {
  const { feeAccount } = AppConfig;
  // A fee needs both an `InvoiceID` and a delivered amount that is a string, as native amounts
  // are. The test also relies on `feeAccount` being set, since `isServiceFee` returns `false`
  // without it.
  const tx = { TransactionType: 'Payment', Account: me, Destination: feeAccount, Amount: '100', InvoiceID: 'AB' };
  const fee = TransactionFactory.fromLedger({ tx, meta: { delivered_amount: '100' } });
  expect([me, feeAccount].map((viewer) => isServiceFee(fee, viewer))).toEqual([true, false]);
});
