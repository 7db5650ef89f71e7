/**
 * Stores records of several kinds, with links between them, in memory. Records can only be changed within a write,
 * which keeps all its changes or none.
 */
import { Changes } from './changes';
import { type Collection, type List, liveCollection } from './collection';
import { meets } from './conditions';
import type { DatabaseFile } from './file';
import { loadRecords, type PlainRow } from './loading';
import { countLinks, isEqual, type Row, type StoredValue, withoutLinks } from './row';
import type { ModelClass, ObjectSchema } from './schema';
import { backingOf, StoredObject } from './stored-object';
import { Table } from './table';
import { fromValue, initialValue, type Resolve, toValue } from './values';

/** A record that has no class. Migrations work with these. */
export type PlainObject = StoredObject & Record<string, unknown>;

type Model<Type> = Type extends ModelClass<infer Object> ? Object : PlainObject;
type TypeName = string | ModelClass;

/** "new" refuses a key that exists already. "update" changes the given fields of the record that has the key. */
export type CreateMode = 'new' | 'update';

const nameOf = (type: TypeName) => (typeof type === 'string' ? type : type.schema.name);

export class Database {
  private readonly tables = new Map<string, Table>();
  private readonly lists = new WeakMap<Row, Map<string, unknown>>();
  private nextId = 1;
  /** Counts the changes, so that collections know when they have to read the records again. */
  private revision = 0;
  /** The changes of the running write. */
  private changes?: Changes;
  private readonly schemas: ObjectSchema[] = [];

  constructor(
    schemas: readonly (ObjectSchema | ModelClass)[],
    readonly schemaVersion: number,
    /** Without a file, the database is read-only. */
    private file?: DatabaseFile,
  ) {
    for (const entry of schemas) {
      const [schema, model] = 'schema' in entry ? [entry.schema, entry] : [entry];
      this.schemas.push(schema);
      this.tables.set(schema.name, new Table(schema, this, model));
    }
  }

  /** Loads the records of a file. `previous` has the file's schemas if they differ from those of this database. */
  load(records: PlainRow[], previous?: readonly ObjectSchema[]): void {
    loadRecords(this.tables, records, previous);
    this.nextId = records.reduce((next, { id }) => Math.max(next, id + 1), 1);
  }

  /** Ends the use of this object: it can't write any more. */
  close(): void {
    this.file = undefined;
  }

  get isInTransaction(): boolean {
    return this.changes !== undefined;
  }

  /** Returns all records of a kind, in the order in which they were made. */
  objects<Type extends TypeName>(type: Type): Collection<Model<Type>> {
    return this.live(type);
  }

  objectForPrimaryKey<Type extends TypeName>(type: Type, key: unknown): Model<Type> | undefined {
    return this.tableOf(nameOf(type)).find(key)?.object as Model<Type> | undefined;
  }

  /**
   * Finds the records whose fields equal the values. A field may belong to a linked record, as in "currency.issuer".
   */
  matching<Type extends TypeName>(type: Type, conditions: object): Collection<Model<Type>> {
    return this.live(type, meets(this.tableOf(nameOf(type)), conditions));
  }

  /** Finds the records of a kind that link to `object` with the field `property`. */
  linkingObjects<Type extends TypeName>(object: StoredObject, type: Type, property: string): Collection<Model<Type>> {
    const target = new Set([this.rowOf(object)]);
    return this.live(type, ({ values }) => countLinks(values[property], target) > 0);
  }

  /** Counts all links to `object`. */
  linkingObjectsCount(object: StoredObject): number {
    const target = new Set([this.rowOf(object)]);
    let count = 0;
    for (const { rows, linkFields } of this.tables.values()) {
      for (const { values } of rows.values()) {
        for (const field of linkFields) count += countLinks(values[field], target);
      }
    }
    return count;
  }

