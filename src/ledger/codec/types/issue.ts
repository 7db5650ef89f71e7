/**
 * An asset without a quantity: a currency, and its issuer unless it is the native asset.
 */
import { BinaryParser } from '#/ledger/codec/binary-parser';
import { isZero, joinBytes } from '#/ledger/codec/bytes';
import { ValueError } from '#/ledger/codec/value-error';
import { AccountID } from './account-id';
import { Currency } from './currency';
import { hasExactly, type Members } from './members';
import { SerializedType } from './serialized-type';

export class Issue extends SerializedType {
  /**
   * The bytes are passed here because the default of the constructor reads this same field, which
   * isn't set until this call returns.
   */
  static readonly ZERO_ISSUED_CURRENCY = new Issue(Currency.XRP.bytes);

  constructor(bytes: Uint8Array = Issue.ZERO_ISSUED_CURRENCY.bytes) {
    super(bytes);
  }

  static override from(value: unknown): Issue {
    if (value instanceof Issue) return value;
    if (!hasExactly(value, ['currency']) && !hasExactly(value, ['currency', 'issuer'])) {
      throw new ValueError('An asset is a currency and its issuer.');
    }
    const { currency, issuer } = value as Members;
    const { bytes } = Currency.from(currency);
    // Gives 20 bytes without an issuer and 40 with one, the currency first. An issuer of `null`
    // counts as none.
    return new Issue(issuer == null ? bytes : joinBytes([bytes, AccountID.from(issuer).bytes]));
  }

  static override fromParser(parser: BinaryParser): Issue {
    const currency = parser.read(Currency.width);
    // Nothing in the data tells the length. The currency decides it: 20 zero bytes are the whole
    // value, and after any others 20 bytes of issuer follow.
    return new Issue(isZero(currency) ? currency : joinBytes([currency, parser.read(AccountID.width)]));
  }

  override toJSON(): { currency: string; issuer?: string } {
    const parser = new BinaryParser(this.bytes);
    const currency = parser.readType(Currency);
    // The same rule as in `fromParser`, so the parser isn't asked for an issuer that the native
    // asset doesn't have.
    if (isZero(currency.bytes)) return { currency: currency.toJSON() };
    return { currency: currency.toJSON(), issuer: parser.readType(AccountID).toJSON() };
  }
}
