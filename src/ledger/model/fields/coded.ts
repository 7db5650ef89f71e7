/**
 * Kinds of fields that the ledger stores in a technical form, such as flags, hexadecimal text or seconds.
 */
import { HexEncoding } from '#/base/strings';
import { FlagParser } from '#/ledger/model/flag-parser';
import { LedgerDateParser } from '#/ledger/model/ledger-date-parser';
import { BigNumber } from '#/platform/decimal';
import type { Field, Json } from './field';
import { Blob, UInt16, UInt32 } from './plain';

/** Converts a value after it was read with the field `stored`, and before that field checks and writes it. */
function coded<Value, Stored>(
  kind: Field<Stored>,
  decode: (stored: Stored, owner: Json) => Value | undefined,
  encode: (value: Value, owner: Json) => Stored,
): Field<Value> {
  return {
    decode(stored, owner) {
      const value = kind.decode(stored, owner);
      return value === undefined ? undefined : decode(value, owner);
    },
    encode: (value, name, owner) => kind.encode(value === undefined ? undefined : encode(value, owner), name, owner),
  };
}

/** Stored as seconds since the year 2000, read as ISO 8601 text. */
export const RippleTime = coded(
  UInt32,
  (seconds) => new LedgerDateParser(seconds).toISO8601(),
  (date: string) => new LedgerDateParser(date).toLedgerTime(),
);

/** Text. If the stored bytes aren't valid UTF-8, they stay hexadecimal. */
export const Hex = coded(Blob, HexEncoding.toUTF8, (text: string) => HexEncoding.toHex(text));

/** All flags that the type has, by name. */
export const Flags = coded(
  UInt32,
  (bits, { TransactionType, LedgerEntryType }) =>
    new FlagParser(String(TransactionType ?? LedgerEntryType), bits).get(),
  (flags: Record<string, boolean>, owner) => new FlagParser(typeOf(owner)).set(flags),
);

function typeOf({ TransactionType, LedgerEntryType }: Json): string {
  const type = TransactionType ?? LedgerEntryType;
  if (!type) throw new Error('TransactionType or LedgerEntryType is required for parsing flag indices');
  return String(type);
}

/** The name of an account setting, or an empty text if the network has no name for it. */
export const FlagIndices = coded(
  UInt32,
  (index, owner) => new FlagParser(transactionTypeOf(owner, 'flag indices'), index).getIndices(),
  (name: string, owner) => new FlagParser(transactionTypeOf(owner, 'flags')).setIndices(name),
);

function transactionTypeOf({ TransactionType }: Json, purpose: string): string {
  if (!TransactionType) throw new Error(`TransactionType is required for parsing ${purpose}`);
  return String(TransactionType);
}

/** The ledger can't store fractions. */
function whole(stored: number, name: string): number {
  if (Number.isInteger(stored)) return stored;
  throw new Error(`${name} value has too many decimal places`);
}

/** Percent, stored in thousandths. */
function fee(name: string, maximum: number) {
  return coded(
    UInt16,
    (stored) => stored / 1000,
    (percent: number) => {
      const stored = new BigNumber(percent).times(1000).toNumber();
      if (stored >= 0 && stored <= maximum) return whole(stored, name);
      throw new Error(`${name} value cannot be more than ${maximum / 1000}% or less than 0%`);
    },
  );
}

export const TradingFee = fee('TradingFee', 1000);
export const TransferFee = fee('TransferFee', 50_000);

/** 100%: the ledger counts rates in billionths. */
export const WHOLE = 1_000_000_000;

/** The issuer's fee in percent. The ledger stores how much must be sent for 1 to arrive, in billionths. */
export const TransferRate = coded(
  UInt32,
  (rate) =>
    rate === 0
      ? 0
      : new BigNumber(rate)
          .minus(WHOLE)
          .dividedBy(WHOLE / 100)
          .toNumber(),
  (percent: number) => {
    const rate = new BigNumber(percent)
      .times(WHOLE / 100)
      .plus(WHOLE)
      .toNumber();
    if (rate === 0 || (rate >= WHOLE && rate <= 2 * WHOLE)) return whole(rate, 'TransferRate');
    throw new Error('TransferRate value cannot be more than 2000000000 or less than 1000000000');
  },
);
