/**
 * Describes one version of the database schema: the records that are different from the version before.
 */
import type { Database, ObjectSchema, PropertySchema } from '#/platform/objects';

/** Moves the stored objects to this version. `oldDb` is read-only and shows the file as it was. */
export type Migration = (oldDb: Database, newDb: Database) => void;

interface SchemaEntry {
  schema: ObjectSchema;
  migration?: Migration;
}

export interface SchemaVersion<Entries extends Record<string, SchemaEntry> = Record<string, SchemaEntry>> {
  schemaVersion: number;
  schemas: Entries;
  migration: Migration;
}

/**
 * Returns a migration that sets these values in all records of a type. If `values` is a function, it gets the position
 * of each record.
 */
export function assignAll(type: string, values: object | ((position: number) => object)): Migration {
  return (_oldDb, newDb) => {
    for (const [position, record] of newDb.objects(type).entries()) {
      Object.assign(record, typeof values === 'function' ? values(position) : values);
    }
  };
}

/** Makes a version. Its migration runs the migrations of the entries that `steps` names, in that order. */
export function version<Entries extends Record<string, SchemaEntry>>(
  schemaVersion: number,
  schemas: Entries,
  steps: (keyof Entries)[],
): SchemaVersion<Entries> {
  return {
    schemaVersion,
    schemas,
    migration(oldDb, newDb) {
      for (const step of steps) {
        const { schema, migration } = schemas[step] as SchemaEntry;
        if (!migration) throw new Error(`migration method is required for schema ${schema.name}`);
        migration(oldDb, newDb);
      }
    },
  };
}

type Properties = Record<string, PropertySchema>;

interface Changes {
  without?: string[];
  first?: Properties;
  /** New fields, sorted by the field after which they are added. */
  after?: Record<string, Properties>;
  /** Fields that get a new declaration, but keep their position. */
  instead?: Properties;
}

/** Returns the schema of a record with some changed fields. */
export function reshape(
  schema: ObjectSchema,
  { without = [], first, after = {}, instead = {} }: Changes,
): ObjectSchema {
  const properties: Properties = { ...first };
  for (const [name, property] of Object.entries(schema.properties)) {
    if (!without.includes(name)) properties[name] = instead[name] ?? property;
    Object.assign(properties, after[name]);
  }
  return { ...schema, properties };
}
