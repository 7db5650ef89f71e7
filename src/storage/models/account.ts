/**
 * An account in the app. Its balance and trust lines are those on the selected network.
 */
import type { AccessLevels, AccountTypes, EncryptionLevels } from '#/base/enums';
import { StringIdentifier } from '#/base/strings';
import { type List, StoredObject } from '#/platform/objects';
import { AccountSchema } from '#/storage/database/schemas/current';
import { CoreRepository } from '#/storage/repositories/core-repository';
import type { AccountDetails, AccountFlags, Reward } from './account-details';
import type { TrustLine } from './trust-line';

/** Additional facts: those of a card, or that the secret still has to be written down. */
export interface AdditionalInfo {
  /** `true` until people have written down the secret. In records of early releases, this is the secret itself. */
  degenMode?: true | string;
  [fact: string]: unknown;
}

/** Fields with records that don't belong to the account. Their changes don't count as changes of its state. */
const NOT_ITS_STATE = ['owners', 'currency', 'network'];

export class Account extends StoredObject {
  static readonly schema = AccountSchema.schema;

  declare type: AccountTypes;
  declare address: string;
  declare label: string;
  /** In hexadecimal. The account's vault has the same name. */
  declare publicKey?: string;
  declare accessLevel: AccessLevels;
  declare encryptionLevel: EncryptionLevels;
  /** The version of the cipher that has encrypted the vault. */
  declare encryptionVersion?: number;
  declare additionalInfoString?: string;
  declare order: number;
  declare hidden: boolean;
  declare details: List<AccountDetails>;
  declare registerAt: Date;
  declare updatedAt: Date;

  /** Leaves out secrets, because the result may appear in the log, and records of early releases contain one. */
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

  /** The account's data on the selected network, if they were loaded. */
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

  /** May be an empty text, which means that there is none. */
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

  /** Changes whenever the account's data on the selected network change. It is 0 if there are none. */
  getStateVersion(): number {
    const details = this.getDetails();
    if (!details) return 0;
    const state = JSON.stringify(details, (name, value) =>
      NOT_ITS_STATE.includes(name) && typeof value === 'object' ? undefined : value,
    );
    return StringIdentifier(state);
  }
}
