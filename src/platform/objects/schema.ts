/**
 * Describes the fields of each kind of record.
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
  /** A text, a number, a boolean or a link. */
  | 'mixed'
  /** All records that link to this one with the field `property`. Read-only. */
  | 'linkingObjects';

export interface PropertyRecord {
  type: Kind;
  optional?: boolean;
  /** If this is a function, it is called for each new record. */
  default?: unknown;
  indexed?: boolean;
  /** The type of a link's target, or of the entries of a list or dictionary. */
  objectType?: string;
  /** For `linkingObjects`: the field with which the other records link to this one. */
  property?: string;
}

export type PropertySchema = Kind | PropertyRecord;

export interface ObjectSchema {
  name: string;
  primaryKey?: string;
  properties: Record<string, PropertySchema>;
}

/** The class of a schema's records. */
export interface ModelClass<Model extends StoredObject = StoredObject> {
  new (): Model;
  readonly schema: ObjectSchema;
}

export const propertyOf = (property: PropertySchema): PropertyRecord =>
  typeof property === 'string' ? { type: property } : property;

/** Links may always be empty, whatever the schema says. */
export const isOptional = ({ type, optional }: PropertyRecord): boolean => optional || type === 'object';

/**
 * Tells whether a field can contain links. `linkingObjects` fields contain none: they only show the links of others.
 */
export const canLink = ({ type, objectType = '' }: PropertyRecord): boolean =>
  type === 'object' || type === 'mixed' || (['list', 'dictionary'].includes(type) && !isScalarKind(objectType));
