/**
 * Records of several kinds with links between them, all in memory. They change within a write only, which keeps all of
 * its changes or none.
 */
import { type Collection, type List, liveCollection } from './collection';
import { type DatabaseFile, type PlainRow, revive } from './file';
import { ObjectId } from './object-id';
import { linksTo, type Owner, Row, type Value, withoutLinks } from './row';
import { type ModelClass, type ObjectSchema, type PropertyRecord, propertyOf } from './schema';
import { backingOf, defineFields, StoredObject } from './stored-object';
import { addedValue, fromValue, initialValue, toValue } from './values';

/** A record without a class of its own, as migrations see it. */
export type PlainObject = StoredObject & Record<string, unknown>;

type Model<Type> = Type extends ModelClass<infer Object> ? Object : PlainObject;
type TypeName = string | ModelClass;

/** "new" refuses a key that is taken; "update" writes the given fields to the record that has it. */
export type CreateMode = 'new' | 'update';

const nameOf = (type: TypeName) => (typeof type === 'string' ? type : type.schema.name);

class Table implements Owner {
  readonly name: string;
  readonly primaryKey?: string;
  readonly properties: Map<string, PropertyRecord>;
  readonly rows = new Map<number, Row>();
  private readonly Model: new () => StoredObject;

  constructor(
    schema: ObjectSchema,
    private readonly database: Database,
    model?: ModelClass,
  ) {
    this.name = schema.name;
    this.primaryKey = schema.primaryKey;
    this.properties = new Map(Object.entries(schema.properties).map(([name, kind]) => [name, propertyOf(kind)]));
    this.Model = model ?? class extends StoredObject {};
    defineFields(this.Model.prototype, [...this.properties.keys()]);
  }

  newObject(): StoredObject {
    return new this.Model();
  }

  readField(row: Row, field: string): unknown {
    return this.database.readField(row, field);
  }

  writeField(row: Row, field: string, value: unknown): void {
    this.database.writeField(row, field, value);
  }
}

export class Database {
  private readonly tables = new Map<string, Table>();
  private readonly lists = new WeakMap<Row, Map<string, unknown>>();
  private nextId = 1;
  /** Counts the changes, so that collections know when to look again. */
  private revision = 0;
  /** Rows that the running write has touched, with the values they had; none for new ones. */
  private touched?: Map<Row, Record<string, Value> | undefined>;

  constructor(
    readonly schemas: readonly (ObjectSchema | ModelClass)[],
    readonly schemaVersion: number,
    /** Without one nothing is saved, and nothing may be written. */
    private readonly file?: DatabaseFile,
  ) {
    for (const entry of schemas) {
      const [schema, model] = 'schema' in entry ? [entry.schema, entry] : [entry];
      this.tables.set(schema.name, new Table(schema, this, model));
    }
  }

  /** Takes the records of a file, also of one with another schema: what is no longer declared is left behind. */
  load(records: PlainRow[], previous?: readonly ObjectSchema[]): void {
    const rows = new Map<number, Row>();
    for (const { id, type } of records) {
      const table = this.tables.get(type);
      this.nextId = Math.max(this.nextId, id + 1);
      if (!table) continue;
      const row = new Row(id, table);
      rows.set(id, row);
      table.rows.set(id, row);
    }
    for (const { id, type, values } of records) {
      const row = rows.get(id);
      const before = previous?.find(({ name }) => name === type)?.properties;
      for (const [field, property] of row?.owner.properties ?? []) {
        if (!row || property.type === 'linkingObjects') continue;
        const wasOtherKind = before && before[field] !== undefined && propertyOf(before[field]).type !== property.type;
        const known = wasOtherKind ? undefined : values[field];
        const needsValue = known === undefined || (known === null && !property.optional && property.type !== 'object');
        row.values[field] = needsValue
          ? addedValue(row.owner, field, property, this.resolve('new'))
          : revive(known, rows);
      }
    }
  }

  get isInTransaction(): boolean {
    return this.touched !== undefined;
  }

  get isEmpty(): boolean {
    return [...this.tables.values()].every(({ rows }) => rows.size === 0);
  }

  /** All records of a kind, in the order in which they were made. */
  objects<Type extends TypeName>(type: Type): Collection<Model<Type>> {
    const { rows } = this.tableOf(nameOf(type));
    return this.live(() => [...rows.values()]) as Collection<Model<Type>>;
  }

  objectForPrimaryKey<Type extends TypeName>(type: Type, key: unknown): Model<Type> | undefined {
    return this.rowOfKey(this.tableOf(nameOf(type)), key)?.object as Model<Type> | undefined;
  }