  /** Runs `work` as one transaction. If it throws, all its changes are undone. */
  write<Result>(work: () => Result): Result {
    return this.transaction(work, (file, changes) => file.save(changes.rows()));
  }

  /** Runs `work`, which moves the records to this database's schemas, and then writes these schemas to the file. */
  upgrade(work: () => void): void {
    const header = { version: this.schemaVersion, schemas: this.schemas };
    this.transaction(work, (file) => file.replace(header, this.allRows()));
  }

  create<Type extends TypeName>(type: Type, values: object, mode: CreateMode = 'new'): Model<Type> {
    return this.put(this.tableOf(nameOf(type)), values, mode).object as Model<Type>;
  }

  /** Deletes an object, or all objects of a list. Links to them become empty. */
  delete(objects: StoredObject | Iterable<StoredObject>): void {
    const list = objects instanceof StoredObject ? [objects] : [...objects];
    const deleted = new Set(list.map((object) => this.rowOf(object)).filter(({ isValid }) => isValid));
    for (const row of deleted) {
      this.changesOf(row).keepFormer(row);
      row.table.remove(row);
      this.revision++;
    }
    if (deleted.size === 0) return;
    for (const { rows, linkFields } of this.tables.values()) {
      for (const row of rows.values()) {
        for (const field of linkFields) {
          const value = row.values[field] ?? null;
          if (countLinks(value, deleted) > 0) this.change(row, { [field]: withoutLinks(value, deleted) });
        }
      }
    }
  }

  deleteAll(): void {
    this.delete(this.allRows().map((row) => row.object));
  }

  readField(row: Row, field: string): unknown {
    const { type, objectType = '', property = '' } = row.table.property(field);
    if (type === 'linkingObjects') {
      return this.keep(row, field, () => this.linkingObjects(row.object, objectType, property));
    }
    if (type === 'list') return this.keep(row, field, () => this.listOf(row, field, objectType));
    return fromValue(row.values[field] ?? null, type);
  }

  writeField(row: Row, field: string, given: unknown): void {
    this.change(row, { [field]: this.valueOf(row.table, field, given, this.resolve('update')) });
  }

  tableOf(name: string): Table {
    const table = this.tables.get(name);
    if (!table) throw new Error(`The database has no records of the kind ${name}.`);
    return table;
  }

  /** Reads the values that are normally read on first use. Throws if one of them is damaged and can't be repaired. */
  check(): void {
    this.file?.mendSchemas({ version: this.schemaVersion, schemas: this.schemas });
    for (const { values } of this.allRows()) Object.values(values);
  }

  private allRows(): Row[] {
    return [...this.tables.values()].flatMap(({ rows }) => [...rows.values()]);
  }

  /** Objects may still be in use after their database was opened again. They don't belong to the new one. */
  private rowOf(object: StoredObject): Row {
    const row = backingOf(object);
    if (row.table.database !== this) throw new Error('This record is not of the open database.');
    return row;
  }

  private live<Type extends TypeName>(type: Type, fits: (row: Row) => boolean = () => true): Collection<Model<Type>> {
    const { rows } = this.tableOf(nameOf(type));
    const find = () => {
      const found: StoredObject[] = [];
      for (const row of rows.values()) if (fits(row)) found.push(row.object);
      return found;
    };
    return liveCollection(this.cached(find)) as Collection<Model<Type>>;
  }

  /** Returns a function that runs `find` again only after a change. */
  private cached<Item>(find: () => Item[]): () => readonly Item[] {
    let revision = -1;
    let found: readonly Item[] = [];
    return () => {
      if (revision !== this.revision) {
        found = Object.freeze(find());
        revision = this.revision;
      }
      return found;
    };
  }

  private listOf(row: Row, field: string, kind: string): List<unknown> {
    const values = () => (row.values[field] ?? []) as StoredValue[];
    const items = () => values().map((value) => fromValue(value, kind));
    return liveCollection(this.cached(items), {
      push: (...more: unknown[]) => {
        this.writeField(row, field, [...items(), ...more]);
        return values().length;
      },
      isValid: () => row.isValid,
    });
  }

