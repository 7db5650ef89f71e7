/*
 * Checks the tree and header hashes against each other, against hashes put together by hand with
 * `sha512Half`, and against one given as a constant. `rootOf` builds a new `ShaMap` in each call,
 * so the trees that a test compares share no state. The header that `decodeLedgerData` returns
 * goes straight into `ledgerHash`, which ties the reader and the writer to the same layout.
 */
import { expect, test } from 'vitest';
import { sha512Half } from './binary';
import { bytesToHex, hexToBytes } from './bytes';
import { HashPrefix } from './hash-prefix';
import { accountStateHash, decodeLedgerData, ledgerHash, transactionTreeHash } from './ledger-hashes';
import { ShaMap } from './sha-map';
import { Hash256 } from './types';

/**
 * Pads on the right, so the given digits are the first ones and choose the branches from the root
 * down. 'ABC1' and 'ABC2' part at their fourth digit.
 */
const index = (start: string) => Hash256.from(start.padEnd(64, '0')) as Hash256;
/**
 * Writes no bytes, so the hash of a leaf covers just the prefix and the index.
 */
const item = { hashPrefix: () => HashPrefix.transaction, toBytesSink: () => {} };

function rootOf(...starts: string[]): string {
  const map = new ShaMap();
  for (const start of starts) map.addItem(index(start), item);
  return map.hash().toHex();
}

test('the hash of a tree depends on its items, not on the order in which they are added', () => {
  // A tree without items has 32 zero bytes as its hash, not the hash of 16 empty branches.
  expect(rootOf()).toBe('0'.repeat(64));
  expect(rootOf('ABC1', 'ABC2', '1')).toBe(rootOf('1', 'ABC2', 'ABC1'));
  expect(rootOf('ABC1')).not.toBe(rootOf('ABC2'));
  // Both are padded to the same index, which a tree takes only once.
  expect(() => rootOf('A', 'A')).toThrow(Error);

  // A single leaf stays directly below the root, in the slot of its first digit. The other 15
  // slots count as 32 zero bytes each.
  const leaf = sha512Half(HashPrefix.transaction, index('3').bytes);
  const branches = Array.from({ length: 16 }, (_, slot) => (slot === 3 ? leaf : new Uint8Array(32)));
  expect(rootOf('3')).toBe(bytesToHex(sha512Half(HashPrefix.innerNode, ...branches)));
});

test('computes the hash of a real ledger', () => {
  const header = {
    ledger_index: 38129,
    total_coins: '99999999999996310',
    parent_hash: '3401E5B2E5D3A53EB0891088A5F2D9364BBB6CE5B37A337D2C0660DAF9C4175E',
    transaction_hash: 'DB83BF807416C5B3499A73130F843CF615AB8E797D79FE7D330ADF1BFA93951A',
    account_hash: '2C23D15B6B549123FB351E4B5CDE81C564318EB845449CD43C3EA7953C4DB452',
    parent_close_time: 410424200,
    close_time: 410424200,
    close_time_resolution: 10,
    close_flags: 0,
  };
  expect(ledgerHash(header).toHex()).toBe('E6DB7365949BF9814D76BCC730B01818EB9136A89DB224F3F9F5AAE4569D758E');
});

test('reads a ledger header and computes its hash', () => {
  // Index 123 (0x7B), the coins, three hashes, the close times 1 and 2, resolution 10 and flags 0:
  // 4 + 8 + 96 + 8 + 2 = 118 bytes.
  const hex = `0000007B${'016345785D8A0000'}${'AB'.repeat(32)}${'CD'.repeat(32)}${'EF'.repeat(32)}0000000100000002${'0A'}${'00'}`;
  const header = decodeLedgerData(hex);
  expect(header).toMatchObject({ ledger_index: 123, total_coins: '100000000000000000', close_time_resolution: 10 });
  // Holds only if the decoded header is written back to the very same bytes, with the coins
  // passing through decimal text.
  expect(ledgerHash(header).toHex()).toBe(bytesToHex(sha512Half(HashPrefix.ledgerHeader, hexToBytes(hex))));
  expect(() => ledgerHash({ ...header, close_flags: undefined })).toThrow(Error);
  // Without the first byte every field shifts by one, and the last finds nothing to read.
  expect(() => decodeLedgerData(hex.slice(2))).toThrow(Error);
});

test('computes the hashes of all transactions and of all objects of a ledger', () => {
  const transaction = {
    hash: 'AB'.repeat(32),
    TransactionType: 'Payment',
    metaData: { TransactionResult: 'tesSUCCESS' },
  };
  // Differs in the metadata alone, which the hash has to cover as well.
  const changed = { ...transaction, metaData: { TransactionResult: 'tecCLAIM' } };
  expect(transactionTreeHash([transaction]).toHex()).not.toBe(transactionTreeHash([changed]).toHex());
  expect(() => transactionTreeHash([{ ...transaction, hash: undefined }])).toThrow(Error);
  expect(accountStateHash([{ index: 'AB'.repeat(32), Flags: 0 }]).toHex()).toHaveLength(64);
});
