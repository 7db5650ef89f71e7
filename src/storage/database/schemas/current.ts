/**
 * The schemas that the app works with: those of the latest version.
 */
import { v22 } from './v22';

export const currentVersion = v22.schemaVersion;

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
} = v22.schemas;
