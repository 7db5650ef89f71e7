/*
 * Checks the way from filters to chips and back: which labels a set of filters gives, how a pool's
 * token is named from storage, and what is left once a chip's fields are removed.
 */
import { expect, test } from 'vitest';
import { AmmPairRepository, TrustLineRepository } from '#/storage/repositories';
import { openTestStorage } from '#/storage/testing';
import { chipsOf, type EventFilters, withoutFields } from './filters';

const silver = '53696C7665720000000000000000000000000000';

// An amount without a comparison has no effect, so it gets no chip. In the last row, the currency
// joins the amount's chip instead of getting its own.
test.each<[EventFilters, string[]]>([
  [{ Amount: '100' }, []],
  [{ AmountIndicator: 'Bigger', Amount: '100' }, ['> 100']],
  [{ Currency: silver, ExpenseType: 'Income' }, ['Silver', 'Incoming']],
  [{ TransactionType: 'NFT', AmountIndicator: 'Smaller', Amount: '10', Currency: silver }, ['NFT', '< 10 Silver']],
])('the filters %j have the chips %j', (filters, labels) =>
  expect(chipsOf(filters).map(({ label }) => label)).toEqual(labels),
);

test("a pool's token has the names of the pool's assets", async () => {
  await openTestStorage();
  const currency = { id: 'rPool.03AB', issuer: 'rPool', currencyCode: '03AB' };
  await TrustLineRepository.create({ id: 'line', currency });
  // The pair is stored under the id of the currency, not under that of the trust line.
  await AmmPairRepository.create({ id: currency.id, pairs: ['XRP', 'USD'] });
  expect(chipsOf({ Currency: '03AB' })).toEqual([{ label: 'XRP / USD', fields: ['Currency'] }]);
});

test('removing the chip of an amount also removes its asset', () => {
  const filters: EventFilters = {
    TransactionType: 'Payment',
    AmountIndicator: 'Bigger',
    Amount: '10',
    Currency: 'XRP',
  };
  // The second chip holds the comparison, the amount and the currency, so only the type remains.
  const [, amount] = chipsOf(filters);
  expect(chipsOf(withoutFields(filters, amount?.fields ?? []))).toEqual([
    { label: 'Payment', fields: ['TransactionType'] },
  ]);
});
