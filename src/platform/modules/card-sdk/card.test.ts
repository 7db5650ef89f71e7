/*
 * Tests a simulated card without its dialog: its single wallet, the code that protects it, and
 * where its private key shows up. `save` gives a text from which `restore` makes the card again,
 * so the tests can compare what is stored with what `read` tells.
 */
import { expect, test } from 'vitest';
import { type CodeKind, SimulatedCard } from './card';

const path = "m/44'/144'/0'/0/0";

test('an empty card takes one wallet, and still has it after it was stored', () => {
  const card = SimulatedCard.make('New card');
  expect(card.read()).toMatchObject({ cardId: card.id, wallets: [], settings: { isHDWalletAllowed: true } });
  const wallet = card.createWallet('secp256k1', path);
  const restored = SimulatedCard.restore(card.save());
  expect(restored.read(path).wallets).toEqual([wallet]);
  // Without a path, `read` tells nothing but the public key.
  expect(restored.read().wallets).toEqual([{ publicKey: wallet.publicKey }]);
  expect(() => restored.createWallet('secp256k1')).toThrow('The card holds a wallet already.');
  expect(() => restored.sign('02', [])).toThrow('The card has no such wallet.');
});

// The third column is the code needed by commands that only read: the new card asks for one even
// then, the older card doesn't.
test.each<['New card' | 'Older card', CodeKind, CodeKind | undefined, object, object]>([
  ['New card', 'access code', 'access code', { isAccessCodeSet: false }, { isAccessCodeSet: true }],
  ['Older card', 'passcode', undefined, { isPin2Default: true }, { isPin2Default: false }],
])('the %s is protected by its %s', (model, kind, neededToRead, before, after) => {
  const card = SimulatedCard.make(model);
  expect([card.codeNeeded(false), card.read()]).toMatchObject([undefined, before]);
  card.setCode(kind, '1234');
  expect([card.codeNeeded(true), card.codeNeeded(false)]).toEqual([neededToRead, kind]);
  expect([card.accepts('1234'), card.accepts('')]).toEqual([true, false]);
  expect(card.read()).toMatchObject(after);
  expect(() => card.setCode(kind === 'passcode' ? 'access code' : 'passcode', '1')).toThrow('This card takes no');
  card.resetCodes();
  expect([card.codeNeeded(false), card.read()]).toMatchObject([undefined, before]);
});

test('only the stored data of a card contains its private key', () => {
  const card = SimulatedCard.make('Older card');
  const { privateKey } = JSON.parse(card.save()).wallet;
  // Makes sure that a real key was found, or the next check would prove nothing.
  expect(privateKey).toMatch(/^[0-9A-F]{64}$/);
  // Fields marked with TypeScript's `private` would show up here, but `#` fields don't.
  expect(JSON.stringify([card, card.read(), Object.entries(card)])).not.toContain(privateKey);
});
