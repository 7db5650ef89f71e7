/*
 * Checks which amount of a multi-purpose token each person sees when the metadata differs from
 * what the transaction asked for. Every row gives a transaction, the ledger entries it changed,
 * and the text expected for the three people and a stranger. The test wraps the entries in
 * successful metadata, and `tell` turns it all into the views to compare.
 */
import { expect, test } from 'vitest';
import type { Json } from '#/ledger/model/fields';
import { tell } from '#/ledger/model/testing';

const people = { issuer: 'rIssuer', holder: 'rHolder', friend: 'rFriend' };
const { issuer, holder, friend } = people;
const id = '000010952ECE2AFC727F1C67EF568F360A2D92CB7C29FF7C';
const tokens = (value: string) => ({ mpt_issuance_id: id, value });

/** The ledger leaves out a balance of 0. */
const balance = (Account: string, before?: string, after?: string) => ({
  ModifiedNode: {
    LedgerEntryType: 'MPToken',
    FinalFields: { Account, MPTokenIssuanceID: id, MPTAmount: after },
    PreviousFields: { MPTAmount: before },
  },
});
const pay = (Account: string, Destination: string, value: string) => ({
  TransactionType: 'Payment',
  Account,
  Destination,
  Amount: tokens(value),
});
/**
 * Holds the amount that was locked, because `EscrowFinish` itself names none.
 */
const escrow = { Account: holder, Destination: friend, Amount: tokens('100') };

// Amounts follow from the balances. The holder falls from 500 to 390 and sees -110, while the
// friend sees +100. In the escrow row, the friend rises from 7 to 98 and sees +91, but the others
// see the locked 100. A sign appears only for those who gain or lose.
test.each<[string, tx: Json, nodes: Json[], views: Record<keyof typeof people | 'stranger', string>]>([
  [
    'a payment with a fee',
    pay(holder, friend, '100'),
    [balance(friend, undefined, '100'), balance(holder, '500', '390')],
    { issuer: 'Payment, 100', holder: 'Payment, -110', friend: 'Payment, +100', stranger: 'Payment, 100' },
  ],
  [
    'a payment that arrives in part',
    pay(issuer, friend, '1000'),
    [balance(friend, '5', '95')],
    { issuer: 'Payment, -90', holder: 'Payment, 90', friend: 'Payment, +90', stranger: 'Payment, 90' },
  ],
  [
    'a payment that returns a part to the issuer',
    pay(holder, issuer, '1000'),
    [balance(holder, '60')],
    { issuer: 'Payment, +60', holder: 'Payment, -60', friend: 'Payment, 60', stranger: 'Payment, 60' },
  ],
  [
    'a clawback of more than there is',
    { TransactionType: 'Clawback', Account: issuer, Holder: holder, Amount: tokens('1000') },
    [balance(holder, '50')],
    { issuer: 'Clawback, +50', holder: 'Clawback, -50', friend: 'Clawback, 50', stranger: 'Clawback, 50' },
  ],
  [
    'an escrow with a fee',
    { TransactionType: 'EscrowFinish', Account: friend, Owner: holder, OfferSequence: 7 },
    [{ DeletedNode: { LedgerEntryType: 'Escrow', FinalFields: escrow } }, balance(friend, '7', '98')],
    {
      issuer: 'Finish escrow, 100',
      holder: 'Finish escrow, 100',
      friend: 'Finish escrow, +91',
      stranger: 'Finish escrow, 100',
    },
  ],
])('of a multi-purpose token, people see what has moved: %s', (name, tx, AffectedNodes, views) => {
  const meta = { TransactionResult: 'tesSUCCESS', AffectedNodes };
  // Compares all four views at once, so a wrong sign for one person fails the row.
  expect(tell({ name, people, tx, meta }).views).toEqual(views);
});
