/**
 * What records of a kind look like.
 */
import type { StoredObject } from './stored-object';

const scalarKinds = ['bool', 'string', 'int', 'double', 'date', 'objectId'] as const;
export type ScalarKind = (typeof scalarKinds)[number];

export const isScalarKind = (kind: string): kind is ScalarKind => (scalarKinds as readonly string[]).includes(kind);

export type Kind =
  | ScalarKind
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

/** Whether a field may hold links. Those that only tell who links here hold none. */
export const canLink = ({ type, objectType = '' }: PropertyRecord): boolean =>
  type === 'object' || type === 'mixed' || (['list', 'dictionary'].includes(type) && !isScalarKind(objectType));
