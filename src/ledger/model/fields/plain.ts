/**
 * Kinds of fields that are read in the form in which they are stored. Their names are those of the ledger's types.
 */
import { term } from '#/base/foreign-text';
import { isRecord } from '#/base/unknown';
import { isValidClassicAddress } from '#/ledger/codec/address';
import { parseDecimal } from '#/platform/decimal';
import type { Field } from './field';

const isText = (value: unknown): value is string => typeof value === 'string';
const isNumber = (value: unknown): value is number => typeof value === 'number';
const isList = (value: unknown): value is unknown[] => Array.isArray(value);

/** Writing `undefined` deletes the field. With `kept`, it throws, like every other wrong value. */
function plain<Value>(
  type: string,
  fits: (value: unknown) => value is Value,
  decode: (stored: unknown) => Value | undefined = (stored) => (fits(stored) ? stored : undefined),
  kept = false,
): Field<Value> {
  return {
    decode,
    encode(value, name) {
      if (fits(value) || (value === undefined && !kept)) return value;
      throw new Error(`field ${name} required type ${type}, got ${typeof value}`);
    },
  };
}

const text = (kept: boolean) => plain('string', isText, undefined, kept);

/** Some nodes send numbers as text. */
const number = (highest: number) =>
  plain(
    'number',
    isNumber,
    (stored) => {
      const value = isNumber(stored) ? stored : parseDecimal(stored)?.toNumber();
      return Number.isInteger(value) && Number(value) >= 0 && Number(value) <= highest ? value : undefined;
    },
    true,
  );

export const AccountID: Field<string> = {
  decode: (stored) => (isText(stored) ? stored : undefined),
  encode(value) {
    if (isValidClassicAddress(value)) return value;
    throw new Error(`provided value ${term(value)} is not a valid accountID`);
  },
};

export const Blob = text(false);
export const STString = text(false);
export const Hash128 = text(true);
export const Hash192 = text(true);
export const Hash256 = text(true);
export const LedgerEntryType = text(false);
export const TransactionType = text(false);

export const UInt8 = number(0xff);
export const UInt16 = number(0xffff);
export const UInt32 = number(0xffffffff);

/** The ledger writes these numbers as hexadecimal text. */
export const UInt64: Field<string | number> = {
  decode: (stored) => (isText(stored) || isNumber(stored) ? stored : undefined),
  encode: UInt32.encode as Field<string | number>['encode'],
};

export const PathSet = plain('array', isList);

/** Also for the ledger's `Vector256`. An empty list is read as `undefined`. */
export const STArray = plain('array', isList, (stored) => (isList(stored) && stored.length > 0 ? stored : undefined));

/** An empty object is read as `undefined`. */
export const STObject = plain('object', isRecord, (stored) =>
  isRecord(stored) && Object.keys(stored).length > 0 ? stored : undefined,
);

/** An asset without an amount. */
export interface Asset {
  currency: string;
  issuer?: string;
}

export const Issue: Field<Asset> = {
  decode: (stored) => (isRecord(stored) ? (stored as unknown as Asset) : undefined),
  encode: (value) => value,
};
