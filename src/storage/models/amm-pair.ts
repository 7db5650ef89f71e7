/**
 * The two assets behind a pool token that an account holds.
 */
import { type List, StoredObject } from '#/platform/objects';
import { AmmPairSchema } from '#/storage/database/schemas/current';
import type { Currency } from './currency';
import type { TrustLine } from './trust-line';

export class AMMPair extends StoredObject {
  static readonly schema = AmmPairSchema.schema;

  /** That of the pool token's currency: pools of the same two codes have one code for their tokens. */
  declare id: string;
  /** Each the native asset's code or an issued currency. */
  declare pairs: List<string | Currency>;
  declare line?: TrustLine;
  declare registerAt: Date;
  declare updatedAt: Date;
}
