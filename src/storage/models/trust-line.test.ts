/*
 * Checks how a trust line shows its currency, its issuer and, for the shares of a pool, the two
 * assets behind them. The texts come from linked records: a line leads to its currency, whose id
 * finds the pair, whose assets are plain codes or currencies again.
 */
import { beforeEach, expect, test } from 'vitest';
import '#/base/localize';
import { AmmPairRepository, CurrencyRepository, TrustLineRepository } from '#/storage/repositories';
import { openTestStorage, restartTestStorage } from '#/storage/testing';
import { showCurrenciesWith } from './trust-line';

const poolCode = `03${'AB'.repeat(19)}`;

beforeEach(async () => {
  await openTestStorage();
  // With these simple formatters, angle brackets in an expected text prove that it was made from a
  // code and not from a name.
  showCurrenciesWith(
    (code) => `<${code}>`,
    (name) => name,
  );
});

async function line(holder: string, issuer: string, currencyCode: string, more = {}) {
  const currency = await CurrencyRepository.upsert({ id: `${issuer}.${currencyCode}`, issuer, currencyCode, ...more });
  return TrustLineRepository.create({ id: `${holder}.${currency.id}}`, currency });
}

test('shows the shares of a pool by its two assets, to all holders', async () => {
  const first = await line('rA', 'rPool', poolCode);
  const second = await line('rB', 'rPool', poolCode);
  const ofOtherPool = await line('rA', 'rOtherPool', poolCode);
  const { currency } = await line('rA', 'rIssuer', 'USD', { issuerAvatarUrl: 'picture' });
  expect(first.getLpAssetPair()).toEqual(['', '']);
  // The pair names `first` as its line, yet `second` must find it too, which works through the id
  // of the currency they share.
  await AmmPairRepository.upsert({ id: first.currency?.id, pairs: ['XRP', currency ?? ''], line: first });
  await AmmPairRepository.upsert({ id: ofOtherPool.currency?.id, pairs: ['XRP', 'XAH'], line: ofOtherPool });

  for (const holder of [first, second]) {
    expect(holder.getLpAssetPair()).toEqual(['XRP', 'picture']);
    expect(holder.getFormattedCurrency()).toBe('XRP / <USD>');
  }
  expect(ofOtherPool.getFormattedCurrency()).toBe('XRP / XAH');
});

test('finds pools that an earlier release has stored', async () => {
  const held = await line('rA', 'rPool', poolCode);
  // These ids are codes alone. The restart gives the first pair the id of its line's currency. The
  // second has no line to take one from, and disappears.
  const formerIds = [poolCode, `03${'CD'.repeat(19)}`];
  await AmmPairRepository.upsert({ id: formerIds[0], pairs: ['XRP', 'XAH'], line: held });
  await AmmPairRepository.upsert({ id: formerIds[1], pairs: ['XRP', 'XAH'] });
  await restartTestStorage();
  expect([...AmmPairRepository.findAll()].map(({ id }) => id)).toEqual([held.currency?.id]);
  expect(TrustLineRepository.findAll()[0]?.getFormattedCurrency()).toBe('XRP / XAH');
});

test.each([
  [{}, undefined, 'rIss...er12'],
  [{}, 'rIssuerIssuer12', 'Self issued'],
  [{ issuerName: 'A name of 20 letters' }, undefined, 'A na...ters <USD>'],
])('shows the issuer of %o to %s', async (more, owner, expected) => {
  const token = await line('rA', 'rIssuerIssuer12', 'USD', more);
  expect(token.getFormattedIssuer(owner)).toBe(expected);
  expect(token.getFormattedCurrency()).toBe('<USD>');
  // `token` isn't read again, because it sees the new name through its link to the currency.
  await CurrencyRepository.update({ id: token.currency?.id, name: 'Dollar' });
  expect(token.getFormattedCurrency()).toBe('Dollar');
});
