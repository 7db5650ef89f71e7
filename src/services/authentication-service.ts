/**
 * The lock of the app: when it locks, what unlocks it, and how long people have to wait after wrong passcodes. Times
 * are in seconds since the device was started, because nobody can change this clock without a restart.
 */
import EventEmitter from 'eventemitter3';
import { Prompt } from '#/app/dialogs';
import { withdrawQuestions } from '#/app/dialogs/questions';
import { NavigationService, RootType } from '#/app/navigation/navigation-service';
import { Navigator } from '#/app/navigation/navigator';
import { AppService, AppStateStatus } from '#/app/state/app-service';
import { AppScreens } from '#/base/constants';
import { GetElapsedRealtime } from '#/base/device';
import { BiometryType } from '#/base/enums';
import { Localize } from '#/base/localize';
import { LoggerService } from '#/base/logger';
import { disk } from '#/platform/disk';
import { BiometricErrors, BiometricModule } from '#/platform/modules/biometric';
import type { Core } from '#/storage/models/core';
import { CoreRepository } from '#/storage/repositories';
import { eraseEverything } from '#/storage/reset';

export const LockStatus = { LOCKED: 'LOCKED', UNLOCKED: 'UNLOCKED' } as const;
export type LockStatus = (typeof LockStatus)[keyof typeof LockStatus];

/** The seconds to wait after this number of wrong passcodes in a row. After more than 10, the wait stays the same. */
const waitAfter: Record<number, number> = { 6: 60, 7: 300, 8: 900, 9: 3600, 10: 7200 };
const lastWarning = 10;

/** The passcode was checked and is wrong. An attempt during the wait fails with a plain `Error` instead. */
export class WrongPasscode extends Error {}

class Authentication extends EventEmitter<{ lockStateChange: [LockStatus] }> {
  private lockStatus: LockStatus = LockStatus.UNLOCKED;
  private visit = new AbortController();
  private readonly postSuccess: (() => unknown)[] = [() => AppService.checkAppUpdate()];
  /** The check that is running now, if any. `attempt` below is the last attempt to unlock the app. */
  private lockCheck?: Promise<void>;
  private attempt: Promise<unknown> = Promise.resolve();
  private attempts = 0;
  private readonly logger = LoggerService.createLogger('Authentication');

  async initialize(): Promise<void> {
    NavigationService.on('setRoot', this.onRootChanged);
  }

  reinstate(): void {
    this.setLockStatus(LockStatus.UNLOCKED);
    AppService.off('appStateChange', this.onAppStateChange);
  }

  onRootChanged = (root: string): void => {
    AppService.off('appStateChange', this.onAppStateChange);
    if (root === RootType.DefaultRoot) AppService.on('appStateChange', this.onAppStateChange);
  };

  onAppStateChange = (): void => {
    this.checkLockScreen().catch((failure) => this.logger.error('checkLockScreen', failure));
  };

  /**
   * Aborts when the app locks. Questions to the user end with it, because the person who unlocks the app may not be the
   * one who was asked.
   */
  get presence(): AbortSignal {
    return this.visit.signal;
  }

  setLockStatus(status: LockStatus): void {
    this.lockStatus = status;
    if (status === LockStatus.LOCKED) {
      this.visit.abort();
      withdrawQuestions();
    } else if (this.presence.aborted) this.visit = new AbortController();
    this.emit('lockStateChange', status);
  }

  getLockStatus(): LockStatus {
    return this.lockStatus;
  }

  /** Waits for a running check first: an app that has just come to the front may have to lock. */
  async isUnlocked(): Promise<boolean> {
    // Others may hear earlier than this service that the app is in front. Then the check hasn't begun yet.
    await Promise.resolve();
    await this.lockCheck;
    return this.lockStatus === LockStatus.UNLOCKED;
  }

  /** Locks the app if it is time. The app's state may change several times in a moment, so calls share one check. */
  checkLockScreen(): Promise<void> {
    this.lockCheck ??= this.lockIfDue().finally(() => {
      this.lockCheck = undefined;
    });
    return this.lockCheck;
  }

