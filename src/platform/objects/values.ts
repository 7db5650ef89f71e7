/**
 * Checks the values that callers give, and converts them to stored values and back.
 *
 * Errors name the field, such as "Account.label", but never the value, which may be a secret.
 */
import { ObjectId } from './object-id';
import { Row, type StoredValue } from './row';
import { isOptional, isScalarKind, type PropertyRecord, type ScalarKind } from './schema';
import { StoredObject } from './stored-object';

/** Finds or makes the row for an object or a plain record. `type` may be "mixed". */
export type Resolve = (type: string, given: object) => Row;

const fits: Record<ScalarKind, (value: unknown) => boolean> = {
  bool: (value) => typeof value === 'boolean',
  string: (value) => typeof value === 'string',
  int: (value) => Number.isSafeInteger(value),
  double: (value) => typeof value === 'number' && Number.isFinite(value),
  date: (value) => value instanceof Date && !Number.isNaN(value.getTime()),
  objectId: (value) => value instanceof ObjectId,
};

const mixedKinds = [fits.string, fits.double, fits.bool];

/** The values of fields that a migration adds without a default. */
const zeros: Record<ScalarKind, StoredValue> = {
  bool: false,
  string: '',
  int: 0,
  double: 0,
  date: 0,
  objectId: new ObjectId('0'.repeat(24)),
};

export function toValue(place: string, property: PropertyRecord, given: unknown, resolve: Resolve): StoredValue {
  const { type, objectType = '' } = property;
  if (given === null || given === undefined) {
    if (isOptional(property)) return null;
    throw new TypeError(`${place} must not be empty.`);
  }
  const item = (value: unknown) => single(place, objectType, value, resolve);
  if (type === 'object') return item(given);
  if (type === 'list' && Array.isArray(given)) return given.map(item);
  if (type === 'dictionary' && typeof given === 'object' && !Array.isArray(given)) {
    const present = Object.entries(given).filter(([, value]) => value !== undefined);
    // In the file, "$" marks a link.
    if (present.some(([name]) => name.startsWith('$'))) throw new TypeError(`${place} has a name with "$".`);
    return Object.fromEntries(present.map(([name, value]) => [name, value === null ? null : item(value)]));
  }
  return single(place, type, given, resolve);
}

/** Converts a simple or mixed value, or a link to a record. */
function single(place: string, kind: string, given: unknown, resolve: Resolve): StoredValue {
  const isScalar = isScalarKind(kind)
    ? fits[kind](given)
    : kind === 'mixed' && mixedKinds.some((isFit) => isFit(given));
  if (isScalar) return given instanceof Date ? given.getTime() : (given as StoredValue);
  const isLink = kind === 'mixed' ? given instanceof StoredObject : !isScalarKind(kind) && typeof given === 'object';
  if (isLink && given) return resolve(kind, given);
  throw new TypeError(`${place} takes a value of the kind ${kind}.`);
}

/** Converts a stored value for callers. They get copies of dates, so that they can't change the stored one. */
export function fromValue(value: StoredValue, kind: string): unknown {
  if (value === null) return undefined;
  if (value instanceof Row) return value.object;
  if (kind === 'date') return new Date(value as number);
  if (typeof value === 'object' && !Array.isArray(value) && !(value instanceof ObjectId)) {
    return Object.fromEntries(Object.entries(value).map(([name, item]) => [name, fromValue(item, 'mixed')]));
  }
  return value;
}

/** Returns the value of a field that is missing in a new record. */
export function initialValue(place: string, property: PropertyRecord): StoredValue {
  const { type, default: initially } = property;
  const given = typeof initially === 'function' ? initially() : initially;
  if (given === undefined && type === 'list') return [];
  if (given === undefined && type === 'dictionary' && !property.optional) return {};
  return toValue(place, property, given, refuseLink);
}

const refuseLink: Resolve = () => {
  throw new TypeError('A link has no default.');
};

/** Returns the value that existing records get when a new version of the schema adds a field. */
export function addedValue(place: string, property: PropertyRecord): StoredValue {
  const { type, default: initially } = property;
  if (initially === undefined && !isOptional(property) && isScalarKind(type)) return zeros[type];
  return initialValue(place, property);
}
