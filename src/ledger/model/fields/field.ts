/**
 * A field is read and written in the form that people know, while the JSON below keeps the ledger's.
 */

/** A transaction, its metadata or a ledger object as the ledger writes it. */
export type Json = Record<string, unknown>;

export interface Field<Value> {
  /** Gives nothing for what isn't there or makes no sense. `owner` is the whole JSON that holds the field. */
  decode(stored: unknown, owner: Json): Value | undefined;
  /** Gives what the JSON keeps. Throws for what the field can't hold. */
  encode(value: Value | undefined, name: string, owner: Json): unknown;
}

export type FieldTable = Record<string, Field<unknown>>;

export type FieldValues<Table> = {
  [Name in keyof Table]: Table[Name] extends Field<infer Value> ? Value | undefined : never;
};

type AnyClass = new (...given: never[]) => object;

type WithFields<Class extends AnyClass, Table> = Omit<Class, 'prototype'> &
  (new (
    ...given: ConstructorParameters<Class>
  ) => InstanceType<Class> & FieldValues<Table>);

/**
 * Gives the class an accessor for each field. They read the JSON that the object holds under `key` at that moment,
 * which may be another one than it was made with.
 */
export function withFields<Class extends AnyClass, Table extends FieldTable>(
  Class: Class,
  key: keyof InstanceType<Class>,
  fields: Table,
): WithFields<Class, Table> {
  for (const [name, field] of Object.entries(fields)) {
    Object.defineProperty(Class.prototype, name, {
      configurable: true,
      get(this: Record<PropertyKey, Json>) {
        const owner = this[key] as Json;
        const stored = owner[name];
        return stored === undefined || stored === null ? undefined : field.decode(stored, owner);
      },
      set(this: Record<PropertyKey, Json>, value: unknown) {
        const owner = this[key] as Json;
        owner[name] = field.encode(value, name, owner);
      },
    });
  }
  // The compiler doesn't see members that come from a table.
  return Class as unknown as WithFields<Class, Table>;
}
