/*
 * Builds accounts from each kind of secret and compares them with addresses known in advance, then
 * does the same with generated secrets, partly known accounts and bare public keys. The fixed
 * secrets at the top are shared by several tests. In the first table, the passphrase, the first
 * seed and the private key all lead to one account, so these ways of deriving must agree. Errors
 * have a test of their own, because their texts must not contain the secret.
 */
import { describe, expect, test } from 'vitest';
import { AccountLib, XRPL_Account } from './index';

const { derive, generate, utils } = AccountLib;
const words = `${'abandon '.repeat(11)}about`;
/**
 * The sixth digit of a row is a check digit: the first five, times 2 × index + 1, modulo 9. For
 * the second row, 47450 × 3 leaves 6.
 */
const numbers = ['399150', '474506', '009147', '088773', '432160', '282843', '253738', '605430'];

test.each<[string, () => XRPL_Account, string, string]>([
  ['a passphrase', () => derive.passphrase('masterpassphrase'), 'rHb9CJAWyB4rj91VRWn96DkukG4bwdtyTh', 'familySeed'],
  [
    'a family seed',
    () => derive.familySeed('snoPBrXtMeMyMHUVTgbuqAfg1SUTb'),
    'rHb9CJAWyB4rj91VRWn96DkukG4bwdtyTh',
    'familySeed',
  ],
  [
    'a seed for ed25519',
    () => derive.familySeed('sEdTM1uX8pu2do5XvTnutH6HsouMaM2'),
    'rG31cLyErnqeVj2eomEjBZtq7PYaupGYzL',
    'familySeed',
  ],
  ['a mnemonic', () => derive.mnemonic(words), 'rHsMGQEkVNJmpGWs8XUBoTBiAAbwxZN5v3', 'mnemonic'],
  ['secret numbers', () => derive.secretNumbers(numbers), 'rQKQsPeE3iTRyfUypLhuq74gZdcRdwWqDp', 'secretNumbers'],
  [
    'a private key',
    () => derive.privatekey('1ACAAEDECE405B2A958212629E16F2EB46B153EEE94CDD350FDEFF52795525B7'),
    'rHb9CJAWyB4rj91VRWn96DkukG4bwdtyTh',
    'hex',
  ],
])('derives the account of %s', (_, make, address, accountType) => {
  const account = make();
  expect(account).toMatchObject({ address, accountType });
  // The private key alone must give the same account as each kind of secret.
  expect(derive.privatekey(account.keypair.privateKey ?? '')).toMatchObject({ address, keypair: account.keypair });
});

test('derives many accounts from one mnemonic', () => {
  const { address } = derive.mnemonic(words);
  const other = derive.mnemonic(words, { accountPath: '2', changePath: '', addressIndex: 5, passphrase: 'more' });
  // An empty `changePath` counts as 0 in the path.
  expect(other.secret).toMatchObject({ path: "m/44'/144'/2'/0/5", passphrase: 'more' });
  expect(other.address).not.toBe(address);
  // An address index that isn't wholly a number counts as 0, the default, whereas the same text as
  // an account path is refused in the next step.
  expect(derive.mnemonic(words, { addressIndex: '1a' }).address).toBe(address);
  expect(() => derive.mnemonic(words, { accountPath: '1a' })).toThrow(Error);
  // Words outside the word list still give an account, so deriving doesn't prove that a mnemonic
  // is valid.
  expect(derive.mnemonic('no such words').address).toMatch(/^r/);
});

test('checks the rows of secret numbers, and repairs them on request', () => {
  // Without their check digits, the rows are accepted only if the second argument is `true`, which
  // adds the digits again. Rows may also come as one text with spaces.
  const short = numbers.map((row) => row.slice(0, 5));
  expect(derive.secretNumbers(short.join(' '), true).secret.secretNumbers).toEqual(numbers);
  const wrong = [
    numbers.slice(1),
    short,
    ['399151', ...numbers.slice(1)],
    // 70000 doesn't fit into two bytes.
    ['700007', ...numbers.slice(1)],
  ];
  for (const rows of wrong) expect(() => derive.secretNumbers(rows)).toThrow(Error);
  // Repairing adds a check digit to five digits, but doesn't fill up a row of four.
  expect(() => derive.secretNumbers(['1234', ...short.slice(1)], true)).toThrow(Error);
});

