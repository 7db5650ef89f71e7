/**
 * A record of the database as an object. Each record has exactly one object, whose fields always show the latest
 * values.
 *
 * The fields are getters, so spreading the object doesn't copy them. `toJSON()` returns a plain copy.
 */
import type { Row } from './row';

/** Kept outside the objects, because a deep comparison of two objects would otherwise go through the whole database. */
const backings = new WeakMap<StoredObject, Row>();

export class StoredObject {
  /** The only real member. It lets a deep comparison tell two records apart. */
  declare readonly rowNumber: number;

  /** Returns `false` when the record is deleted. The object then keeps its last values. */
  isValid(): boolean {
    return backingOf(this).isValid;
  }

  /** Returns a plain copy with all linked records. A link back to a record that is being copied is left out. */
  toJSON(): Record<string, unknown> {
    const row = backingOf(this);
    underWay.add(this);
    try {
      return Object.fromEntries(row.fields().map((field) => [field, plain(row.read(field))]));
    } finally {
      underWay.delete(this);
    }
  }
}

/** The records that are being copied at the moment. */
const underWay = new Set<StoredObject>();

function plain(value: unknown): unknown {
  if (value instanceof StoredObject) return underWay.has(value) ? undefined : value.toJSON();
  if (Array.isArray(value)) return value.map(plain);
  if (typeof value !== 'object' || value === null || Object.getPrototypeOf(value) !== Object.prototype) return value;
  return Object.fromEntries(Object.entries(value).map(([name, item]) => [name, plain(item)]));
}

/** Connects the object to its record and seals it: writing to a misspelt field throws an error. */
export function attach(object: StoredObject, row: Row): void {
  backings.set(object, row);
  Object.seal(Object.defineProperty(object, 'rowNumber', { value: row.id, enumerable: true }));
}

export function backingOf(object: StoredObject): Row {
  const row = backings.get(object);
  if (!row) throw new Error('This object was not made by the database.');
  return row;
}

/** Defines a getter and a setter for each field. */
export function defineFields(prototype: object, fields: string[]): void {
  for (const field of fields) {
    if (Object.hasOwn(prototype, field)) continue;
    Object.defineProperty(prototype, field, {
      get(this: StoredObject) {
        return backingOf(this).read(field);
      },
      set(this: StoredObject, value: unknown) {
        backingOf(this).write(field, value);
      },
      configurable: true,
    });
  }
}
