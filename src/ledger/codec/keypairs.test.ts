/*
 * Runs one known seed for each of the two curves through the whole chain, from the key pair to the
 * address, the signature and its verification. Every result is compared with a fixed value, so a
 * change in any derivation step shows up.
 */
import { expect, test } from 'vitest';
import { deriveAddress, deriveKeypair, sign, verify } from './keypairs';

/** The text "test message". */
const message = '74657374206D657373616765';

test.each([
  {
    seed: 'sp5fghtJtpUorTwvof1NpDXAzNwf5',
    publicKey: '030D58EB48B4420B1F7B9DF55087E0E29FEF0E8468F9A6825B01CA2C361042D435',
    address: 'rU6K7V3Po4snVhBBaU29sesqs2qTQJWDw1',
    signature:
      '30440220583A91C95E54E6A651C47BEC22744E0B101E2C4060E7B08F6341657DAD9BC3EE02207D1489C7395DB0188D3A56A977ECBA54B36FA9371B40319655B1B4429E33EF2D',
  },
  {
    seed: 'sEdSKaCy2JT7JaM7v95H9SxkhP9wS2r',
    publicKey: 'ED01FA53FA5A7E77798F882ECE20B1ABC00BB358A9E55A202D0D0676BD0CE37A63',
    address: 'rLUEXYuLiQptky37CqLcm9USQpPiz5rkpD',
    signature:
      'CB199E1BFD4E3DAA105E4832EEDFA36413E1F44205E4EFB9E27E826044C21E3E2E848BBC8195E8959BADF887599B7310AD1B7047EF11B682E0D068F73749750E',
  },
])('derives the keys of $seed, signs and verifies', ({ seed, publicKey, address, signature }) => {
  // No algorithm is given, so the seed itself has to select the curve.
  const keypair = deriveKeypair(seed);
  expect(keypair.publicKey).toBe(publicKey);
  expect(deriveAddress(publicKey)).toBe(address);
  // An exact comparison works because both curves sign without randomness here: the same key and
  // message give the same signature.
  expect(sign(message, keypair.privateKey)).toBe(signature);
  expect(verify(message, signature, publicKey)).toBe(true);
  // Includes text that isn't hexadecimal, a signature without its first byte, and one with a
  // changed digit. Each also serves as a public key, and `verify` must return `false` without
  // throwing.
  for (const wrong of ['', 'xy', signature.slice(2), signature.replace('E', 'F')]) {
    expect(verify(message, wrong, publicKey)).toBe(false);
    expect(verify(message, signature, wrong)).toBe(false);
  }
});
