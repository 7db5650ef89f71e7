/**
 * An object database in an encrypted file. Records have types and can link to each other. Schemas have version numbers,
 * and migrations move the records from one version to the next.
 */
import { Database } from './database';
import { DatabaseFile, type FileHeader } from './file';
import type { PlainRow } from './loading';
import type { ModelClass, ObjectSchema } from './schema';

export type { Collection, List } from './collection';
export { type CreateMode, Database, type PlainObject } from './database';
export { ObjectId } from './object-id';
export type { Kind, ModelClass, ObjectSchema, PropertyRecord, PropertySchema } from './schema';
export { backingOf, StoredObject } from './stored-object';

interface OpenOptions {
  path: string;
  /** Has 64 bytes. */
  key: Uint8Array;
  schemas: readonly (ObjectSchema | ModelClass)[];
  version: number;
  /**
   * Moves the records of an older file to the current schemas. `oldDatabase` is read-only and shows the file as it was.
   */
  migration?: (oldDatabase: Database, newDatabase: Database) => void;
}

/** There is one database object for each file in a process. */
const openDatabases = new Map<string, Database>();

export const databaseExists = DatabaseFile.exists;

export function deleteDatabase(path: string): void {
  openDatabases.delete(path);
  DatabaseFile.delete(path);
}

/** Returns -1 if there is no file. */
export function schemaVersionOf(path: string, key: Uint8Array): number {
  return new DatabaseFile(path, key).readHeader()?.version ?? -1;
}

/** If the migration throws, the file stays as it was. */
export function openDatabase({ path, key, schemas, version, migration }: OpenOptions): Database {
  const file = new DatabaseFile(path, key);
  const header = file.readHeader();
  const open = openDatabases.get(path);
  if (open?.schemaVersion === version && header?.version === version) return open;
  if (header && header.version > version) throw new Error('The database was written by a newer version of Kelvo.');

  const database = new Database(schemas, version, file);
  const records = header ? file.readRows() : [];
  if (header?.version === version) database.load(records);
  else {
    database.load(records, header?.schemas);
    database.upgrade(() => {
      if (header) migration?.(previousDatabase(header, records), database);
    });
  }
  open?.close();
  openDatabases.set(path, database);
  return database;
}

export function closeDatabase(path: string): void {
  openDatabases.get(path)?.close();
  openDatabases.delete(path);
}

function previousDatabase({ schemas, version }: FileHeader, records: PlainRow[]): Database {
  const database = new Database(schemas, version);
  database.load(records);
  return database;
}
