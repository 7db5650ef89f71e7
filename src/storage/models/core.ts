/**
 * The settings record. There is one, from the first start on.
 */
import type { BiometryType } from '#/base/enums';
import { backingOf, StoredObject } from '#/platform/objects';
import { CoreSchema } from '#/storage/database/schemas/current';
import type { Account } from './account';
import type { Network } from './network';

export class Core extends StoredObject {
  static readonly schema = CoreSchema.schema;

  /** The first-run setup is complete. */
  declare initialized: boolean;
  declare minutesAutoLock: number;
  /** Uptime of the device in seconds; 0 after a success. */
  declare lastPasscodeFailedTimestamp?: number;
  declare passcodeFailedAttempts: number;
  /** Uptime of the device in seconds; 0 means never unlocked. */
  declare lastUnlockedTimestamp?: number;
  /** Erase everything after too many wrong passcodes. */
  declare purgeOnBruteForce: boolean;
  declare biometricMethod?: BiometryType;
  declare passcodeFallback: boolean;
  declare language: string;
  /** Code of the currency that rates are shown in. */
  declare currency: string;
  declare network?: Network;
  /** The default account. */
  declare account?: Account;
  declare hapticFeedback: boolean;
  declare hideAdvisoryTransactions: boolean;
  declare hideServiceFeeTransactions: boolean;
  declare discreetMode: boolean;
  declare showReservePanel: boolean;
  declare useSystemSeparators: boolean;
  declare developerMode: boolean;
  declare theme: string;
  declare themeAutoSwitch: boolean;

  #passcode?: string;

  /**
   * Hash of the app's passcode, which opens the vaults of the level "Passcode". Known from the moment when somebody has
   * entered the passcode until the app locks itself, and never on the disk.
   */
  get passcode(): string | undefined {
    return this.#passcode;
  }

  holdPasscode(hash: string | undefined): void {
    this.#passcode = hash;
  }

  /** The hash that early releases left in the record. */
  getStoredPasscode(): string | undefined {
    return (backingOf(this).read('passcode') as string | null) ?? undefined;
  }

  dropStoredPasscode(): void {
    backingOf(this).write('passcode', null);
  }

  /** This form may reach the session log. */
  override toJSON(): Record<string, unknown> {
    const { passcode: _, ...shown } = super.toJSON();
    return shown;
  }
}
