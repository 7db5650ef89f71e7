/**
 * The kinds of field that are stored in a form for machines: bits, hexadecimal text, seconds, billionths.
 */
import { HexEncoding } from '#/base/strings';
import { FlagParser } from '#/ledger/model/flag-parser';
import { LedgerDateParser } from '#/ledger/model/ledger-date-parser';
import { BigNumber } from '#/platform/decimal';
import type { Field, Json } from './field';
import { Blob, UInt16, UInt32 } from './plain';

/** Reads through the stored kind, and writes through its checks. */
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

/** Seconds since the year 2000, as ISO 8601 text. */
export const RippleTime = coded(
  UInt32,
  (seconds) => new LedgerDateParser(seconds).toISO8601(),
  (date: string) => new LedgerDateParser(date).toLedgerTime(),
);

/** Text. What isn't UTF-8 stays hexadecimal. */
export const Hex = coded(Blob, HexEncoding.toUTF8, (text: string) => HexEncoding.toHex(text));

/** Every flag that the type knows, by its name. */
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

/** The name of an account setting. Empty for one that the network doesn't name. */
export const FlagIndices = coded(
  UInt32,
  (index, owner) => new FlagParser(transactionTypeOf(owner, 'flag indices'), index).getIndices(),
  (name: string, owner) => new FlagParser(transactionTypeOf(owner, 'flags')).setIndices(name),
);

function transactionTypeOf({ TransactionType }: Json, purpose: string): string {
  if (!TransactionType) throw new Error(`TransactionType is required for parsing ${purpose}`);
  return String(TransactionType);
}

/** The ledger has no smaller parts. */
function whole(stored: number, name: string): number {
  if (Number.isInteger(stored)) return stored;
  throw new Error(`${name} value has too many decimal places`);
}

/** Percent, in thousandths. */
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

const WHOLE = 1_000_000_000;

/** What an issuer takes, in percent. The ledger keeps what has to be sent for 1 to arrive, in billionths. */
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
