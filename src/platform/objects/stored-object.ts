/**
 * A record of the database as an object. There is one object for each record; its fields show what was written last.
 *
 * The fields are read from the record: they are no members that spreading would copy. `toJSON` gives a plain copy.
 */

/** The record behind an object. */
export interface Backing {
  /** No two records of a database have the same. */
  readonly id: number;
  readonly isValid: boolean;
  read(field: string): unknown;
  write(field: string, value: unknown): void;
  /** The record's own fields, without those that only tell who links to it. */
  fields(): string[];
}

/** Kept outside the objects: a comparison that goes through their members could get lost in it. */
const backings = new WeakMap<StoredObject, Backing>();

export class StoredObject {
  /** The only member: by it a deep comparison tells records apart. */
  declare readonly rowNumber: number;

  /** False once the record is deleted. The object then keeps its last values. */
  isValid(): boolean {
    return backingOf(this).isValid;
  }

  /** A plain copy of all fields, with the objects that they link to, except where a link leads back. */
  toJSON(): Record<string, unknown> {
    const backing = backingOf(this);
    underWay.add(this);
    try {
      return Object.fromEntries(backing.fields().map((field) => [field, plain(backing.read(field))]));
    } finally {
      underWay.delete(this);
    }
  }
}

/** Those whose plain form is being made. */
const underWay = new Set<StoredObject>();

function plain(value: unknown): unknown {
  if (value instanceof StoredObject) return underWay.has(value) ? undefined : value.toJSON();
  if (Array.isArray(value)) return value.map(plain);
  if (typeof value !== 'object' || value === null || Object.getPrototypeOf(value) !== Object.prototype) return value;
  return Object.fromEntries(Object.entries(value).map(([name, item]) => [name, plain(item)]));
}

/** Seals the object: a misspelt field is an error, rather than a member that nobody stores. */
export function attach(object: StoredObject, backing: Backing): void {
  backings.set(object, backing);
  Object.seal(Object.defineProperty(object, 'rowNumber', { value: backing.id, enumerable: true }));
}

export function backingOf(object: StoredObject): Backing {
  const backing = backings.get(object);
  if (!backing) throw new Error('This object was not made by the database.');
  return backing;
}

/** Gives a class the fields of its records. */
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
