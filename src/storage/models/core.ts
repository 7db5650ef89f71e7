/**
 * The settings. There is exactly one such record, from the first start on.
 */
import type { BiometryType } from '#/base/enums';
import { backingOf, StoredObject } from '#/platform/objects';
import { CoreSchema } from '#/storage/database/schemas/current';
import type { Account } from './account';
import type { Network } from './network';

export class Core extends StoredObject {
  static readonly schema = CoreSchema.schema;

  /** `true` when the first run is finished. */
  declare initialized: boolean;
  declare minutesAutoLock: number;
  /** Seconds that the device had been running, or 0 after a correct passcode. */
  declare lastPasscodeFailedTimestamp?: number;
  declare passcodeFailedAttempts: number;
  /** Seconds that the device had been running, or 0 if the app has locked since, or was never unlocked. */
  declare lastUnlockedTimestamp?: number;
  /** Deletes everything after too many wrong passcodes. */
  declare purgeOnBruteForce: boolean;
  declare biometricMethod?: BiometryType;
  declare passcodeFallback: boolean;
  declare language: string;
  /** The currency in which prices are shown. */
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
   * The hash of the app's passcode, which opens the vaults with the level "Passcode". It is only known from entering
   * the passcode until the app locks, and is never saved.
   */
  get passcode(): string | undefined {
    return this.#passcode;
  }

  holdPasscode(hash: string | undefined): void {
    this.#passcode = hash;
  }

  /** The hash in a record of an early release. */
  getStoredPasscode(): string | undefined {
    return (backingOf(this).read('passcode') as string | null) ?? undefined;
  }

  dropStoredPasscode(): void {
    backingOf(this).write('passcode', null);
  }

  /** Leaves out secrets, because the result may appear in the log. */
  override toJSON(): Record<string, unknown> {
    const { passcode: _, ...shown } = super.toJSON();
    return shown;
  }
}
