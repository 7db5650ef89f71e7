/**
 * Finds assets by what people know them by: name, code or issuer.
 */
import { NormalizeCurrencyCode } from '#/ledger/model/monetary';
import type { Asset } from '#/screens/components/currency-item/currency-item';

function textsOf(asset: Asset): (string | undefined)[] {
  if (typeof asset === 'string') return [asset];
  const { name, issuerName, currencyCode } = asset.currency ?? {};
  return [name, issuerName, NormalizeCurrencyCode(currencyCode)];
}

export function findAssets(assets: readonly Asset[], text: string): readonly Asset[] {
  const wanted = text.toLowerCase();
  if (!wanted) return assets;
  return assets.filter((asset) => textsOf(asset).some((known) => known?.toLowerCase().includes(wanted)));
}
