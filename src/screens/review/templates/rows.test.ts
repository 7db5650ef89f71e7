/*
 * Checks the rows as plain data, without drawing anything. Drafts are made by `TransactionFactory`
 * and passed through `sharedRows`, while amounts, accounts and currency names are tested directly
 * on their helpers. The expectations include exact captions, so a changed translation fails them
 * just like a changed order.
 */
import { expect, test, vi } from 'vitest';
import { classicAddressToXAddress } from '#/ledger/codec/address';
import { TransactionFactory } from '#/ledger/model/factory';
import { LedgerService } from '#/ledger/network/ledger-service';
import { account, amount, currencyName, rowsOf, shown } from './rows';
import { sharedRows } from './shared-rows';

/**
 * Memos and long currency codes carry text as hex of its UTF-8 bytes: "T1" becomes "5431".
 */
const hex = (text: string) => Buffer.from(text).toString('hex').toUpperCase();
const memo = (type: string, data: string) => ({ Memo: { MemoType: hex(type), MemoData: hex(data) } });

// Also covers a `Sequence` of 0, which must keep its row, because only `undefined` means that a
// member is missing.
test('shows the members that any transaction may have in a fixed order', () => {
  const item = TransactionFactory.getTransaction({
    TransactionType: 'Payment',
    Flags: 0x20000,
    Memos: [memo('T1', 'D1'), memo('T2', 'D2')],
    Signers: [{ Signer: { Account: 'rOne' } }, { Signer: { Account: 'rTwo' } }],
    Sequence: 0,
    TicketSequence: 5,
    OperationLimit: 7,
    NetworkID: 21337,
    Delegate: 'rDelegate',
    HookParameters: [{ HookParameter: { HookParameterName: '01', HookParameterValue: '02' } }],
  });
  // Joins the values in the order in which the row's properties were set, so that order matters
  // too. The second signer has the caption `undefined`, which `join` turns into nothing, hence the
  // two spaces before `rTwo`.
  const rows = shown(rowsOf(sharedRows(item))).map((row) =>
    Object.values({ ...row })
      .flat()
      .join(' '),
  );
  expect(rows).toEqual([
    'account Delegate rDelegate',
    'chips 01 02 Hook parameters',
    'text Network ID 21337',
    'text Operation limit 7',
    'text Ticket Sequence 5',
    'text Sequence 0',
    'account Signers rOne',
    'account  rTwo',
    'text Memo T1\nD1T2\nD2',
    'text Flags tfPartialPayment',
  ]);
});

test('shows the expiry as a date, even if the request only has a number of ledgers', () => {
  vi.spyOn(LedgerService, 'getLedgerStatus').mockReturnValue({ Fee: 12, LastLedger: 90_000_000 });
  // A fixed clock makes the two dates comparable, since the expiry is calculated from the current
  // time.
  vi.spyOn(Date, 'now').mockReturnValue(Date.UTC(2026, 0, 1));
  // The date is the second line of the row's text.
  const timeOf = (LastLedgerSequence: number) => {
    const item = TransactionFactory.getTransaction({ TransactionType: 'Payment', LastLedgerSequence });
    return Object(sharedRows(item).LastLedgerSequence).text.split('\n')[1];
  };
  expect(timeOf(32_000)).toMatch(/2026/);
  // A small number counts from the last ledger: 90,000,000 + 32,000 = 90,032,000, so both must
  // give the same time.
  expect(timeOf(32_000)).toBe(timeOf(90_032_000));
});

test('an amount names its issuer, unless people see the same one above it', () => {
  const dollars = { currency: 'USD', value: '5', issuer: 'rBank' };
  expect(amount('global.amount', dollars, 'rOtherBank')).toHaveProperty('issuer', 'rBank');
  expect(amount('global.amount', dollars, 'rBank')).not.toHaveProperty('issuer');
});

// A long code has 40 hex digits, so the zeros fill up the rest. "000 XRP" has 7 bytes, or 14
// digits, and needs 26 zeros. The hidden character alone takes 3 bytes, so the last text has 8
// bytes and needs 24.
test.each([
  ['USD', 'USD'],
  ['XRP', 'XRP'],
  // Without the quotes, "5 000 XRP" would look like five thousand.
  [`${hex('000 XRP')}${'0'.repeat(26)}`, '“000 XRP”'],
  // The hidden character turns the text around, so that it would read "1,000".
  [`${hex('\u202e000,1')}${'0'.repeat(24)}`, '“000,1”'],
])('shows the currency %s as %s', (code, name) => expect(currencyName(code)).toBe(name));

test('splits an X-address into address and tag', () => {
  const address = 'rMBPiX9d2JDyHxrsg8aYo7BzGgSAhF3uCW';
  // The tag inside the address is used if there is one. An address made without a tag keeps the
  // tag that is passed separately, here 3.
  expect(account('global.to', classicAddressToXAddress(address, 12, false))).toMatchObject({ address, tag: 12 });
  expect(account('global.to', classicAddressToXAddress(address, false, false), 3)).toMatchObject({ address, tag: 3 });
});
