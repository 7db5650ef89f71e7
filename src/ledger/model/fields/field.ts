/**
 * A field has a form for people, and the JSON behind it has the ledger's form.
 */

/** A transaction, its metadata or a ledger object, in the ledger's form. */
export type Json = Record<string, unknown>;

export interface Field<Value> {
  /** Returns `undefined` if the value is missing or invalid. `owner` is the JSON object that contains the field. */
  decode(stored: unknown, owner: Json): Value | undefined;
  /** Returns the value for the JSON. Throws if the field can't hold the value. */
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
 * Adds a getter and a setter for each field to the class. They use the JSON object that is in the member `key` at that
 * moment, because it may be replaced later.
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
  // The compiler doesn't know about members that come from a table.
  return Class as unknown as WithFields<Class, Table>;
}
