/**
 * The records as the database keeps them: the values of all fields. Links are references to other rows.
 */
import { ObjectId } from './object-id';
import { attach, type StoredObject } from './stored-object';
import type { Table } from './table';

/** Dates are stored as milliseconds. */
export type StoredValue =
  null | boolean | number | string | ObjectId | Row | StoredValue[] | { [name: string]: StoredValue };

export class Row {
  isValid = true;
  private instance?: StoredObject;

  constructor(
    /** Grows with each record, so it gives the order of creation. */
    readonly id: number,
    readonly table: Table,
    /** Each change replaces the whole object. To undo a change, the old object is put back. */
    public values: Readonly<Record<string, StoredValue>>,
  ) {}

  get object(): StoredObject {
    if (!this.instance) {
      this.instance = this.table.newObject();
      attach(this.instance, this);
    }
    return this.instance;
  }

  read(field: string): unknown {
    return this.table.database.readField(this, field);
  }

  write(field: string, value: unknown): void {
    this.table.database.writeField(this, field, value);
  }

  /** Names the fields of the record, without those that only show links of others. */
  fields(): string[] {
    return [...this.table.properties].flatMap(([name, { type }]) => (type === 'linkingObjects' ? [] : name));
  }
}

/** Counts the links to `rows` in a value. */
export function countLinks(value: StoredValue | undefined, rows: ReadonlySet<Row>): number {
  if (value instanceof Row) return rows.has(value) ? 1 : 0;
  if (!isContainer(value)) return 0;
  let count = 0;
  for (const item of Array.isArray(value) ? value : Object.values(value)) {
    if (item instanceof Row && rows.has(item)) count++;
  }
  return count;
}

/** Removes links to `rows` from a value. A link becomes empty, and an entry of a list is removed. */
export function withoutLinks(value: StoredValue, rows: ReadonlySet<Row>): StoredValue {
  if (value instanceof Row) return rows.has(value) ? null : value;
  if (Array.isArray(value)) return value.filter((item) => !(item instanceof Row && rows.has(item)));
  if (!isContainer(value)) return value;
  return Object.fromEntries(Object.entries(value).map(([name, item]) => [name, withoutLinks(item, rows)]));
}

/** Two links are equal if they lead to the same record. */
export function isEqual(a: StoredValue | undefined, b: StoredValue | undefined): boolean {
  if (a === b) return true;
  if (a instanceof ObjectId) return a.equals(b);
  if (!isContainer(a) || !isContainer(b)) return false;
  const names = Object.keys(a);
  return names.length === Object.keys(b).length && names.every((name) => isEqual(a[name], b[name]));
}

/** Returns `true` for lists and dictionaries. */
function isContainer(value: StoredValue | undefined): value is Record<string, StoredValue> {
  return typeof value === 'object' && value !== null && !(value instanceof Row) && !(value instanceof ObjectId);
}
