/**
 * Checks what callers give, and turns it into what a row holds and back.
 */
import { ObjectId } from './object-id';
import { type Owner, Row, type Value } from './row';
import { isOptional, type PropertyRecord } from './schema';

/** Finds or makes the row that a given object or plain record stands for. */
export type Resolve = (type: string, given: object) => Row;

const scalarKinds = {
  bool: (value: unknown) => typeof value === 'boolean',
  string: (value: unknown) => typeof value === 'string',
  int: (value: unknown) => Number.isSafeInteger(value),
  double: (value: unknown) => typeof value === 'number' && Number.isFinite(value),
  date: (value: unknown) => value instanceof Date && !Number.isNaN(value.getTime()),
  objectId: (value: unknown) => value instanceof ObjectId,
};

type ScalarKind = keyof typeof scalarKinds;
const isScalarKind = (kind: string): kind is ScalarKind => Object.hasOwn(scalarKinds, kind);

/** The zero of each kind, for fields that a migration adds without a default. */
const zeros: Record<ScalarKind, () => Value> = {
  bool: () => false,
  string: () => '',
  int: () => 0,
  double: () => 0,
  date: () => 0,
  objectId: () => new ObjectId('0'.repeat(24)),
};

/** Names the field but never the value, which may be a secret. */
const unfit = (owner: Owner, field: string, kind: string) => new TypeError(`${owner.name}.${field} takes a ${kind}.`);

export function toValue(
  owner: Owner,
  field: string,
  property: PropertyRecord,
  given: unknown,
  resolve: Resolve,
): Value {
  const { type, objectType = '' } = property;
  if (given === null || given === undefined) {
    if (isOptional(property)) return null;
    throw new TypeError(`${owner.name}.${field} must not be empty.`);
  }
  if (isScalarKind(type)) return scalar(type, given) ?? fail(unfit(owner, field, type));
  if (type === 'object' && typeof given === 'object') return resolve(objectType, given);
  if (type === 'mixed') return mixed(given, resolve) ?? fail(unfit(owner, field, type));
  const item = (value: unknown) => {
    if (isScalarKind(objectType))
      return scalar(objectType, value) ?? fail(unfit(owner, field, `${type} of ${objectType}`));
    if (objectType === 'mixed') return mixed(value, resolve) ?? fail(unfit(owner, field, `${type} of mixed`));
    return resolve(objectType, Object(value));
  };
  if (type === 'list' && Array.isArray(given)) return given.map(item);
  if (type === 'dictionary' && typeof given === 'object') {
    const present = Object.entries(given).filter(([, value]) => value !== undefined);
    return Object.fromEntries(present.map(([name, value]) => [name, value === null ? null : item(value)]));
  }
  throw unfit(owner, field, type);
}

function scalar(kind: ScalarKind, given: unknown): Value | undefined {
  if (!scalarKinds[kind](given)) return undefined;
  return given instanceof Date ? given.getTime() : (given as Value);
}

function mixed(given: unknown, resolve: Resolve): Value | undefined {
  if (typeof given === 'object' && given !== null) return resolve('', given);
  return scalar('string', given) ?? scalar('double', given) ?? scalar('bool', given);
}

/** What callers see. Dates are copies, so that nobody can alter the stored one. */
export function fromValue(value: Value, kind: string): unknown {
  if (value === null) return undefined;
  if (value instanceof Row) return value.object;
  if (kind === 'date') return new Date(value as number);
  if (typeof value === 'object' && !Array.isArray(value) && !(value instanceof ObjectId)) {
    return Object.fromEntries(Object.entries(value).map(([name, item]) => [name, fromValue(item, 'mixed')]));
  }
  return value;
}

/** The value of a field that a new record doesn't give. */
export function initialValue(owner: Owner, field: string, property: PropertyRecord, resolve: Resolve): Value {
  const { type, default: initially } = property;
  const given = typeof initially === 'function' ? initially() : initially;
  if (given === undefined && type === 'list') return [];
  if (given === undefined && type === 'dictionary' && !property.optional) return {};
  return toValue(owner, field, property, given, resolve);
}

/** The same for records that exist already when a new version of the schema adds the field. */
export function addedValue(owner: Owner, field: string, property: PropertyRecord, resolve: Resolve): Value {
  if (property.default === undefined && !isOptional(property) && isScalarKind(property.type))
    return zeros[property.type]();
  return initialValue(owner, field, property, resolve);
}

function fail(error: Error): never {
  throw error;
}
