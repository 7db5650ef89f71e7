/**
 * Accounts: 20 bytes, written as an address.
 */

import {
  accountIDOf,
  decodeAccountID,
  encodeAccountID,
  isValidXAddress,
  xAddressToClassicAddress,
} from '#/ledger/codec/address';
import type { BinaryParser } from '#/ledger/codec/binary-parser';
import type { BytesList } from '#/ledger/codec/bytes-list';
import type { Coder } from '#/ledger/codec/coder';
import { checkWidth, Hash160, ZERO_160 } from './hash';
import { bytesOf } from './serialized-type';

export function putAccount(out: BytesList, value: unknown): void {
  if (value instanceof AccountID) out.put(value.bytes);
  else if (typeof value !== 'string') throw new Error('Cannot construct AccountID from value given');
  else if (value === '') out.put(ZERO_160);
  else if (/^[0-9A-F]{40}$/.test(value)) out.putHex(value);
  else out.put(accountIDOf(value) ?? decodeAccountID(withoutTag(value)));
}

export function readAccount(parser: BinaryParser, length = 20): string {
  return encodeAccountID(length === 0 ? ZERO_160 : checkWidth(parser.view(length), 20));
}

/** The classic address of an X-address, whose tag would have nowhere to go. */
function withoutTag(address: string): string {
  if (!isValidXAddress(address)) return address;
  const { classicAddress, tag } = xAddressToClassicAddress(address);
  if (tag !== false) throw new Error('Only allowed to have tag on Account or Destination');
  return classicAddress;
}

export class AccountID extends Hash160 {
  static override readonly coder: Coder = { write: putAccount, read: readAccount };

  static override from(value: unknown): AccountID {
    return value instanceof AccountID ? value : new AccountID(bytesOf(AccountID.coder, value));
  }

  static override fromParser(parser: BinaryParser, length = 20): AccountID {
    return new AccountID(parser.read(length));
  }

  static fromBase58(address: string): AccountID {
    return new AccountID(decodeAccountID(withoutTag(address)));
  }

  toBase58(): string {
    return encodeAccountID(this.bytes);
  }

  override toJSON(): string {
    return this.toBase58();
  }
}