describe('newly generated accounts', () => {
  test.each([
    [
      'secretNumbers',
      () => generate.secretNumbers(),
      (a: XRPL_Account) => derive.secretNumbers(a.secret.secretNumbers ?? []),
    ],
    ['mnemonic', () => generate.mnemonic(), (a: XRPL_Account) => derive.mnemonic(a.secret.mnemonic ?? '')],
    ['familySeed', () => generate.familySeed(), (a: XRPL_Account) => derive.familySeed(a.secret.familySeed ?? '')],
  ] as const)('%s can be derived again from their secret', (_, make, reopen) => {
    // `reopen` gets only the secret, so equality shows that nothing else is needed to restore the
    // keys, the address and the type.
    const account = make();
    expect(reopen(account)).toEqual(account);
    expect(make().address).not.toBe(account.address);
  });

  test('use the given algorithm and entropy', () => {
    // A family seed holds 16 bytes. More entropy is accepted, but 15 bytes are too few.
    const options = { algorithm: 'ed25519', entropy: new Uint8Array(20) };
    expect(generate.familySeed(options).keypair.publicKey).toMatch(/^ED/);
    // This seed has the form for secp256k1, yet the given algorithm prevails.
    expect(derive.familySeed('snoPBrXtMeMyMHUVTgbuqAfg1SUTb', options).keypair.algorithm).toBe('ed25519');
    expect(() => generate.familySeed({ entropy: new Uint8Array(15) })).toThrow(Error);
    expect(generate.mnemonic().secret.mnemonic?.split(' ')).toHaveLength(24);
  });
});

test('makes an account object from whatever is known of the account', () => {
  const { keypair, address } = derive.passphrase('masterpassphrase');
  const { publicKey } = keypair;
  expect(new XRPL_Account({ keypair: { publicKey } })).toMatchObject({ accountType: undefined, address });
  // The address that follows from the keys replaces one that doesn't fit them.
  expect(new XRPL_Account({ address: 'nonsense', keypair })).toMatchObject({ accountType: 'hex', address });
  // A passphrase beside a mnemonic belongs to the mnemonic and doesn't decide the type.
  expect(new XRPL_Account({ passphrase: 'p', mnemonic: 'm', path: 'x' })).toMatchObject({
    accountType: 'mnemonic',
    secret: { passphrase: 'p', mnemonic: 'm', path: 'x' },
  });
  expect([`${new XRPL_Account()}`, `${new XRPL_Account({ address })}`]).toEqual([
    'XPRL Account',
    `XPRL Account: ${address}`,
  ]);
  expect(() => new XRPL_Account().signAs('x')).toThrow(
    'Invalid signAs address (should contain account address, rXXX...)',
  );
});

test('never repeats a secret in an error', () => {
  const secret = 'sSECRETsSECRETsSECRETsSECRET1';
  // A private key must lie between 1 and the order of the curve minus 1, so the order itself and
  // zero are both refused.
  const order = 'FFFFFFFFFFFFFFFFFFFFFFFFFFFFFFFEBAAEDCE6AF48A03BBFD25E8CD0364141';
  const attempts = [
    () => derive.familySeed(secret),
    () => derive.privatekey(secret),
    () => derive.privatekey(order),
    () => derive.privatekey('0'.repeat(64)),
    () => derive.secretNumbers(secret),
    () => new XRPL_Account({ algorithm: 'ed25519', keypair: { privateKey: `00${'1'.repeat(64)}` } }),
  ];
  for (const attempt of attempts) {
    // The next check would also pass if nothing were thrown, so this one has to come with it.
    expect(attempt).toThrow(Error);
    expect(attempt).not.toThrow(/SECRET|FFFF|0000|1111/);
  }
});

test("converts keys of any form to the ledger's form", () => {
  const compressed = '0330E7FC9D56BB25D6893BA3F317AE5BCF33B3291BD63DB32654A313222F7FD020';
  const uncompressed =
    '0430E7FC9D56BB25D6893BA3F317AE5BCF33B3291BD63DB32654A313222F7FD02017D30C5DEA80A7A0C9E0B5B5DBB9F3F0A6C5E0D6B2E2E9E0A4B0C0D0E0F00001';
  // The last digit of the long key is odd, so the short form begins with 03 and keeps just the
  // first coordinate.
  expect(utils.compressPubKey(uncompressed)).toBe(compressed);
  // A key of 64 digits without a prefix is taken as ed25519 and gets "ED" in front.
  expect(utils.deriveAddress('AB'.repeat(32))).toBe(utils.deriveAddress(`ED${'AB'.repeat(32)}`));
  expect(utils.compressPubKey('ab'.repeat(32))).toBe(`ED${'ab'.repeat(32)}`);
  expect(() => utils.compressPubKey('AB')).toThrow('Uncompressed pubkey: not 1+32+32 length');
  expect(() => utils.deriveAddress('A'.repeat(65))).toThrow('PubKey: invalid length');
  expect([
    utils.isValidSeed('snoPBrXtMeMyMHUVTgbuqAfg1SUTb'),
    utils.isValidSeed('s'),
    utils.isValidMnemnic(words),
  ]).toEqual([true, false, true]);
});
