/**
 * The two assets behind the shares of a pool.
 */
import { type List, StoredObject } from '#/platform/objects';
import { AmmPairSchema } from '#/storage/database/schemas/current';
import type { Currency } from './currency';
import type { TrustLine } from './trust-line';

export class AMMPair extends StoredObject {
  static readonly schema = AmmPairSchema.schema;

  /** The id of the shares' currency. Their code alone isn't unique, because pools of the same two codes share it. */
  declare id: string;
  /** Each is either the code of the native asset or an issued currency. */
  declare pairs: List<string | Currency>;
  declare line?: TrustLine;
  declare registerAt: Date;
  declare updatedAt: Date;
}
