/**
 * Finds assets by name, code or issuer.
 */
import { isIn } from '#/base/search';
import { NormalizeCurrencyCode } from '#/ledger/model/monetary';
import type { HeldAsset } from '#/screens/components/currency-item/currency-item';
import { isPoolToken } from '#/storage/models/trust-line';

function textsOf(asset: HeldAsset): (string | undefined)[] {
  if (typeof asset === 'string') return [asset];
  const { name, issuerName, currencyCode } = asset.currency ?? {};
  // The token of a pool has no name of its own. People see the names of the pool's assets, as in "XRP / EUR", and may type
  // them without the spaces.
  const poolName = currencyCode && isPoolToken(currencyCode) ? asset.getFormattedCurrency() : undefined;
  return [name, issuerName, NormalizeCurrencyCode(currencyCode), poolName, poolName?.replaceAll(' ', '')];
}

export const findAssets = <Asset extends HeldAsset>(assets: readonly Asset[], text: string): readonly Asset[] =>
  text.trim() ? assets.filter((asset) => isIn(textsOf(asset), text)) : assets;
