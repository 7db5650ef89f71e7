/**
 * The two assets behind the pool token that an account holds.
 */
import { type List, StoredObject } from '#/platform/objects';
import { AmmPairSchema } from '#/storage/database/schemas/current';
import type { Currency } from './currency';
import type { TrustLine } from './trust-line';

export class AMMPair extends StoredObject {
  static readonly schema = AmmPairSchema.schema;

  /** The currency code of the pool token. */
  declare id: string;
  /** Each the native asset's code or an issued currency. */
  declare pairs: List<string | Currency>;
  declare line?: TrustLine;
  declare registerAt: Date;
  declare updatedAt: Date;
}
