import { beforeEach, expect, test } from 'vitest';
import { AmmPairRepository, CurrencyRepository, TrustLineRepository } from '#/storage/repositories';
import { openTestStorage } from '#/storage/testing';
import { showCurrenciesWith } from './trust-line';

const poolCode = `03${'AB'.repeat(19)}`;

beforeEach(async () => {
  await openTestStorage();
  showCurrenciesWith(
    (code) => `<${code}>`,
    (name) => name,
  );
});

async function line(holder: string, issuer: string, currencyCode: string, more = {}) {
  const currency = await CurrencyRepository.upsert({ id: `${issuer}.${currencyCode}`, issuer, currencyCode, ...more });
  return TrustLineRepository.create({ id: `${holder}.${currency.id}}`, currency });
}

test('shows a pool token by the two assets behind it, to everyone who holds it', async () => {
  const first = await line('rA', 'rPool', poolCode);
  const second = await line('rB', 'rPool', poolCode);
  const ofOtherNetwork = await line('rA', 'rOtherPool', poolCode);
  const { currency } = await line('rA', 'rIssuer', 'USD', { issuerAvatarUrl: 'picture' });
  expect(first.getLpAssetPair()).toEqual(['', '']);
  await AmmPairRepository.upsert({ id: poolCode, pairs: ['XRP', currency ?? ''], line: first });

  for (const holder of [first, second]) {
    expect(holder.getLpAssetPair()).toEqual(['XRP', 'picture']);
    expect(holder.getFormattedCurrency()).toBe('XRP / <USD>');
  }
  expect(ofOtherNetwork.getLpAssetPair()).toEqual(['', '']);
  expect(ofOtherNetwork.getFormattedCurrency()).toBe(`<${poolCode}>`);
});

test.each([
  [{}, undefined, 'rIss...er12'],
  [{}, 'rIssuerIssuer12', 'Self issued'],
  [{ issuerName: 'A name of 20 letters' }, undefined, 'A na...ters <USD>'],
])('shows the issuer of %o to %s', async (more, owner, expected) => {
  const token = await line('rA', 'rIssuerIssuer12', 'USD', more);
  expect(token.getFormattedIssuer(owner)).toBe(expected);
  expect(token.getFormattedCurrency()).toBe('<USD>');
  await CurrencyRepository.update({ id: token.currency?.id, name: 'Dollar' });
  expect(token.getFormattedCurrency()).toBe('Dollar');
});
