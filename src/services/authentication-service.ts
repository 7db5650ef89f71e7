/**
 * The app's lock: when it closes, what opens it, and how long someone who guesses has to wait. Times are seconds of the
 * device's uptime, which nobody can set back without restarting the device.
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

/** Seconds to wait after this many failures in a row; the last one holds for all further ones. */
const waitAfter: Record<number, number> = { 6: 60, 7: 300, 8: 900, 9: 3600, 10: 7200 };
const lastWarning = 10;

/** Apart from an attempt that has to wait, because there were too many. */
export class WrongPasscode extends Error {}

class Authentication extends EventEmitter<{ lockStateChange: [LockStatus] }> {
  private lockStatus: LockStatus = LockStatus.UNLOCKED;
  private visit = new AbortController();
  private readonly postSuccess: (() => unknown)[] = [() => AppService.checkAppUpdate()];
  /** The one check of the lock that is under way, and the last attempt to open it. */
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
   * Ends when the app locks, and with it every question that waits for the owner: whoever unlocks the app has not agreed to
   * what was asked before.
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

  /** Once it is certain: an app that has just come to the front may have to be locked. */
  async isUnlocked(): Promise<boolean> {
    // Whoever hears of the change first asks before the check has begun.
    await Promise.resolve();
    await this.lockCheck;
    return this.lockStatus === LockStatus.UNLOCKED;
  }

  /** Locks the app when it is time. The app's state may change several times in a moment: one lock is enough. */
  checkLockScreen(): Promise<void> {
    this.lockCheck ??= this.lockIfDue().finally(() => {
      this.lockCheck = undefined;
    });
    return this.lockCheck;
  }

  /** Without a clock it is time. */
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
    // First: a sensor may open the lock before all of it has come up.
    this.setLockStatus(LockStatus.LOCKED);
    CoreRepository.getSettings().holdPasscode(undefined);
    await Navigator.showOverlay(AppScreens.Overlay.Lock, {}, { overlay: { handleKeyboardEvents: false } });
  }

  /** Gives the hash of the right passcode, which opens the vaults. One attempt at a time, so that each one counts. */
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
    if (after > 0) throw new Error(Localize.t('global.tooManyAttempts', { after }));
    await this.countAttempt(settings, now);
    const hash = await CoreRepository.checkPasscode(passcode);
    if (hash) {
      // A lock that has come up since doesn't open for what was typed beneath it.
      const isCovered = statusBefore === LockStatus.UNLOCKED && this.lockStatus === LockStatus.LOCKED;
      if (isCovered) CoreRepository.saveSettings({ passcodeFailedAttempts: 0, lastPasscodeFailedTimestamp: 0 });
      else {
        settings.holdPasscode(hash);
        await this.onSuccessAuthentication(now);
      }
      return hash;
    }
    await this.onWrongPasscodeInput(settings);
    throw new WrongPasscode(Localize.t('global.invalidPasscode'));
  }

  calculateWrongAttemptWaitTime(failedAttempts: number): number {
    return waitAfter[Math.min(failedAttempts, lastWarning)] ?? 0;
  }

  /** Whole minutes until the next attempt is allowed. */
  async getInputBlockTime(settings: Core, now: number): Promise<number> {
    const { passcodeFailedAttempts, lastPasscodeFailedTimestamp = 0 } = settings;
    const seconds = this.calculateWrongAttemptWaitTime(passcodeFailedAttempts);
    if (seconds === 0) return 0;
    if (now < lastPasscodeFailedTimestamp) {
      // The device was restarted, and its clock with it: the wait begins again.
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
   * Each attempt counts as a failure until it has succeeded. The count is on disk before anything is compared: neither
   * closing the app nor a full disk makes guessing free.
   */
  private async countAttempt({ passcodeFailedAttempts }: Core, now: number): Promise<void> {
    CoreRepository.saveSettings({
      passcodeFailedAttempts: passcodeFailedAttempts + 1,
      lastPasscodeFailedTimestamp: now,
    });
    await disk.settled();
  }

  /** What follows a failure, which is counted by now. */
  async onWrongPasscodeInput({ purgeOnBruteForce, passcodeFailedAttempts }: Core): Promise<void> {
    if (!purgeOnBruteForce || passcodeFailedAttempts < lastWarning) return;
    if (passcodeFailedAttempts > lastWarning) await this.resetApp();
    else await this.warnBeforeReset();
  }

  /** Has to be read before the next attempt, so it lies over the lock. */
  private async warnBeforeReset(): Promise<void> {
    const layer = 'lock';
    const title = Localize.t('global.critical');
    const text = Localize.t('global.autoWipeAlert', { times: lastWarning });
    const buttons = [{ text: Localize.t('global.dismiss') }];
    const warning = { type: 'error' as const, title, text, buttons };
    const isShown = await Navigator.showOverlay(AppScreens.Overlay.Alert, warning, { overlay: { layer } });
    // There is one alert at a time, and another may be waiting beneath the lock.
    if (!isShown) Prompt(title, text, buttons, { layer });
  }

  /** Work that waits until the app is first found unlocked. Services hand theirs over as they start. */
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
    // An answer to a prompt from before the last lock, or before it was opened, is no answer to anything.
    if (presence !== this.presence || lockStatus !== this.lockStatus) throw tooLate();
    await this.onSuccessAuthentication();
    return true;
  }

  onBiometricInvalidated(): void {
    CoreRepository.saveSettings({ biometricMethod: BiometryType.None });
  }

  /** Erases every key and record, and ends the app. The next start is a first one. */
  async resetApp(): Promise<void> {
    await eraseEverything();
  }
}

/** Nobody is told: the prompt was given up. */
function tooLate(): Error {
  const failure = new Error('The sensor has answered too late.');
  failure.name = BiometricErrors.ERROR_USER_CANCEL;
  return failure;
}

export const AuthenticationService = new Authentication();
