/**
 * Records as the database holds them: values by field, with links to other records as references.
 */
import { ObjectId } from './object-id';
import { attach, type Backing, type StoredObject } from './stored-object';
import type { Table } from './table';

/** Dates are milliseconds. */
export type Value = null | boolean | number | string | ObjectId | Row | Value[] | { [name: string]: Value };

export class Row implements Backing {
  isValid = true;
  private instance?: StoredObject;

  constructor(
    /** Rises with each record: the order of creation. */
    readonly id: number,
    readonly table: Table,
    /** Replaced as a whole by each change: whoever keeps the former ones can go back to them. */
    public values: Readonly<Record<string, Value>>,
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

  fields(): string[] {
    return [...this.table.properties].flatMap(([name, { type }]) => (type === 'linkingObjects' ? [] : name));
  }
}

/** How many links to the rows a value is or holds. */
export function countLinks(value: Value | undefined, rows: ReadonlySet<Row>): number {
  if (value instanceof Row) return rows.has(value) ? 1 : 0;
  if (!isContainer(value)) return 0;
  let count = 0;
  for (const item of Array.isArray(value) ? value : Object.values(value)) {
    if (item instanceof Row && rows.has(item)) count++;
  }
  return count;
}

/** The value without its links to the rows: a link becomes empty, an entry of a list goes. */
export function withoutLinks(value: Value, rows: ReadonlySet<Row>): Value {
  if (value instanceof Row) return rows.has(value) ? null : value;
  if (Array.isArray(value)) return value.filter((item) => !(item instanceof Row && rows.has(item)));
  if (!isContainer(value)) return value;
  return Object.fromEntries(Object.entries(value).map(([name, item]) => [name, withoutLinks(item, rows)]));
}

/** Links are equal when they lead to the same record. */
export function isEqual(a: Value | undefined, b: Value | undefined): boolean {
  if (a === b) return true;
  if (a instanceof ObjectId) return a.equals(b);
  if (!isContainer(a) || !isContainer(b)) return false;
  const names = Object.keys(a);
  return names.length === Object.keys(b).length && names.every((name) => isEqual(a[name], b[name]));
}

/** Lists and dictionaries. */
function isContainer(value: Value | undefined): value is Record<string, Value> {
  return typeof value === 'object' && value !== null && !(value instanceof Row) && !(value instanceof ObjectId);
}
