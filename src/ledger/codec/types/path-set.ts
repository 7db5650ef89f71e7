/**
 * The paths that a payment may take through accounts and order books.
 */
import { BinaryParser } from '#/ledger/codec/binary-parser';
import { joinBytes } from '#/ledger/codec/bytes';
import { AccountID } from './account-id';
import { Currency } from './currency';
import type { Members } from './members';
import { SerializedType } from './serialized-type';

/** Bits in the first byte of a hop. They tell which of these follow, in this order. */
const [hasAccount, hasCurrency, hasIssuer] = [0x01, 0x10, 0x20];

/** The byte after a path: another path follows, or the list ends. */
const anotherPath = Uint8Array.of(0xff);
/**
 * Neither marker looks like a hop that names something: the three bits together give 0x31 at most,
 * and such a hop has at least one of them set.
 */
const endOfPaths = Uint8Array.of(0x00);

const wrongShape = 'Cannot construct PathSet from given value';

export class Hop extends SerializedType {
  static override from(value: unknown): Hop {
    if (value instanceof Hop) return value;
    const { account, currency, issuer } = Object(value) as Members;
    // Empty parts count as missing. A hop with currency and issuer gets 0x10 | 0x20 = 0x30, and 40
    // bytes follow.
    const type = (account ? hasAccount : 0) | (currency ? hasCurrency : 0) | (issuer ? hasIssuer : 0);
    const pieces: Uint8Array[] = [Uint8Array.of(type)];
    if (account) pieces.push(AccountID.from(account).bytes);
    if (currency) pieces.push(Currency.from(currency).bytes);
    if (issuer) pieces.push(AccountID.from(issuer).bytes);
    return new Hop(joinBytes(pieces));
  }

  static override fromParser(parser: BinaryParser): Hop {
    // The callback only moves the parser to the end of the hop. The bytes that it passes become
    // the value, without decoding the parts.
    return new Hop(parser.readOver(() => passHop(parser)));
  }

  type(): number {
    return this.bytes[0] ?? 0;
  }

  override toJSON(): unknown {
    return readHop(new BinaryParser(this.bytes));
  }
}

export class Path extends SerializedType {
  static override from(value: unknown): Path {
    if (value instanceof Path) return value;
    if (!Array.isArray(value)) throw new Error(wrongShape);
    return new Path(joinBytes(value.map((hop) => Hop.from(hop).bytes)));
  }

  static override fromParser(parser: BinaryParser): Path {
    return new Path(parser.readOver(() => eachHop(parser, passHop)));
  }

  override toJSON(): unknown[] {
    return readPath(new BinaryParser(this.bytes));
  }
}

export class PathSet extends SerializedType {
  static override from(value: unknown): PathSet {
    if (value instanceof PathSet) return value;
    if (!isPathSet(value)) throw new Error(wrongShape);
    const pieces: Uint8Array[] = [];
    for (const path of value) pieces.push(Path.from(path).bytes, anotherPath);
    // Each path was followed by the marker for another one, and the last marker has to end the
    // list instead: path, FF, path, FF becomes path, FF, path, 00. An empty list has no marker to
    // replace and gives no bytes.
    if (pieces.length > 0) pieces[pieces.length - 1] = endOfPaths;
    return new PathSet(joinBytes(pieces));
  }

  static override fromParser(parser: BinaryParser): PathSet {
    return new PathSet(parser.readOver(() => passPaths(parser)));
  }

  override toJSON(): unknown[] {
    const parser = new BinaryParser(this.bytes);
    const paths: unknown[] = [];
    while (!parser.end()) {
      paths.push(readPath(parser));
      // Passes the marker after the path, whichever it is. The end marker is the last byte of the
      // value, so the loop stops after it.
      parser.skip(1);
    }
    return paths;
  }
}

/** Looks at the first hop of the first path only. */
function isPathSet(value: unknown): value is unknown[] {
  if (!Array.isArray(value)) return false;
  const [path] = value;
  // An empty list is accepted here, and so is a list whose first path is already made.
  if (path === undefined || path instanceof Path) return true;
  if (!Array.isArray(path)) return false;
  // `Object` turns the missing hop of an empty path into an object without members, so taking it
  // apart doesn't fail.
  const { account, currency, issuer } = Object(path[0]) as Members;
  // One known member is enough, so `{ other: 1 }` is refused. Later hops and paths aren't looked
  // at here.
  return path.length === 0 || path[0] instanceof Hop || [account, currency, issuer].some((part) => part !== undefined);
}

function passHop(parser: BinaryParser): void {
  const type = parser.readUInt8();
  // One width serves for all three parts, because a currency has 20 bytes just like an account.
  // Other bits of the type are ignored.
  for (const part of [hasAccount, hasCurrency, hasIssuer]) if (type & part) parser.skip(AccountID.width);
}

function readHop(parser: BinaryParser): Members {
  const type = parser.readUInt8();
  const account = type & hasAccount ? parser.readType(AccountID).toJSON() : undefined;
  const currency = type & hasCurrency ? parser.readType(Currency).toJSON() : undefined;
  const issuer = type & hasIssuer ? parser.readType(AccountID).toJSON() : undefined;
  // The parts were read above in binary order, which must stay as it is. The order of the members
  // here is free, and parts that are `undefined` add no member.
  return { ...(account && { account }), ...(issuer && { issuer }), ...(currency && { currency }) };
}

/** Only the byte after a hop tells whether the path goes on, so a path has at least one hop. */
function eachHop(parser: BinaryParser, take: (parser: BinaryParser) => void): void {
  if (parser.end()) return;
  // The first byte is taken as a hop without comparing it with the markers. They are looked for
  // only after a hop, and `peek` leaves them for the caller.
  do take(parser);
  while (!parser.end() && parser.peek() !== anotherPath[0] && parser.peek() !== endOfPaths[0]);
}

function readPath(parser: BinaryParser): Members[] {
  const hops: Members[] = [];
  eachHop(parser, () => hops.push(readHop(parser)));
  return hops;
}

function passPaths(parser: BinaryParser): void {
  while (!parser.end()) {
    eachHop(parser, passHop);
    // The end marker is read too, so it belongs to the value, and the parser then stands at
    // whatever follows the list.
    if (parser.readUInt8() === endOfPaths[0]) return;
  }
}
