/**
 * Builds readers for the backend's answers. A reader gives what it knows how to use and leaves out the rest: nothing for a
 * text or number of another kind, an empty list for no list. So whoever reads an answer knows its types.
 */
import { isAllowedPicture } from '#/base/endpoints';
import { readableName, readableText } from '#/base/foreign-text';
import { numberOf, recordOf, textOf } from '#/base/unknown';

export type Reader<Value> = (value: unknown) => Value;

export type ValueOf<R extends Reader<unknown>> = ReturnType<R>;

type Shape = Record<string, Reader<unknown>>;
type RecordOf<S extends Shape> = { [Name in keyof S]: ValueOf<S[Name]> };

/** Letters of the longest text that anybody needs. */
const LONGEST = 10_000;

/** For programs: a part of it would be something else. */
export const text: Reader<string | undefined> = (value) => {
  const found = textOf(value);
  return found && found.length <= LONGEST ? found : undefined;
};
/** The next two are for people. */
export const words: Reader<string | undefined> = (value) => readableText(textOf(value) ?? '') || undefined;
export const name: Reader<string | undefined> = (value) => readableName(textOf(value) ?? '') || undefined;
export const picture: Reader<string | undefined> = (value) => {
  const address = text(value);
  return address && isAllowedPicture(address) ? address : undefined;
};
export const number: Reader<number | undefined> = numberOf;
/** ISO 8601. */
export const date: Reader<string | undefined> = (value) => {
  const found = text(value);
  return found && !Number.isNaN(Date.parse(found)) ? found : undefined;
};
/** A text such as "false" says neither. */
export const flag: Reader<boolean> = (value) => value === true || value === 1;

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

/** Entries of the longest list that anybody would look through. */
const MOST_ENTRIES = 1000;

/** Entries of which nothing can be read are left out. */
export const list =
  <Value>(read: Reader<Value>): Reader<NonNullable<Value>[]> =>
  (value) =>
    Array.isArray(value)
      ? value
          .slice(0, MOST_ENTRIES)
          .map(read)
          .filter((item) => item !== undefined && item !== null)
      : [];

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