  /** Returns the same list object each time, because components compare lists by identity. */
  private keep(row: Row, field: string, make: () => unknown): unknown {
    const lists = this.lists.get(row) ?? new Map<string, unknown>();
    this.lists.set(row, lists);
    if (!lists.has(field)) lists.set(field, make());
    return lists.get(field);
  }

  private valueOf(table: Table, field: string, given: unknown, resolve: Resolve): StoredValue {
    const property = table.property(field);
    const place = `${table.name}.${field}`;
    if (property.type === 'linkingObjects') throw new TypeError(`${place} is read only.`);
    return toValue(place, property, given, resolve);
  }

  /** Checks and converts all values before it makes the record, so that a wrong value leaves no half-made record. */
  private put(table: Table, given: object, mode: CreateMode): Row {
    if ('rowNumber' in given) throw new TypeError('A plain copy of a record comes from its toJSON().');
    const fields = given as Record<string, unknown>;
    const existing = table.find(table.primaryKey && fields[table.primaryKey]);
    if (existing && mode === 'new') throw new Error(`There is a record of ${table.name} with this key already.`);
    const resolve = this.resolve(mode);
    const values: Record<string, StoredValue> = {};
    for (const [field, value] of Object.entries(fields)) {
      if (value === undefined) table.property(field);
      else values[field] = this.valueOf(table, field, value, resolve);
    }
    if (existing) {
      this.change(existing, values);
      return existing;
    }
    for (const [field, property] of table.properties) {
      if (property.type === 'linkingObjects' || values[field] !== undefined) continue;
      values[field] = initialValue(`${table.name}.${field}`, property);
    }
    return this.insert(table, values);
  }

  /** A stored object stands for itself. A plain record is written to the database, too. */
  private resolve(mode: CreateMode): Resolve {
    return (type, given) => {
      if (!(given instanceof StoredObject)) return this.put(this.tableOf(type), given, mode);
      const row = this.rowOf(given);
      if (type !== 'mixed' && type !== row.table.name) throw new TypeError(`A ${row.table.name} is no ${type}.`);
      if (!row.isValid) throw new Error('A deleted record cannot be linked.');
      return row;
    };
  }

  private insert(table: Table, values: Row['values']): Row {
    if (!this.changes) throw new Error('Records can only be made within a write.');
    const row = table.add(this.nextId++, values);
    this.changes.addNew(row);
    this.revision++;
    return row;
  }

  /** Values that the record already has don't count as changes. */
  private change(row: Row, values: Row['values']): void {
    const changes = this.changesOf(row);
    const { table, values: former } = row;
    const different = Object.keys(values).filter((field) => !isEqual(former[field], values[field]));
    if (different.length === 0) return;
    changes.keepFormer(row);
    row.values = { ...former, ...values };
    if (different.includes(table.primaryKey ?? '')) table.forgetKeys();
    this.revision++;
  }

  /** Returns the changes of the running write. Throws if the row can't be changed now. */
  private changesOf({ isValid }: Row): Changes {
    if (!this.changes) throw new Error('Records can only be changed within a write.');
    if (!isValid) throw new Error('This record was deleted.');
    return this.changes;
  }

  private transaction<Result>(work: () => Result, save: (file: DatabaseFile, changes: Changes) => void): Result {
    if (!this.file) throw new Error('This database is read only or closed.');
    if (this.changes) throw new Error('A write is under way.');
    const changes = new Changes();
    this.changes = changes;
    try {
      const result = work();
      for (const table of this.tables.values()) table.checkKeys();
      save(this.file, changes);
      return result;
    } catch (failure) {
      changes.undo();
      this.revision++;
      throw failure;
    } finally {
      this.changes = undefined;
    }
  }
}
