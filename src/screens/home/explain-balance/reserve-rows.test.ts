/*
 * Checks that `reserveRows` names a purpose for each owner reserve, with real lines from a test
 * storage and labels in English.
 */
import { beforeEach, expect, test } from 'vitest';
import { Localize } from '#/base/localize';
import type { TrustLine } from '#/storage/models/trust-line';
import { CurrencyRepository, TrustLineRepository } from '#/storage/repositories';
import { openTestStorage } from '#/storage/testing';
import { reserveRows } from './reserve-rows';

beforeEach(async () => {
  await openTestStorage();
  await Localize.setLocale('en');
});

async function line(currencyCode: string, more = {}): Promise<TrustLine> {
  const currency = await CurrencyRepository.upsert({ id: currencyCode, issuer: 'rIssuer', currencyCode });
  return TrustLineRepository.create({ id: `line.${currencyCode}`, currency, ...more });
}

/**
 * The two offers are apart and the types unsorted, so the expected rows also prove the grouping
 * and the order.
 */
const objects = ['Offer', 'PayChannel', 'Check', 'Offer'].map((LedgerEntryType) => ({ LedgerEntryType }));

// One token, four objects and three pages make 8, so 2 of 10 are left for the last row. In the
// second case 1 + 4 + 1 = 6 leaves nothing.
test.each([
  [10, 3, ['Check 1', 'Offers (2) 2', 'Payment channel 1', 'NFTokenPages (3) 3', 'Other (see ledger explorer) 2']],
  [6, 1, ['Check 1', 'Offers (2) 2', 'Payment channel 1', 'NFTokenPages 1']],
  // The account has bought or opened more since the count was stored.
  [2, 0, ['Check 1', 'Offers (2) 2', 'Payment channel 1']],
])('lists what %i owner reserves are for', async (ownerCount, nfTokenPages, rows) => {
  // The line with `obligation` must not get a row.
  const lines = [await line('USD'), await line('OWN', { obligation: true })];
  // The type of stored lists has more members than the function reads.
  const account = { ownerCount, lines } as unknown as Parameters<typeof reserveRows>[0];
  const shown = reserveRows(account, { objects, nfTokenPages });
  // The account's row has no count, so `trim` removes the space after its label.
  expect(shown.map(({ label, note = '', count = '' }) => `${label}${note} ${count}`.trim())).toEqual([
    'Wallet reserve',
    'Token(rIssuer) 1',
    ...rows,
  ]);
});
