/**
 * Accounts: 20 bytes, written as an address.
 */
import { decodeAccountID, encodeAccountID, isValidXAddress, xAddressToClassicAddress } from '#/ledger/codec/address';
import type { BinaryParser } from '#/ledger/codec/binary-parser';
import { hexToBytes } from '#/ledger/codec/bytes';
import { Hash160 } from './hash';

export class AccountID extends Hash160 {
  static readonly defaultAccountID = new AccountID();

  /**
   * Takes 40 upper-case hex digits as the id itself and other text as an address, so hex in lower
   * case ends up in the address decoder and not here.
   */
  static override from(value: unknown): AccountID {
    if (value instanceof AccountID) return value;
    if (typeof value !== 'string') throw new Error('Cannot construct AccountID from value given');
    // Empty text gives one shared instance instead of an error.
    if (value === '') return AccountID.defaultAccountID;
    return /^[0-9A-F]{40}$/.test(value) ? new AccountID(hexToBytes(value)) : AccountID.fromBase58(value);
  }

  /**
   * A caller that has already read a length from the data passes it on; without one, the fixed
   * width applies.
   */
  static override fromParser(parser: BinaryParser, length = AccountID.width): AccountID {
    return new AccountID(parser.read(length));
  }

  /** Accepts X-addresses, too, but not with a tag, because there is no field for it here. */
  static fromBase58(address: string): AccountID {
    if (!isValidXAddress(address)) return new AccountID(decodeAccountID(address));
    const { classicAddress, tag } = xAddressToClassicAddress(address);
    // Compares with `false` because 0 is a valid tag: a test for a truthy value would drop it
    // silently.
    if (tag !== false) throw new Error('Only allowed to have tag on Account or Destination');
    return new AccountID(decodeAccountID(classicAddress));
  }

  toBase58(): string {
    return encodeAccountID(this.bytes);
  }

  override toJSON(): string {
    return this.toBase58();
  }
}