  /** Records whose fields equal the values. A field may lie one link away, as "currency.issuer". */
  matching<Type extends TypeName>(type: Type, conditions: object): Collection<Model<Type>> {
    const { rows, name, properties } = this.tableOf(nameOf(type));
    const wanted = Object.entries(conditions).map(([path, value]) => ({ path: path.split('.'), value }));
    const unknown = wanted.find(({ path: [field = ''] }) => !properties.has(field));
    if (unknown) throw new Error(`${name} has no field ${unknown.path.join('.')}.`);
    const fits = (row: Row) => wanted.every(({ path, value }) => isSame(valueAt(row, path), value));
    return this.live(() => [...rows.values()].filter(fits)) as Collection<Model<Type>>;
  }

  /** Records of a kind that link to the object by a property. */
  linkingObjects<Type extends TypeName>(object: StoredObject, type: Type, property: string): Collection<Model<Type>> {
    const target = new Set([rowOf(object)]);
    const { rows } = this.tableOf(nameOf(type));
    const links = (row: Row) => linksTo(row.values[property] ?? null, target);
    return this.live(() => [...rows.values()].filter(links)) as Collection<Model<Type>>;
  }

  /** How many links lead to the object, from anywhere. */
  linkingObjectsCount(object: StoredObject): number {
    const target = rowOf(object);
    const count = (value: Value): number => {
      if (value === target) return 1;
      if (typeof value !== 'object' || value === null || value instanceof Row || value instanceof ObjectId) return 0;
      return Object.values(value).reduce<number>((sum, item) => sum + count(item), 0);
    };
    return this.allRows().reduce((sum, row) => sum + count(row.values), 0);
  }

  /** Runs the work as one transaction: a failure undoes all that it has changed. */
  write<Result>(work: () => Result): Result {
    if (!this.file) throw new Error('This database is read only.');
    if (this.touched) throw new Error('A write is under way.');
    this.touched = new Map();
    try {
      const result = work();
      this.save(this.touched);
      return result;
    } catch (failure) {
      this.undo(this.touched);
      throw failure;
    } finally {
      this.touched = undefined;
    }
  }

  create<Type extends TypeName>(type: Type, values: object, mode: CreateMode = 'new'): Model<Type> {
    return this.put(this.tableOf(nameOf(type)), values, mode).object as Model<Type>;
  }

  /** Deletes one object or all of a collection. Links to them become empty. */
  delete(objects: StoredObject | Iterable<StoredObject>): void {
    const list = objects instanceof StoredObject ? [objects] : [...objects];
    const rows = new Set(list.map(rowOf).filter(({ isValid }) => isValid));
    if (rows.size === 0) return;
    for (const row of rows) {
      this.touch(row);
      row.isValid = false;
      this.tableOf(row.owner.name).rows.delete(row.id);
    }
    for (const row of this.allRows()) {
      for (const [field, value] of Object.entries(row.values)) {
        if (!linksTo(value, rows)) continue;
        this.touch(row);
        row.values[field] = withoutLinks(value, rows);
      }
    }
  }

  deleteAll(): void {
    this.delete(this.allRows().map((row) => row.object));
  }

  readField(row: Row, field: string): unknown {
    const property = row.owner.properties.get(field);
    const { type, objectType = '', property: by = '' } = property ?? { type: 'mixed' };
    if (type === 'linkingObjects') return this.keep(row, field, () => this.linkingObjects(row.object, objectType, by));
    if (type === 'list') return this.keep(row, field, () => this.listOf(row, field, objectType));
    return fromValue(row.values[field] ?? null, type);
  }

  writeField(row: Row, field: string, given: unknown): void {
    const property = row.owner.properties.get(field);
    if (!property || property.type === 'linkingObjects') throw new Error(`${row.owner.name}.${field} is read only.`);
    this.touch(row);
    row.values[field] = toValue(row.owner, field, property, given, this.resolve('update'));
  }

  /** Fails when two records of a kind have the same key. */
  checkKeys(): void {
    for (const { name, primaryKey, rows } of this.tables.values()) {
      if (!primaryKey) continue;
      const keys = new Set([...rows.values()].map(({ values }) => String(values[primaryKey])));
      if (keys.size < rows.size) throw new Error(`Two records of ${name} have the same key.`);
    }
  }

  /** Writes every record anew, for a file that gets another schema. */
  saveAll(): void {
    for (const row of this.allRows()) this.file?.writeRow(row);
  }

  private tableOf(name: string): Table {
    const table = this.tables.get(name);
    if (!table) throw new Error(`The database has no records of the kind ${name}.`);
    return table;
  }

  private allRows(): Row[] {
    return [...this.tables.values()].flatMap(({ rows }) => [...rows.values()]);
  }

  private rowOfKey({ primaryKey, rows }: Table, key: unknown): Row | undefined {
    if (!primaryKey || key === undefined || key === null) return undefined;
    for (const row of rows.values()) if (isSame(row.values[primaryKey], key)) return row;
    return undefined;
  }

  /** Looks again only after something has changed. */
  private live(find: () => Row[]): Collection<StoredObject> {
    return liveCollection(this.cached(() => find().map((row) => row.object)));
  }

