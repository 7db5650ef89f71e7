/**
 * How one version of the database schema is written down: the records that it changes, on top of the version before.
 */
import type { Database, ObjectSchema, PropertySchema } from '#/platform/objects';

/** Moves the stored objects to this version. The old side is read only and shows the file as it was. */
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

/** Gives all stored records of a type these values; a function gets each record's place in the stored order. */
export function assignAll(type: string, values: object | ((position: number) => object)): Migration {
  return (_oldDb, newDb) => {
    for (const [position, record] of newDb.objects(type).entries()) {
      Object.assign(record, typeof values === 'function' ? values(position) : values);
    }
  };
}

/** A version whose data step runs the steps of the entries named in `steps`, in that order. */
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
  /** New fields, by the field that they follow. */
  after?: Record<string, Properties>;
  /** Fields that stay in their place with another declaration. */
  instead?: Properties;
}

/** The schema of a record with some of its fields changed. */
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
