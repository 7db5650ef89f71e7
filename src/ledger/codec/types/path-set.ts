/**
 * The routes that a payment may take through accounts and order books.
 */
import { type BinaryParser, readValue } from '#/ledger/codec/binary-parser';
import type { BytesList } from '#/ledger/codec/bytes-list';
import type { Coder } from '#/ledger/codec/coder';
import { putAccount, readAccount } from './account-id';
import { putCurrency, readCurrency } from './currency';
import { bytesOf, SerializedType } from './serialized-type';

/** The parts of a hop that are there, in the first byte of the hop. */
const [hasAccount, hasCurrency, hasIssuer] = [0x01, 0x10, 0x20];
const [endOfPath, endOfPaths] = [0xff, 0x00];

type HopJSON = { account?: string; issuer?: string; currency?: string };

function putHop(out: BytesList, value: unknown): void {
  if (value instanceof Hop) return void out.put(value.bytes);
  const { account, currency, issuer } = Object(value) as Record<string, unknown>;
  out.putByte((account ? hasAccount : 0) | (currency ? hasCurrency : 0) | (issuer ? hasIssuer : 0));
  if (account) putAccount(out, account);
  if (currency) putCurrency(out, currency);
  if (issuer) putAccount(out, issuer);
}

function readHop(parser: BinaryParser): HopJSON {
  const type = parser.readUInt8();
  const account = type & hasAccount ? readAccount(parser) : undefined;
  const currency = type & hasCurrency ? readCurrency(parser) : undefined;
  const issuer = type & hasIssuer ? readAccount(parser) : undefined;
  return { ...(account && { account }), ...(issuer && { issuer }), ...(currency && { currency }) };
}

function putPath(out: BytesList, value: unknown): void {
  if (value instanceof Path) return void out.put(value.bytes);
  if (!Array.isArray(value)) throw new Error(wrongShape);
  for (const hop of value) putHop(out, hop);
}

/** A path is told from what follows it by the next byte alone, so it has at least one hop. */
function readPath(parser: BinaryParser): HopJSON[] {
  const hops: HopJSON[] = [];
  if (parser.end()) return hops;
  do hops.push(readHop(parser));
  while (!parser.end() && parser.peek() !== endOfPath && parser.peek() !== endOfPaths);
  return hops;
}

const wrongShape = 'Cannot construct PathSet from given value';

function isPathSet(value: unknown): value is unknown[] {
  if (!Array.isArray(value)) return false;
  if (value.length === 0 || value[0] instanceof Path) return true;
  const [first] = value;
  if (!Array.isArray(first)) return false;
  return (
    first.length === 0 ||
    first[0] instanceof Hop ||
    ['account', 'currency', 'issuer'].some((part) => Object(first[0])[part] !== undefined)
  );
}

function putPathSet(out: BytesList, value: unknown): void {
  if (value instanceof PathSet) return void out.put(value.bytes);
  if (!isPathSet(value)) throw new Error(wrongShape);
  value.forEach((path, index) => {
    putPath(out, path);
    out.putByte(index === value.length - 1 ? endOfPaths : endOfPath);
  });
}

function readPathSet(parser: BinaryParser): HopJSON[][] {
  const paths: HopJSON[][] = [];
  while (!parser.end()) {
    paths.push(readPath(parser));
    if (parser.readUInt8() === endOfPaths) break;
  }
  return paths;
}

/** Reads a value to know where it ends, and keeps its bytes. */
function taken(parser: BinaryParser, read: (parser: BinaryParser) => unknown): Uint8Array {
  const rest = parser.preview(parser.remaining);
  read(parser);
  return rest.slice(0, rest.length - parser.remaining);
}

export class Hop extends SerializedType {
  static readonly coder: Coder = { write: putHop, read: readHop };

  static override from(value: unknown): Hop {
    return value instanceof Hop ? value : new Hop(bytesOf(Hop.coder, value));
  }

  static override fromParser(parser: BinaryParser): Hop {
    return new Hop(taken(parser, readHop));
  }

  type(): number {
    return this.bytes[0] ?? 0;
  }

  override toJSON(): unknown {
    return readValue(Hop, this.bytes);
  }
}

export class Path extends SerializedType {
  static readonly coder: Coder = { write: putPath, read: readPath };

  static override from(value: unknown): Path {
    return value instanceof Path ? value : new Path(bytesOf(Path.coder, value));
  }

  static override fromParser(parser: BinaryParser): Path {
    return new Path(taken(parser, readPath));
  }

  override toJSON(): unknown {
    return readValue(Path, this.bytes);
  }
}

export class PathSet extends SerializedType {
  static readonly coder: Coder = { write: putPathSet, read: readPathSet };

  static override from(value: unknown): PathSet {
    return value instanceof PathSet ? value : new PathSet(bytesOf(PathSet.coder, value));
  }

  static override fromParser(parser: BinaryParser): PathSet {
    return new PathSet(taken(parser, readPathSet));
  }

  override toJSON(): unknown {
    return readValue(PathSet, this.bytes);
  }
}
