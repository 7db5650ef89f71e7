/**
 * Finds the pictures of assets.
 */
import { StyleService } from '#/app/theme';
import { NetworkService } from '#/ledger/network/network-service';
import { pictureOf } from '#/storage/models/currency';
import type { TrustLine } from '#/storage/models/trust-line';

/** "Native" means the native asset of the current network. */
export type PicturedToken = 'Native' | TrustLine;

/** In an address of the image service, the options begin after this text. */
const options = '/cdn-cgi/image/';

const unknownToken = () => StyleService.getImage('ImageUnknownTrustLine').uri;
const isNativeCode = (asset: unknown) => asset === NetworkService.getNativeAsset();
const nativePicture = () => NetworkService.getNativeAssetIcons().asset;

/** Returns "" if the network has no picture of its native asset. */
export function avatarOf(token?: PicturedToken): string {
  if (token === 'Native') return nativePicture();
  const picture = pictureOf(token?.currency);
  if (picture) return picture;
  return token?.isLiquidityPoolToken() ? StyleService.getImage('ImageUnknownAMM').uri : unknownToken();
}

/** Returns the pictures of two assets, if both have one. */
export function avatarsOfPair(token?: PicturedToken, tokenPair?: (TrustLine | string)[]): [string, string] | undefined {
  if (token === 'Native') return undefined;
  const assets = token ? token.getLpAssetPair() : tokenPair?.length === 2 ? tokenPair.map(avatarInPair) : [];
  const [first, second] = assets.map((asset) => (isNativeCode(asset) ? nativePicture() : asset));
  return first && second ? [first, second] : undefined;
}

function avatarInPair(asset: TrustLine | string): string {
  if (typeof asset !== 'string') return pictureOf(asset.currency) || unknownToken();
  return isNativeCode(asset) ? asset : unknownToken();
}

export function iconOf(token?: PicturedToken): string | undefined {
  return token === 'Native' ? NetworkService.getNativeAssetIcons().currency : token?.currency?.avatarUrl;
}

/** Asks the image service for a picture without colours. `ground` is the colour behind its transparent parts. */
export function withoutColors(address: string, ground?: string): string {
  const background = ground ? `background=${ground.replace('#', '%23')},` : '';
  return address.replace(options, () => `${options}saturation=0,${background}`);
}
