/*
 * Checks which pictures tokens, pools and pairs get, and how an image address is changed to lose
 * its colours. A fixed network service makes "XRP" the native asset.
 */
import { expect, test, vi } from 'vitest';
import { Images } from '#/app/theme';
import type { TrustLine } from '#/storage/models/trust-line';
import { avatarOf, avatarsOfPair, withoutColors } from './pictures';

// Vitest moves this call above the imports, so `pictures.ts` already gets these values. The two
// icons differ, so that a mix-up would fail a case.
vi.mock('#/ledger/network/network-service', () => ({
  NetworkService: {
    getNativeAsset: () => 'XRP',
    getNativeAssetIcons: () => ({ asset: 'square', currency: 'round' }),
  },
}));

const unknown = Images.ImageUnknownTrustLine.uri;
const unknownPool = Images.ImageUnknownAMM.uri;

/**
 * Has only the members that the tested functions read. Passing `pool` makes it a pool token.
 */
const line = (issuerAvatarUrl?: string, pool?: [string, string], avatarUrl?: string) =>
  ({
    currency: { issuerAvatarUrl, avatarUrl },
    isLiquidityPoolToken: () => Boolean(pool),
    getLpAssetPair: () => pool ?? ['', ''],
  }) as unknown as TrustLine;

test.each([
  ['a pool with the native asset', line('', ['XRP', 'gold']), undefined, ['square', 'gold']],
  ['a pool with an unknown token', line('pool', ['XRP', '']), undefined, 'pool'],
  ['a pool without any picture', line('', ['', '']), undefined, unknownPool],
  ['a token whose issuer has a picture', line('bank', undefined, 'dollar'), undefined, 'bank'],
  ['a token whose issuer has no picture', line('', undefined, 'dollar'), undefined, 'dollar'],
  ['a token without a picture', line(), undefined, unknown],
  ['a pair', undefined, [line('gold'), 'XRP'], ['gold', 'square']],
  ['a pair with an unknown token', undefined, ['USD', 'XRP'], [unknown, 'square']],
  ['three assets', undefined, ['XRP', 'XRP', 'XRP'], unknown],
])('finds the picture for %s', (_, token, pair, expected) => {
  // The pair comes first, and the single picture is the fallback. `['XRP', '']` becomes
  // `['square', '']`, which isn't complete, so the pool's own picture is expected.
  expect(avatarsOfPair(token, pair) ?? avatarOf(token)).toEqual(expected);
});

test('asks the image service for pictures without colours', () => {
  // Contains the options marker twice, to show that only the first one is changed.
  const address = 'https://i.example/cdn-cgi/image/width=50/cdn-cgi/image/a.png';
  expect(withoutColors(address)).toBe('https://i.example/cdn-cgi/image/saturation=0,width=50/cdn-cgi/image/a.png');
  expect(withoutColors(address, '#ffffff')).toContain('/cdn-cgi/image/saturation=0,background=%23ffffff,width=50');
  expect(withoutColors('https://i.example/a.png')).toBe('https://i.example/a.png');
});