  /** If the clock can't be read, the app locks. */
  private async lockIfDue(): Promise<void> {
    if (this.lockStatus === LockStatus.LOCKED) return;
    const { lastUnlockedTimestamp = 0, minutesAutoLock } = CoreRepository.getSettings();
    const now = await GetElapsedRealtime().catch((failure: unknown) => {
      this.logger.error('checkLockScreen', failure);
      return Number.POSITIVE_INFINITY;
    });
    const isOpen = lastUnlockedTimestamp > 0 && now >= lastUnlockedTimestamp;
    if (isOpen && now - lastUnlockedTimestamp <= minutesAutoLock * 60) {
      this.runAfterSuccessAuth();
      return;
    }
    // Must come before the lock screen is shown, because a biometric sensor may unlock the app while the screen
    // appears.
    this.setLockStatus(LockStatus.LOCKED);
    CoreRepository.getSettings().holdPasscode(undefined);
    this.keepLocked();
    await Navigator.showOverlay(AppScreens.Overlay.Lock, {}, { overlay: { handleKeyboardEvents: false } });
  }

  /**
   * Makes the next start locked, too. Otherwise, people could set the date back to a moment before the lock, and load
   * the page again.
   */
  private keepLocked(): void {
    try {
      CoreRepository.saveSettings({ lastUnlockedTimestamp: 0 });
    } catch (failure) {
      // The storage refuses everything after a full disk. The lock screen must appear all the same.
      this.logger.error('keepLocked', failure);
    }
  }

  /**
   * Resolves to the hash of the right passcode, which opens the vaults. Attempts are checked one after the other, so
   * that each of them counts.
   */
  authenticatePasscode(passcode: string): Promise<string> {
    const { lockStatus } = this;
    this.attempts += 1;
    const result = this.attempt
      .then(() => this.checkPasscode(passcode, lockStatus))
      .finally(() => {
        this.attempts -= 1;
      });
    this.attempt = result.catch(() => {});
    return result;
  }

  get isChecking(): boolean {
    return this.attempts > 0;
  }

  private async checkPasscode(passcode: string, statusBefore: LockStatus): Promise<string> {
    const settings = CoreRepository.getSettings();
    const now = await GetElapsedRealtime();
    const after = await this.getInputBlockTime(settings, now);
    if (after === 1) throw new Error(Localize.t('global.tooManyAttemptsOneMinute'));
    if (after > 0) throw new Error(Localize.t('global.tooManyAttempts', { after }));
    // Deriving the key takes a while, so the count is stored meanwhile. Nobody learns the result before it is.
    const [, hash] = await Promise.all([this.countAttempt(settings, now), CoreRepository.checkPasscode(passcode)]);
    if (!hash) {
      await this.onWrongPasscodeInput(settings);
      throw new WrongPasscode(Localize.t('global.invalidPasscode'));
    }
    // The passcode was entered before the app locked, so it doesn't unlock the app.
    const isCovered = statusBefore === LockStatus.UNLOCKED && this.lockStatus === LockStatus.LOCKED;
    if (isCovered) CoreRepository.saveSettings({ passcodeFailedAttempts: 0, lastPasscodeFailedTimestamp: 0 });
    else {
      settings.holdPasscode(hash);
      await this.onSuccessAuthentication(now);
    }
    return hash;
  }

  calculateWrongAttemptWaitTime(failedAttempts: number): number {
    return waitAfter[Math.min(failedAttempts, lastWarning)] ?? 0;
  }

  /**
   * Resolves to the whole minutes until the next attempt is allowed. After a restart of the device, it also begins the
   * wait again.
   */
  async getInputBlockTime(settings: Core, now: number): Promise<number> {
    const { passcodeFailedAttempts, lastPasscodeFailedTimestamp = 0 } = settings;
    const seconds = this.calculateWrongAttemptWaitTime(passcodeFailedAttempts);
    if (seconds === 0) return 0;
    if (now < lastPasscodeFailedTimestamp) {
      // The clock has started from 0 again.
      CoreRepository.saveSettings({ lastPasscodeFailedTimestamp: now });
      await disk.settled();
      return seconds / 60;
    }
    return Math.max(0, Math.ceil((lastPasscodeFailedTimestamp + seconds - now) / 60));
  }

