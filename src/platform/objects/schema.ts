/**
 * What records of a kind look like.
 */
import type { StoredObject } from './stored-object';

export type Kind =
  | 'bool'
  | 'string'
  | 'int'
  | 'double'
  | 'date'
  | 'objectId'
  /** A link to another record. */
  | 'object'
  | 'list'
  | 'dictionary'
  /** A text, number, truth value or link. */
  | 'mixed'
  /** All records that link to this one by a given property. Read only. */
  | 'linkingObjects';

export interface PropertyRecord {
  type: Kind;
  optional?: boolean;
  /** A function is called for each new record. */
  default?: unknown;
  indexed?: boolean;
  /** What a link, list or dictionary holds: a kind or the name of a schema. */
  objectType?: string;
  /** Of `linkingObjects`: by which the others link here. */
  property?: string;
}

export type PropertySchema = Kind | PropertyRecord;

export interface ObjectSchema {
  name: string;
  primaryKey?: string;
  properties: Record<string, PropertySchema>;
}

/** A class whose instances are the records of a schema. */
export interface ModelClass<Model extends StoredObject = StoredObject> {
  new (): Model;
  readonly schema: ObjectSchema;
}

export const propertyOf = (property: PropertySchema): PropertyRecord =>
  typeof property === 'string' ? { type: property } : property;

/** Links may always be empty, whatever the schema says. */
export const isOptional = ({ type, optional }: PropertyRecord): boolean => optional || type === 'object';
