/**
 * Builds readers for the backend's answers. A reader checks a value from outside and returns it with the right type. It
 * returns `undefined` for a text or number of the wrong type, and an empty list for anything that isn't a list.
 */
import { isAllowedPicture } from '#/base/endpoints';
import { readableName, readableText } from '#/base/foreign-text';
import { numberOf, recordOf, textOf } from '#/base/unknown';

export type Reader<Value> = (value: unknown) => Value;

export type ValueOf<R extends Reader<unknown>> = ReturnType<R>;

type Shape = Record<string, Reader<unknown>>;
type RecordOf<S extends Shape> = { [Name in keyof S]: ValueOf<S[Name]> };

/** The longest text that is accepted, in characters. */
const LONGEST = 10_000;

/**
 * For values that programs use, such as ids. A text that is too long is refused, because a part of it would mean
 * something else.
 */
export const text: Reader<string | undefined> = (value) => {
  const found = textOf(value);
  return found && found.length <= LONGEST ? found : undefined;
};
/** `words` and `name` are for texts that people read. */
export const words: Reader<string | undefined> = (value) => readableText(textOf(value) ?? '') || undefined;
export const name: Reader<string | undefined> = (value) => readableName(textOf(value) ?? '') || undefined;
export const picture: Reader<string | undefined> = (value) => {
  const address = text(value);
  return address && isAllowedPicture(address) ? address : undefined;
};
export const number: Reader<number | undefined> = numberOf;
/** A date as ISO 8601 text. */
export const date: Reader<string | undefined> = (value) => {
  const found = text(value);
  return found && !Number.isNaN(Date.parse(found)) ? found : undefined;
};
/** Only `true` and 1 mean yes. A text such as "false" doesn't. */
export const flag: Reader<boolean> = (value) => value === true || value === 1;

export const record =
  <S extends Shape>(shape: S): Reader<RecordOf<S>> =>
  (value) => {
    const members = recordOf(value);
    return Object.fromEntries(Object.entries(shape).map(([name, read]) => [name, read(members[name])])) as RecordOf<S>;
  };

/** Reads a record that is useless without the member `key`. Returns `undefined` if that member is missing. */
export function entry<S extends Shape, Key extends keyof S & string>(key: Key, shape: S) {
  const read = record(shape);
  return (value: unknown) => {
    const found = read(value);
    return found[key] === undefined
      ? undefined
      : (found as RecordOf<S> & { [Name in Key]: NonNullable<ValueOf<S[Name]>> });
  };
}

/** The most entries that are read. Nobody would look through a longer list. */
const MOST_ENTRIES = 1000;

/** Leaves out entries that can't be read. */
export const list =
  <Value>(read: Reader<Value>): Reader<NonNullable<Value>[]> =>
  (value) =>
    Array.isArray(value)
      ? value
          .slice(0, MOST_ENTRIES)
          .map(read)
          .filter((item) => item !== undefined && item !== null)
      : [];

/** Returns `undefined` if there is no list, for answers in which this differs from an empty list. */
export const listIfAny =
  <Value>(read: Reader<Value>): Reader<NonNullable<Value>[] | undefined> =>
  (value) =>
    Array.isArray(value) ? list(read)(value) : undefined;

/** Reads a record whose names aren't known, such as addresses. */
export const map =
  <Value>(read: Reader<Value>): Reader<Record<string, Value>> =>
  (value) =>
    Object.fromEntries(Object.entries(recordOf(value)).map(([name, item]) => [name, read(item)]));
