/**
 * Computes the hashes of a whole ledger: of its header, of its transactions and of its objects.
 */
import { serializeObject } from './binary';
import { BinaryParser } from './binary-parser';
import { BinarySerializer } from './binary-serializer';
import type { BytesSink } from './bytes-list';
import type { DataType } from './data-type';
import type { XrplDefinitionsBase } from './definitions';
import { HashPrefix } from './hash-prefix';
import { Sha512Half } from './hashes';
import { ShaMap } from './sha-map';
import { Hash256, STObject, UInt8, UInt32, UInt64 } from './types';
import type { Members } from './types/members';

/** The fields of the header, in binary order. */
const header: Record<string, DataType> = {
  ledger_index: UInt32,
  total_coins: UInt64,
  parent_hash: Hash256,
  transaction_hash: Hash256,
  account_hash: Hash256,
  parent_close_time: UInt32,
  close_time: UInt32,
  close_time_resolution: UInt8,
  close_flags: UInt8,
};

/**
 * Feeds the prefix and then the fields into one running hash, in the order of `header` and not in
 * that of the members of `ledger`. The serializer writes into the hash directly, so no blob is
 * built first.
 */
export function ledgerHash(ledger: Members): Hash256 {
  // Zero is a valid value for both, so this looks for `undefined` and not for any falsy value.
  if (ledger.parent_close_time === undefined || ledger.close_flags === undefined) throw new Error('');
  const hash = Sha512Half.put(HashPrefix.ledgerHeader);
  const serializer = new BinarySerializer(hash);
  for (const [name, type] of Object.entries(header)) {
    // The coins can come as text such as '99999999999996310', which is more than a number holds
    // exactly. `BigInt` keeps each digit, and throws if the member is absent.
    serializer.writeType(type, type === UInt64 ? BigInt(String(ledger[name])) : ledger[name]);
  }
  return hash.finish();
}

/**
 * Reads the fields in the order in which `ledgerHash` writes them, so its result can be passed on
 * to that function.
 */
export function decodeLedgerData(hex: unknown, definitions?: XrplDefinitionsBase): Members {
  if (typeof hex !== 'string') throw new Error('binary must be a hex string');
  const parser = new BinaryParser(hex, definitions);
  return Object.fromEntries(
    Object.entries(header).map(([name, type]) => {
      // 64-bit values become decimal text, because a number would round large ones.
      const value = type.fromParser(parser);
      return [name, value instanceof UInt64 ? value.valueOf().toString() : value?.toJSON()];
    }),
  );
}

/**
 * An item consists of the transaction and its metadata, each with its length in front, so the
 * boundary between them is hashed, too.
 */
export function transactionTreeHash(transactions: Members[]): Hash256 {
  return treeHash(transactions, 'hash', HashPrefix.transaction, (transaction, sink) => {
    const serializer = new BinarySerializer(sink);
    serializer.writeLengthEncoded(STObject.from(transaction));
    serializer.writeLengthEncoded(STObject.from(transaction.metaData));
  });
}

/**
 * An object is the only part of its item, so it is written without a length.
 */
export function accountStateHash(entries: Members[]): Hash256 {
  return treeHash(entries, 'index', HashPrefix.accountStateEntry, (entry, sink) => sink.put(serializeObject(entry)));
}

/**
 * `write` runs when `map.hash()` reaches the leaf, not when the item is added. An empty list gives
 * the zero hash of an empty tree, and two items with the same index throw.
 */
function treeHash(
  items: Members[],
  index: 'hash' | 'index',
  prefix: Uint8Array,
  write: (item: Members, sink: BytesSink) => void,
): Hash256 {
  const map = new ShaMap();
  for (const item of items) {
    // Without an index an item has no place in the tree, and skipping it would give the hash of
    // another ledger.
    if (!item[index]) throw new Error('');
    map.addItem(Hash256.from(item[index]) as Hash256, {
      hashPrefix: () => prefix,
      toBytesSink: (sink) => write(item, sink),
    });
  }
  return map.hash();
}
