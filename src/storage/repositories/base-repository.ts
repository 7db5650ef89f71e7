/**
 * The base of all repositories. It finds, writes and deletes the records of one type. Each change is a transaction.
 */
import { LoggerService } from '#/base/logger';
import { disk } from '#/platform/disk';
import type { Collection, Database, ModelClass, PropertySchema, StoredObject } from '#/platform/objects';
import type { FieldPath, Fields } from '#/storage/models/fields';
import { Announcer } from './announcer';

/** Fields and the values that they must have. */
export type Conditions<Model> = {
  [Name in keyof Fields<Model>]?: Extract<Fields<Model>[Name], string | number | boolean>;
};

/** Milliseconds after which a write tries again, if another one was running. */
const RETRY_MS = 50;

const logger = LoggerService.createLogger('Repository');

export class BaseRepository<
  Model extends StoredObject,
  Events extends Record<keyof Events, unknown[]> = Record<never, never>,
> extends Announcer<Events> {
  protected database!: Database;

  constructor(readonly model: ModelClass<Model>) {
    super();
  }

  initialize(database: Database): void {
    this.database = database;
  }

  findAll(): Collection<Model> {
    return this.database.objects(this.model);
  }

  count(): number {
    return this.findAll().length;
  }

  /** The field may belong to a linked record, as in "currency.issuer". The value is compared as text. */
  findBy(field: FieldPath<Model>, value: string): Collection<Model> {
    return this.database.matching(this.model, { [field]: value });
  }

  query(conditions: Conditions<Model>): Collection<Model> {
    checkConditions(conditions, this.model.schema.properties);
    return this.database.matching(this.model, conditions);
  }

  findOne(conditions: Conditions<Model>): Model | undefined {
    const found = this.query(conditions);
    if (found.length > 1) throw new Error(`Got more than one result for query ${JSON.stringify(conditions)}`);
    return found[0];
  }

  /** Runs `work` in a transaction, at once or after the one that is running. Afterwards it calls `committed`. */
  safeWrite(work: () => void, committed: () => void = () => {}): void {
    if (!this.database.isInTransaction) {
      this.database.write(work);
      committed();
      return;
    }
    this.store(work)
      .then(committed)
      .catch((failure) => logger.error('safeWrite', failure));
  }

  /** Does the same as `safeWrite`. Resolves when the result is saved, and rejects if `work` throws. */
  protected async store<Result>(work: () => Result): Promise<Result> {
    while (this.database.isInTransaction) await new Promise((resolve) => setTimeout(resolve, RETRY_MS));
    const result = this.database.write(work);
    await disk.settled();
    return result;
  }

  /** With `update`, an existing record with the same key gets the given fields and keeps its others. */
  async create(record: Fields<Model>, update = false): Promise<Model> {
    return this.store(() => this.database.create(this.model, record, update ? 'update' : 'new'));
  }

  async upsert(record: Fields<Model>): Promise<Model> {
    const { primaryKey } = this.model.schema;
    if (!primaryKey) throw new Error('Primary key is required for upsert!');
    if (!this.hasKey(record)) throw new Error(`${primaryKey} require primary key to be set`);
    return this.create(record, true);
  }

  protected hasKey(record: Fields<Model>): boolean {
    const { primaryKey = '' } = this.model.schema;
    return Boolean((record as Record<string, unknown>)[primaryKey]);
  }

  /** Returns the records, or the error if the write has failed. */
  createList(records: Fields<Model>[], update = false): unknown {
    try {
      this.safeWrite(() => {
        for (const record of records) this.database.create(this.model, record, update ? 'update' : 'new');
      });
      return records;
    } catch (failure) {
      return failure;
    }
  }

  async delete(objects: Model | Iterable<Model>): Promise<void> {
    await this.store(() => this.database.delete(objects));
  }

  async deleteById(id: unknown): Promise<void> {
    const object = this.database.objectForPrimaryKey(this.model, id);
    if (!object) throw new Error('Item not found!');
    await this.delete(object);
  }

  deleteAll(): true {
    if (this.count() > 0) this.safeWrite(() => this.database.delete(this.findAll()));
    return true;
  }
}

function checkConditions(conditions: object, properties: Record<string, PropertySchema>): void {
  const members = Object.entries(conditions);
  for (const [name, value] of members) {
    const property = Object.hasOwn(properties, name) && properties[name];
    if (!property || ['string', 'boolean', 'number'].includes(typeof value)) continue;
    const expected = typeof property === 'string' ? property : property.type;
    throw new Error(
      `Unrecognized value set for query param ${name}, expected ${expected} but provided ${typeof value}`,
    );
  }
  const unknown = members.map(([name]) => name).filter((name) => !Object.hasOwn(properties, name));
  if (unknown.length > 0) throw new Error(`Unrecognized query field names ${unknown.join(',')}`);
  if (members.length === 0) throw new Error('Cannot convert query object to string');
}
