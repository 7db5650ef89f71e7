/**
 * Records as the database holds them: values by field, with links to other records as references.
 */
import { ObjectId } from './object-id';
import type { PropertyRecord } from './schema';
import { attach, type StoredObject } from './stored-object';

/** Dates are milliseconds. */
export type Value = null | boolean | number | string | ObjectId | Row | Value[] | { [name: string]: Value };

/** What a row needs of the database that holds it. */
export interface Owner {
  readonly name: string;
  readonly properties: Map<string, PropertyRecord>;
  readField(row: Row, field: string): unknown;
  writeField(row: Row, field: string, value: unknown): void;
  newObject(): StoredObject;
}

export class Row {
  isValid = true;
  values: Record<string, Value> = {};
  private instance?: StoredObject;

  constructor(
    /** Rises with each record: the order of creation. */
    readonly id: number,
    readonly owner: Owner,
  ) {}

  get object(): StoredObject {
    if (!this.instance) {
      this.instance = this.owner.newObject();
      attach(this.instance, this);
    }
    return this.instance;
  }

  read(field: string): unknown {
    return this.owner.readField(this, field);
  }

  write(field: string, value: unknown): void {
    this.owner.writeField(this, field, value);
  }

  fields(): string[] {
    return [...this.owner.properties].flatMap(([name, { type }]) => (type === 'linkingObjects' ? [] : name));
  }
}

/** Whether a value is or holds a link to one of the rows. */
export function linksTo(value: Value, rows: ReadonlySet<Row>): boolean {
  if (value instanceof Row) return rows.has(value);
  if (typeof value !== 'object' || value === null || value instanceof ObjectId) return false;
  return Object.values(value).some((item) => linksTo(item, rows));
}

/** The value without its links to the rows: a link becomes empty, an entry of a list goes. */
export function withoutLinks(value: Value, rows: ReadonlySet<Row>): Value {
  if (value instanceof Row) return rows.has(value) ? null : value;
  if (Array.isArray(value)) return value.filter((item) => !(item instanceof Row && rows.has(item)));
  if (typeof value !== 'object' || value === null || value instanceof ObjectId) return value;
  return Object.fromEntries(Object.entries(value).map(([name, item]) => [name, withoutLinks(item, rows)]));
}