  async onSuccessAuthentication(time?: number): Promise<void> {
    const lastUnlockedTimestamp = time ?? (await GetElapsedRealtime());
    this.setLockStatus(LockStatus.UNLOCKED);
    CoreRepository.saveSettings({ passcodeFailedAttempts: 0, lastPasscodeFailedTimestamp: 0, lastUnlockedTimestamp });
    this.runAfterSuccessAuth();
  }

  /**
   * Counts an attempt as a failure until it succeeds. Wait for it before you use the result of the attempt: people
   * must not be able to guess for free by closing the app or filling the disk.
   */
  private async countAttempt({ passcodeFailedAttempts }: Core, now: number): Promise<void> {
    CoreRepository.saveSettings({
      passcodeFailedAttempts: passcodeFailedAttempts + 1,
      lastPasscodeFailedTimestamp: now,
    });
    await disk.settled();
  }

  /**
   * Warns people or erases the app after too many wrong passcodes, if they want this. The present one is counted
   * already.
   */
  async onWrongPasscodeInput({ purgeOnBruteForce, passcodeFailedAttempts }: Core): Promise<void> {
    if (!purgeOnBruteForce || passcodeFailedAttempts < lastWarning) return;
    if (passcodeFailedAttempts > lastWarning) await this.resetApp();
    else await this.warnBeforeReset();
  }

  /** Shows the warning above the lock screen, because people must read it before the next attempt. */
  private async warnBeforeReset(): Promise<void> {
    const layer = 'lock';
    const title = Localize.t('global.critical');
    const text = Localize.t('global.autoWipeAlert', { times: lastWarning });
    const buttons = [{ text: Localize.t('global.dismiss') }];
    const warning = { type: 'error' as const, title, text, buttons };
    const isShown = await Navigator.showOverlay(AppScreens.Overlay.Alert, warning, { overlay: { layer } });
    // Only one alert can be open, and there may already be one below the lock screen. A dialog then shows the warning
    // instead.
    if (!isShown) Prompt(title, text, buttons, { layer });
  }

  /** Runs `task` when the app is unlocked for the first time. Services call this when they start. */
  onceUnlocked(task: () => unknown): void {
    this.postSuccess.push(task);
  }

  runAfterSuccessAuth(): void {
    setTimeout(() => {
      for (const task of this.postSuccess.splice(0)) {
        Promise.resolve()
          .then(task)
          .catch((failure) => this.logger.error('runAfterSuccessAuth', failure));
      }
    }, 500);
  }

  async isBiometricAvailable(): Promise<boolean> {
    if (CoreRepository.getSettings().biometricMethod === BiometryType.None) {
      this.logger.debug('Biometric is disabled from settings');
      return false;
    }
    try {
      await BiometricModule.isSensorAvailable();
      this.logger.debug('Biometric is available');
      return true;
    } catch (reason) {
      this.logger.debug('Biometric is not available, reason', reason);
      return false;
    }
  }

  async authenticateBiometrics(reason: string): Promise<true> {
    if (AppService.currentAppState !== AppStateStatus.Active) {
      this.logger.warn('ignore requested biometric authentication while app is not active');
      throw new Error(BiometricErrors.APP_NOT_ACTIVE);
    }
    const { presence, lockStatus } = this;
    try {
      await BiometricModule.authenticate(reason);
    } catch (failure) {
      this.logger.warn('authenticateBiometrics', failure);
      const isChanged = (failure as Error)?.name === BiometricErrors.ERROR_BIOMETRIC_HAS_BEEN_CHANGED;
      if (isChanged) this.onBiometricInvalidated();
      throw failure;
    }
    // The app was locked or unlocked after people were asked, so the answer no longer counts.
    if (presence !== this.presence || lockStatus !== this.lockStatus) throw tooLate();
    await this.onSuccessAuthentication();
    return true;
  }

  onBiometricInvalidated(): void {
    CoreRepository.saveSettings({ biometricMethod: BiometryType.None });
  }

  /** Erases all keys and records, and closes the app. The next start is like the first one. */
  async resetApp(): Promise<void> {
    await eraseEverything();
  }
}

/** Looks like a prompt that people have cancelled, so no message is shown. */
function tooLate(): Error {
  const failure = new Error('The sensor has answered too late.');
  failure.name = BiometricErrors.ERROR_USER_CANCEL;
  return failure;
}

export const AuthenticationService = new Authentication();
