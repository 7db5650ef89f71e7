/**
 * The types of values that are written to a record. They differ from those that are read.
 */
import type { List, StoredObject } from '#/platform/objects';

/**
 * All stored fields. Lists may be arrays, and linked objects may be plain ones. `null` empties a field, if it is
 * optional.
 */
export type Fields<Model> = {
  [Name in keyof Model as Stored<Model, Name>]?: Written<Model[Name]> | (undefined extends Model[Name] ? null : never);
};

/** The name of a field, or of a field in a linked record, as in "currency.issuer". */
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

/** Skips methods, read-only members, and members whose value is stored in another field as text. */
type Stored<Model, Name extends keyof Model> = Model[Name] extends (...args: never[]) => unknown
  ? never
  : `${Name & string}String` extends keyof Model
    ? never
    : IsSame<Pick<Model, Name>, Readonly<Pick<Model, Name>>> extends true
      ? never
      : Name;

/** Also compares whether members are read-only, which a simple comparison of types doesn't. */
type IsSame<A, B> = (<T>() => T extends A ? 1 : 2) extends <T>() => T extends B ? 1 : 2 ? true : false;
