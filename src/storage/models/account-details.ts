/**
 * The data of an account on one network.
 */
import { type Collection, type List, StoredObject } from '#/platform/objects';
import { AccountDetailsSchema } from '#/storage/database/schemas/current';
import type { Account } from './account';
import type { Network } from './network';
import type { TrustLine } from './trust-line';

/** Flags by name, as nodes send them. */
export type AccountFlags = Record<string, boolean>;

export interface Reward {
  rewardAccumulator?: string;
  rewardLgrFirst?: number;
  rewardLgrLast?: number;
  rewardTime?: number;
}

export class AccountDetails extends StoredObject {
  static readonly schema = AccountDetailsSchema.schema;

  /** Consists of the account's address, "." and the network's `networkId`. */
  declare id: string;
  declare network?: Network;
  /** In units of the native asset. */
  declare balance: number;
  declare ownerCount: number;
  declare sequence: number;
  declare regularKey?: string;
  declare domain?: string;
  declare emailHash?: string;
  declare messageKey?: string;
  declare flagsString?: string;
  declare accountIndex?: string;
  declare importSequence?: number;
  declare lines: List<TrustLine>;
  declare reward?: Reward;
  declare readonly owners: Collection<Account>;
  declare registerAt: Date;
  /** The year 1970 until the trust lines are read from the ledger for the first time. */
  declare updatedAt: Date;

  /** `false` until the ledger has told the trust lines for the first time. An empty list means nothing then. */
  get hasReadLines(): boolean {
    return this.updatedAt.getTime() > 0;
  }

  get flags(): AccountFlags {
    return this.flagsString ? JSON.parse(this.flagsString) : {};
  }

  set flags(flags: AccountFlags) {
    this.flagsString = JSON.stringify(flags);
  }
}
