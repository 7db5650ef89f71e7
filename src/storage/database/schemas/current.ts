/**
 * The schemas of the latest version, which the app uses.
 */
import { SchemaVersions } from '.';

/**
 * Works through inference on the tuple: everything before the final item matches `unknown[]`, and
 * `Item` captures the rest.
 */
type Last<Items extends readonly unknown[]> = Items extends readonly [...unknown[], infer Item] ? Item : never;

/**
 * An index worked out with `length - 1` is just a number to TypeScript, which would give the union
 * of all versions. The cast narrows it to the type of `v22`.
 */
const latest = SchemaVersions[SchemaVersions.length - 1] as Last<typeof SchemaVersions>;

/**
 * Follows the end of `SchemaVersions`, so a new version has to be added there as the last item.
 */
export const currentVersion = latest.schemaVersion;

/**
 * Schemas that a later version dropped, such as `CounterPartySchema`, can't be taken from here.
 */
export const {
  CoreSchema,
  AccountSchema,
  AccountDetailsSchema,
  NodeSchema,
  NetworkSchema,
  ProfileSchema,
  TrustLineSchema,
  CurrencySchema,
  ContactSchema,
  AmmPairSchema,
} = latest.schemas;
