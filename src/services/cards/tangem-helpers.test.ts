/*
 * Checks how `TangemHelpers` reads keys, signing options and security from the data of a scanned
 * card. Small builders make cards that differ in one respect, with or without key derivation. The
 * wallet's key and the derived key have different digits, so a result shows which of them was
 * read.
 */
import { expect, test } from 'vitest';
import type { TangemCard } from '#/base/card';
import { DefaultDerivationPaths as path, TangemHelpers } from './tangem-helpers';

const wallet = `02${'AB'.repeat(32)}`;
const derived = `03${'CD'.repeat(32)}`;
/**
 * Builds the object form of derived keys, in which each property name is a path written as JSON.
 */
const byPath = (name: string, publicKey = derived) => ({ [JSON.stringify({ rawPath: name })]: { publicKey } });
const card = (more: Partial<TangemCard> = {}): TangemCard => ({
  cardId: 'C1',
  wallets: [{ publicKey: wallet }],
  ...more,
});
/**
 * Without an argument, the card allows derivation but holds no derived key.
 */
const deriving = (derivedKeys?: unknown) =>
  card({ wallets: [{ publicKey: wallet, derivedKeys }], settings: { isHDWalletAllowed: true } });

test.each([
  [[], 'secp256k1'],
  [['ed25519'], 'ed25519'],
  [['ed25519', 'secp256k1'], 'secp256k1'],
  [['ed25519', 'secp256r1'], 'ed25519'],
])('chooses from the curves %j for a new wallet: %s', (curves, curve) =>
  expect(TangemHelpers.GetPreferCurve(curves)).toBe(curve),
);

// `undefined` means that no key can be found and the call must throw. With derivation allowed, the
// wallet's own key is no substitute.
test.each<[string, TangemCard, string | undefined]>([
  ['a wallet', card(), wallet],
  ['one wallet beside the list', card({ wallets: [], walletPublicKey: wallet }), wallet],
  ['a key for ed25519', card({ wallets: [{ publicKey: 'AB'.repeat(32) }] }), `ED${'AB'.repeat(32)}`],
  ['keys by path', deriving(byPath(path)), derived],
  ['a path and its key', deriving([path, { publicKey: derived }]), derived],
  ['a key of another path', deriving(byPath("m/44'/60'/0'/0/0")), undefined],
  ['a path that cannot be read', deriving({ path: { publicKey: derived } }), undefined],
  ['no derived key', deriving(), undefined],
  ['no wallet', card({ wallets: [] }), undefined],
])('finds the account of a card with %s', (_, data, key) => {
  const read = () => TangemHelpers.GetWalletDerivedPublicKey(data);
  if (key) expect(read()).toBe(key);
  else expect(read).toThrow(Error);
});

test('only cards that derive keys get a path', () => {
  const request = { cardId: 'C1', walletPublicKey: wallet, hashes: ['AB'] };
  expect(TangemHelpers.GetSignOptions(card(), 'AB')).toEqual(request);
  // Signing names the wallet's own key and adds the path, so it works even though this card shows
  // no derived key.
  expect(TangemHelpers.GetSignOptions(deriving(), 'AB')).toEqual({ ...request, derivationPath: path });
});

// An absent `isPin2Default` differs from `false`: only the latter means a passcode. If both codes
// are set, the passcode counts.
test.each([
  [{}, 'LongTap'],
  [{ isPin2Default: true }, 'LongTap'],
  [{ isPin2Default: false }, 'Passcode'],
  [{ isAccessCodeSet: true }, 'AccessCode'],
  [{ isAccessCodeSet: true, isPasscodeSet: true }, 'Passcode'],
])('a card with %j is protected by %s', (data, security) =>
  expect(TangemHelpers.GetCardEnforcedSecurity(card(data))).toBe(security),
);
