/**
 * An asset without a quantity: a currency, and its issuer unless it is the native asset.
 */
import { type BinaryParser, readValue } from '#/ledger/codec/binary-parser';
import { isZero } from '#/ledger/codec/bytes';
import type { BytesList } from '#/ledger/codec/bytes-list';
import type { Coder } from '#/ledger/codec/coder';
import { putAccount, readAccount } from './account-id';
import { putCurrency, readCurrency } from './currency';
import { ZERO_160 } from './hash';
import { bytesOf, hasExactly, SerializedType } from './serialized-type';

function putIssue(out: BytesList, value: unknown): void {
  if (value instanceof Issue) return void out.put(value.bytes);
  if (!hasExactly(value, ['currency']) && !hasExactly(value, ['currency', 'issuer'])) {
    throw new Error('Invalid type to construct an Issue');
  }
  putCurrency(out, value.currency);
  const { issuer } = value as { issuer?: unknown };
  if (issuer !== undefined && issuer !== null) putAccount(out, issuer);
}

function readIssue(parser: BinaryParser): { currency: string; issuer?: string } {
  const isNative = isNextNative(parser);
  const currency = readCurrency(parser);
  return isNative ? { currency } : { currency, issuer: readAccount(parser) };
}

const isNextNative = (parser: BinaryParser) => isZero(parser.preview(20));

export class Issue extends SerializedType {
  static readonly coder: Coder = { write: putIssue, read: readIssue };
  static readonly ZERO_ISSUED_CURRENCY = new Issue(ZERO_160);

  constructor(bytes: Uint8Array = ZERO_160) {
    super(bytes);
  }

  static override from(value: unknown): Issue {
    return value instanceof Issue ? value : new Issue(bytesOf(Issue.coder, value));
  }

  static override fromParser(parser: BinaryParser): Issue {
    return new Issue(parser.read(isNextNative(parser) ? 20 : 40));
  }

  override toJSON(): unknown {
    return readValue(Issue, this.bytes);
  }
}
