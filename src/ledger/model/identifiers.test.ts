/*
 * Compares calculated ids with fixed ones, and tries the largest numbers that fit as well as the
 * first that don't. It also converts base58 text and splits addresses in both directions of use,
 * with and without a tag.
 */
import { expect, test } from 'vitest';
import { classicAddressToXAddress } from '#/ledger/codec/address';
import {
  ConvertCodecAlphabet,
  DecodeNFTokenID,
  EncodeCTID,
  EncodeLedgerIndex,
  EncodeNFTokenID,
  NormalizeDestination,
} from './identifiers';

const account = 'rf4VZ6LYKnPY1uaEiZF8qzD8vrW91vvjbb';

test('calculates the same ids of offers, tokens and transactions as public ledgers', () => {
  const offer = '677F2CF01C84ED748C2A0B146D740B716E8777E327835F1D5173BC1F28BF6704';
  expect(EncodeLedgerIndex(account, 79469284)).toBe(offer);
  // One more than the highest 32-bit sequence gives `false`, not an error.
  expect(EncodeLedgerIndex(account, 2 ** 32)).toBe(false);

  const issuer = 'rGToUZ1JjRUdv1wXNXKMFn2o4wTM2DLkpg';
  const token = '000861A8A99B4460C2A4CCC90634FD9C7F51940AD9450BE30000099B00000000';
  // The id joins flags 0008, fee 61A8 (25000), the issuer's 20 bytes, the scrambled taxon and the
  // sequence. Taxon 0 with sequence 0 appears as 0000099B, not as zeros.
  expect(EncodeNFTokenID(issuer, 0, 8, 25000, 0)).toBe(token);
  expect(DecodeNFTokenID(token)).toEqual({
    NFTokenID: token,
    Flags: 8,
    TransferFee: 25000,
    Issuer: issuer,
    Taxon: 0,
    Sequence: 0,
  });
  // The sequence is multiplied to scramble the taxon. At this size the product exceeds what a
  // JavaScript number holds exactly, so rounding would show up as a wrong taxon.
  const late = EncodeNFTokenID(issuer, 0xffffffff, 1, 0, 0xfffffffe);
  expect(DecodeNFTokenID(late)).toMatchObject({ Taxon: 0xfffffffe, Sequence: 0xffffffff });
  expect(() => DecodeNFTokenID(token.slice(1))).toThrow('Invalid nfTokenID, should be 64 bytes hex');

  // After the leading C come seven digits for the ledger (41C1B9 with a zero in front), four for
  // the index and four for the network (535A is 21338).
  expect(EncodeCTID(4309433, 1, 21338)).toBe('C041C1B90001535A');
  expect(EncodeCTID(0xfffffff, 0xffff, 0xffff)).toBe('CFFFFFFFFFFFFFFF');
});

// Each row spoils one argument and leaves the others at 0, so the message shows which check
// failed.
test.each([
  [undefined, 0, 0, 'ledgerSeq must be a number got undefined.'],
  [0x10000000, 0, 0, 'ledgerSeq must not be greater than 268435455 or less than 0, got 268435456.'],
  [0, -1, 0, 'txnIndex must not be greater than 65535 or less than 0, got -1'],
  [0, 0, 65536, 'networkId must not be greater than 65535 or less than 0, got 65536'],
])('returns no CTID for ledger %s, index %s, network %s', (ledger, index, network, message) =>
  expect(() => EncodeCTID(ledger, index, network)).toThrow(message),
);

// Characters are exchanged by their position: `1` and `r` are both first in their alphabets, while
// `B` and `v` have the same place in both. Characters outside the source alphabet, here the space
// and `0`, are dropped.
test('converts base58 text to another alphabet', () => {
  const bitcoin = '123456789ABCDEFGHJKLMNPQRSTUVWXYZabcdefghijkmnopqrstuvwxyz';
  expect(ConvertCodecAlphabet('1BvB', bitcoin)).toBe('rBvB');
  expect(ConvertCodecAlphabet('rBvB', bitcoin, false)).toBe('1BvB');
  expect(ConvertCodecAlphabet('1 0B', bitcoin)).toBe('rB');
});

test('splits X-addresses into address and tag', () => {
  const xAddress = 'XVLhHMPHU98es4dbozjVtdWzVrDjtV18pX8yuPT7y4xaEHi';
  const to = 'rGWrZyQqhTp9Xu7G5Pkayo7bXjH4k4QYpf';
  expect(NormalizeDestination({ to: xAddress })).toEqual({ to, tag: 0xffffffff, xAddress });
  expect(NormalizeDestination({ to, tag: 5 })).toEqual({ to, tag: 5 });
  // An X-address can state that it has no tag. The separately given tag then applies.
  const withoutTag = classicAddressToXAddress(to, false, false);
  expect(NormalizeDestination({ to: withoutTag, tag: 5 })).toEqual({ to, tag: 5, xAddress: withoutTag });
  expect(() => NormalizeDestination({ to: 'rNobody' })).toThrow('Unable to normalize destination');
});
