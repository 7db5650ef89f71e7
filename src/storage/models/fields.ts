/**
 * A model as it is written, rather than read.
 */
import type { List, StoredObject } from '#/platform/objects';

/** Any of the stored fields: lists as arrays, linked objects also as plain records. */
export type Fields<Model> = { [Name in keyof Model as Stored<Model, Name>]?: Written<Model[Name]> };

/** The name of a field, or of one that lies one link away, as "currency.issuer". */
export type FieldPath<Model> = {
  [Name in keyof Fields<Model> & string]: Name | Beyond<Name, Model[Name & keyof Model]>;
}[keyof Fields<Model> & string];

type Beyond<Name extends string, Value> =
  NonNullable<Value> extends StoredObject ? `${Name}.${keyof Fields<NonNullable<Value>> & string}` : never;

type Written<Value> =
  Value extends List<infer Item>
    ? readonly Written<Item>[]
    : Value extends StoredObject
      ? Value | Fields<Value>
      : Value;

/** Leaves out operations, what can only be read, and views of fields that are stored as text. */
type Stored<Model, Name extends keyof Model> = Model[Name] extends (...args: never[]) => unknown
  ? never
  : `${Name & string}String` extends keyof Model
    ? never
    : IsSame<Pick<Model, Name>, Readonly<Pick<Model, Name>>> extends true
      ? never
      : Name;

/** Unlike plain assignability, tells read-only members from others. */
type IsSame<A, B> = (<T>() => T extends A ? 1 : 2) extends <T>() => T extends B ? 1 : 2 ? true : false;
