/**
 * An account that the user keeps in the app, seen on the network that is selected.
 */
import type { AccessLevels, AccountTypes, EncryptionLevels } from '#/base/enums';
import { StringIdentifier } from '#/base/strings';
import { type List, StoredObject } from '#/platform/objects';
import { AccountSchema } from '#/storage/database/schemas/current';
import { CoreRepository } from '#/storage/repositories/core-repository';
import type { AccountDetails, AccountFlags, Reward } from './account-details';
import type { TrustLine } from './trust-line';

/** Facts beside the fields: of a card, or that the secret has yet to be written down. */
export interface AdditionalInfo {
  /** True while the written backup is pending; records of early releases hold the secret numbers themselves. */
  degenMode?: true | string;
  [fact: string]: unknown;
}

/** Records that belong to others: a change of theirs is none of the account's state. */
const NOT_ITS_STATE = ['owners', 'currency', 'network'];

export class Account extends StoredObject {
  static readonly schema = AccountSchema.schema;

  declare type: AccountTypes;
  declare address: string;
  declare label: string;
  /** In hex; also the name of the account's vault. */
  declare publicKey?: string;
  declare accessLevel: AccessLevels;
  declare encryptionLevel: EncryptionLevels;
  /** The cipher that the vault was last written with. */
  declare encryptionVersion?: number;
  declare additionalInfoString?: string;
  declare order: number;
  declare hidden: boolean;
  declare details: List<AccountDetails>;
  declare registerAt: Date;
  declare updatedAt: Date;

  /** This form may reach the session log, and records of early releases hold a secret. */
  override toJSON(): Record<string, unknown> {
    const { additionalInfoString: _, ...shown } = super.toJSON();
    return shown;
  }

  get additionalInfo(): AdditionalInfo | undefined {
    return this.additionalInfoString ? JSON.parse(this.additionalInfoString) : undefined;
  }

  set additionalInfo(info: AdditionalInfo) {
    this.additionalInfoString = JSON.stringify(info);
  }

  /** The account's state on the selected network, once it was loaded. */
  getDetails(): AccountDetails | undefined {
    const selected = CoreRepository.getSelectedNetwork();
    return selected && this.details.find(({ network }) => network?.id.equals(selected.id));
  }

  get balance(): number {
    return this.getDetails()?.balance ?? 0;
  }

  get ownerCount(): number {
    return this.getDetails()?.ownerCount ?? 0;
  }

  /** May be "", which is no key. */
  get regularKey(): string | undefined {
    return this.getDetails()?.regularKey;
  }

  get domain(): string | undefined {
    return this.getDetails()?.domain;
  }

  get emailHash(): string | undefined {
    return this.getDetails()?.emailHash;
  }

  get messageKey(): string | undefined {
    return this.getDetails()?.messageKey;
  }

  get flags(): AccountFlags | undefined {
    return this.getDetails()?.flags;
  }

  get lines(): List<TrustLine> | undefined {
    return this.getDetails()?.lines;
  }

  get reward(): Reward {
    return this.getDetails()?.reward ?? {};
  }

  /** Another number whenever the account's state on the selected network is another; 0 without a state. */
  getStateVersion(): number {
    const details = this.getDetails();
    if (!details) return 0;
    const state = JSON.stringify(details, (name, value) =>
      NOT_ITS_STATE.includes(name) && typeof value === 'object' ? undefined : value,
    );
    return StringIdentifier(state);
  }
}