  private cached<Item>(find: () => Item[]): () => Item[] {
    let revision = -1;
    let found: Item[] = [];
    return () => {
      if (revision !== this.revision) {
        found = find();
        revision = this.revision;
      }
      return found;
    };
  }

  private listOf(row: Row, field: string, kind: string): List<unknown> {
    const values = () => (row.values[field] ?? []) as Value[];
    return liveCollection(
      this.cached(() => values().map((value) => fromValue(value, kind))),
      {
        push: (...items: unknown[]) => {
          this.writeField(row, field, [...values().map((value) => fromValue(value, kind)), ...items]);
          return values().length;
        },
        isValid: () => row.isValid,
      },
    );
  }

  /** The same list object each time: components compare them. */
  private keep(row: Row, field: string, make: () => unknown): unknown {
    const lists = this.lists.get(row) ?? new Map<string, unknown>();
    this.lists.set(row, lists);
    if (!lists.has(field)) lists.set(field, make());
    return lists.get(field);
  }

  private touch(row: Row): void {
    if (!this.touched) throw new Error('Records can only be changed within a write.');
    if (!row.isValid) throw new Error('This record was deleted.');
    if (!this.touched.has(row)) this.touched.set(row, { ...row.values });
    this.revision++;
  }

  private put(table: Table, given: object, mode: CreateMode): Row {
    const values = given as Record<string, unknown>;
    const key = table.primaryKey && values[table.primaryKey];
    const existing = this.rowOfKey(table, key);
    if (existing && mode === 'new') throw new Error(`There is a record of ${table.name} with this key already.`);
    const row = existing ?? this.insert(table);
    for (const [field, property] of table.properties) {
      if (property.type === 'linkingObjects') continue;
      if (values[field] !== undefined) this.writeGiven(row, field, property, values[field], mode);
      else if (!existing) row.values[field] = initialValue(table, field, property, this.resolve(mode));
    }
    return row;
  }

  private writeGiven(row: Row, field: string, property: PropertyRecord, given: unknown, mode: CreateMode): void {
    this.touch(row);
    row.values[field] = toValue(row.owner, field, property, given, this.resolve(mode));
  }

  private insert(table: Table): Row {
    if (!this.touched) throw new Error('Records can only be made within a write.');
    const row = new Row(this.nextId++, table);
    table.rows.set(row.id, row);
    this.touched.set(row, undefined);
    this.revision++;
    return row;
  }

  /** A stored object stands for itself, a plain record for one that is written along. */
  private resolve(mode: CreateMode) {
    return (type: string, given: object): Row => {
      if (!(given instanceof StoredObject)) return this.put(this.tableOf(type), given, mode);
      const row = rowOf(given);
      if (!row.isValid) throw new Error('A deleted record cannot be linked.');
      return row;
    };
  }

  private save(touched: Map<Row, Record<string, Value> | undefined>): void {
    for (const [row, before] of touched) {
      if (!row.isValid) this.file?.deleteRow(row);
      else if (!before || Object.keys(row.values).some((field) => !isEqual(row.values[field], before[field]))) {
        this.file?.writeRow(row);
      }
    }
  }

  private undo(touched: Map<Row, Record<string, Value> | undefined>): void {
    for (const [row, before] of touched) {
      const { rows } = this.tableOf(row.owner.name);
      row.isValid = before !== undefined;
      if (before) row.values = before;
      if (before && !rows.has(row.id)) this.reinsert(rows, row);
      if (!before) rows.delete(row.id);
    }
    this.revision++;
  }

  /** Puts a record back into its place in the order. */
  private reinsert(rows: Map<number, Row>, row: Row): void {
    const all = [...rows.values(), row].sort((a, b) => a.id - b.id);
    rows.clear();
    for (const each of all) rows.set(each.id, each);
  }
}

const rowOf = (object: StoredObject) => backingOf(object) as Row;

function valueAt(row: Row, [field = '', ...rest]: string[]): Value | undefined {
  const value = row.values[field];
  if (rest.length === 0) return value;
  return value instanceof Row ? valueAt(value, rest) : undefined;
}

function isSame(stored: Value | undefined, given: unknown): boolean {
  return stored instanceof ObjectId ? stored.equals(given) : stored === given;
}

function isEqual(a: Value | undefined, b: Value | undefined): boolean {
  if (a === b) return true;
  if (a instanceof ObjectId) return a.equals(b);
  if (typeof a !== 'object' || typeof b !== 'object' || a === null || b === null || !a || !b) return false;
  if (a instanceof Row || b instanceof Row || b instanceof ObjectId) return false;
  const [left, right] = [Object.entries(a), Object.entries(b)];
  return (
    left.length === right.length && left.every(([name, value]) => isEqual(value, (b as Record<string, Value>)[name]))
  );
}
