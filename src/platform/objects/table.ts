/**
 * The records of one kind, in the order in which they were made.
 */
import type { Database } from './database';
import { Row } from './row';
import { canLink, type ModelClass, type ObjectSchema, type PropertyRecord, propertyOf } from './schema';
import { defineFields, StoredObject } from './stored-object';

export class Table {
  readonly name: string;
  readonly primaryKey?: string;
  readonly properties: Map<string, PropertyRecord>;
  /** Fields that may hold links. */
  readonly linkFields: string[];
  /** By number. */
  readonly rows = new Map<number, Row>();
  /** Made when it is asked for; gone when keys have changed. */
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

  /** How a field is declared. Fails when there is none of that name. */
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

  /** Puts removed records back into their places. */
  restore(removed: Row[]): void {
    this.rowsByKey = undefined;
    if (removed.length === 0) return;
    const all = [...this.rows.values(), ...removed].sort((a, b) => a.id - b.id);
    this.rows.clear();
    for (const row of all) this.rows.set(row.id, row);
    for (const row of removed) row.isValid = true;
  }

  /** To be called when the key of a record has another value. */
  forgetKeys(): void {
    this.rowsByKey = undefined;
  }

  find(key: unknown): Row | undefined {
    if (!this.primaryKey || key === undefined || key === null) return undefined;
    return this.byKey().get(String(key));
  }

  /** Fails when two records have the same key. */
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
