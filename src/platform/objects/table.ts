/**
 * All records of one kind, in the order in which they were made.
 */
import type { Database } from './database';
import { Row } from './row';
import { canLink, type ModelClass, type ObjectSchema, type PropertyRecord, propertyOf } from './schema';
import { defineFields, StoredObject } from './stored-object';

export class Table {
  readonly name: string;
  readonly primaryKey?: string;
  readonly properties: Map<string, PropertyRecord>;
  /** The fields that can contain links. */
  readonly linkFields: string[];
  /** The key is the row's number. */
  readonly rows = new Map<number, Row>();
  /** Built on first use, and dropped when keys change. */
  private rowsByKey?: Map<string, Row>;
  private readonly Model: new () => StoredObject;

  constructor(
    schema: ObjectSchema,
    readonly database: Database,
    model?: ModelClass,
  ) {
    this.name = schema.name;
    this.primaryKey = schema.primaryKey;
    this.properties = new Map(Object.entries(schema.properties).map(([name, kind]) => [name, propertyOf(kind)]));
    this.linkFields = [...this.properties].flatMap(([name, property]) => (canLink(property) ? name : []));
    this.Model = model ?? class extends StoredObject {};
    defineFields(this.Model.prototype, [...this.properties.keys()]);
  }

  /** Returns the schema of a field. Throws if there is no such field. */
  property(field: string): PropertyRecord {
    const property = this.properties.get(field);
    if (!property) throw new TypeError(`${this.name} has no field ${field}.`);
    return property;
  }

  newObject(): StoredObject {
    return new this.Model();
  }

  add(id: number, values: Row['values']): Row {
    const row = new Row(id, this, values);
    this.rows.set(id, row);
    this.rowsByKey?.set(this.keyOf(row), row);
    return row;
  }

  remove(row: Row): void {
    row.isValid = false;
    this.rows.delete(row.id);
    this.rowsByKey = undefined;
  }

  /** Puts deleted records back in their old places. */
  restore(removed: Row[]): void {
    this.rowsByKey = undefined;
    if (removed.length === 0) return;
    const all = [...this.rows.values(), ...removed].sort((a, b) => a.id - b.id);
    this.rows.clear();
    for (const row of all) this.rows.set(row.id, row);
    for (const row of removed) row.isValid = true;
  }

  /** Call it when the key of a record has changed. */
  forgetKeys(): void {
    this.rowsByKey = undefined;
  }

  find(key: unknown): Row | undefined {
    if (!this.primaryKey || key === undefined || key === null) return undefined;
    return this.byKey().get(String(key));
  }

  /** Throws if two records have the same key. */
  checkKeys(): void {
    if (this.primaryKey && this.byKey().size < this.rows.size) {
      throw new Error(`Two records of ${this.name} have the same key.`);
    }
  }

  private byKey(): Map<string, Row> {
    this.rowsByKey ??= new Map([...this.rows.values()].map((row) => [this.keyOf(row), row]));
    return this.rowsByKey;
  }

  private keyOf({ values }: Row): string {
    return String(values[this.primaryKey ?? '']);
  }
}
