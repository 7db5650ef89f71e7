/**
 * Finds assets by name, code or issuer.
 */
import { isIn } from '#/base/search';
import { NormalizeCurrencyCode } from '#/ledger/model/monetary';
import type { HeldAsset } from '#/screens/components/currency-item/currency-item';

function textsOf(asset: HeldAsset): (string | undefined)[] {
  if (typeof asset === 'string') return [asset];
  const { name, issuerName, currencyCode } = asset.currency ?? {};
  return [name, issuerName, NormalizeCurrencyCode(currencyCode)];
}

export const findAssets = <Asset extends HeldAsset>(assets: readonly Asset[], text: string): readonly Asset[] =>
  text.trim() ? assets.filter((asset) => isIn(textsOf(asset), text)) : assets;
