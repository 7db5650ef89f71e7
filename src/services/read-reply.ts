/**
 * Builds readers for the backend's answers. A reader gives what it knows how to use and leaves out the rest: nothing for a
 * text or number of another kind, an empty list for no list. So whoever reads an answer knows its types.
 */
import { numberOf, recordOf, textOf } from '#/ledger/network/reply';

export type Reader<Value> = (value: unknown) => Value;

export type ValueOf<R extends Reader<unknown>> = ReturnType<R>;

type Shape = Record<string, Reader<unknown>>;
type RecordOf<S extends Shape> = { [Name in keyof S]: ValueOf<S[Name]> };

export const text: Reader<string | undefined> = (value) => textOf(value) || undefined;
export const number: Reader<number | undefined> = numberOf;
export const flag: Reader<boolean> = Boolean;

export const record =
  <S extends Shape>(shape: S): Reader<RecordOf<S>> =>
  (value) => {
    const members = recordOf(value);
    return Object.fromEntries(Object.entries(shape).map(([name, read]) => [name, read(members[name])])) as RecordOf<S>;
  };

/** A record that is worth nothing without one of its members: then there is none. */
export function entry<S extends Shape, Key extends keyof S & string>(key: Key, shape: S) {
  const read = record(shape);
  return (value: unknown) => {
    const found = read(value);
    return found[key] === undefined
      ? undefined
      : (found as RecordOf<S> & { [Name in Key]: NonNullable<ValueOf<S[Name]>> });
  };
}

/** Entries of which nothing can be read are left out. */
export const list =
  <Value>(read: Reader<Value>): Reader<NonNullable<Value>[]> =>
  (value) =>
    Array.isArray(value) ? value.map(read).filter((item) => item !== undefined && item !== null) : [];

/** For lists whose absence says something else than an empty one. */
export const listIfAny =
  <Value>(read: Reader<Value>): Reader<NonNullable<Value>[] | undefined> =>
  (value) =>
    Array.isArray(value) ? list(read)(value) : undefined;

/** A record whose names are data, such as addresses. */
export const map =
  <Value>(read: Reader<Value>): Reader<Record<string, Value>> =>
  (value) =>
    Object.fromEntries(Object.entries(recordOf(value)).map(([name, item]) => [name, read(item)]));
