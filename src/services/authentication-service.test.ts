/*
 * Drives the shared `AuthenticationService` on a test storage, with a clock that the tests set in
 * `now` and a lock screen that is only pretended. A test stores the time of the last unlock or a
 * number of failures, moves the clock, and then checks for a lock or enters passcodes. There is
 * one service for all tests, so its lock status is put back before each of them.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { Navigator } from '#/app/navigation/navigator';
import { Localize } from '#/base/localize';
import { disk } from '#/platform/disk';
import { DeviceUtilsModule } from '#/platform/modules/device-utils';
import { CoreRepository } from '#/storage/repositories';
import { openTestStorage } from '#/storage/testing';
import { AuthenticationService, LockStatus } from './authentication-service';

const right = '739184';
let now = 0;

beforeEach(async () => {
  await openTestStorage();
  Localize.setLocale('en');
  now = 1000;
  vi.spyOn(DeviceUtilsModule, 'getElapsedRealtime').mockImplementation(async () => now);
  vi.spyOn(Navigator, 'showOverlay').mockResolvedValue(true);
  AuthenticationService.setLockStatus(LockStatus.UNLOCKED);
  await CoreRepository.setPasscode(right);
});
afterEach(() => vi.restoreAllMocks());

const enter = (passcode: string) =>
  AuthenticationService.authenticatePasscode(passcode).then(
    () => 'open',
    (failure: Error) => failure.message,
  );
const failures = () => CoreRepository.getSettings().passcodeFailedAttempts;

describe('the app locks', () => {
  // The limit itself still counts as open: 1060 - 1000 is 60 seconds and stays unlocked, 61 locks.
  // A missing time is read as 0, and a time ahead of the clock, such as 2000 at 1000, means that
  // the clock has started again. Both lock whatever the limit is.
  test.each<[string, number | undefined, number, boolean]>([
    ['if it was never unlocked', undefined, 5, true],
    ['if the device was restarted', 2000, 1000, true],
    ['after the auto-lock time', 1000, 1061, true],
    ['but not before', 1000, 1060, false],
  ])('%s', async (_, lastUnlockedTimestamp, time, isLocked) => {
    CoreRepository.saveSettings({ lastUnlockedTimestamp });
    now = time;
    await AuthenticationService.checkLockScreen();
    expect(AuthenticationService.getLockStatus() === LockStatus.LOCKED).toBe(isLocked);
  });

  test('and forgets what opens the vaults, until the right passcode is entered', async () => {
    const settings = CoreRepository.getSettings();
    const { passcode } = settings;
    CoreRepository.saveSettings({ lastUnlockedTimestamp: 0 });
    await AuthenticationService.checkLockScreen();
    expect(settings.passcode).toBeUndefined();
    expect(await enter('000000')).toBe('Invalid passcode');
    expect(settings.passcode).toBeUndefined();
    await enter(right);
    expect(settings.passcode).toBe(passcode);
  });

  test('in time, even if the date of the device was set back', async () => {
    vi.mocked(DeviceUtilsModule.getElapsedRealtime).mockRestore();
    await AuthenticationService.onSuccessAuthentication();
    const [date, age] = [Date.now(), performance.now()];
    // The date moves by 5 seconds and the clock of the page by 120. The lock is due after 60, so
    // it would be missed if the date alone were used.
    vi.spyOn(Date, 'now').mockReturnValue(date + 5_000);
    vi.spyOn(performance, 'now').mockReturnValue(age + 120_000);
    await AuthenticationService.checkLockScreen();
    expect(AuthenticationService.getLockStatus()).toBe(LockStatus.LOCKED);
  });

  test('until the passcode is entered, even if the date is set back before the next start', async () => {
    const start = async (time: number) => {
      now = time;
      AuthenticationService.reinstate();
      await AuthenticationService.checkLockScreen();
      return AuthenticationService.getLockStatus();
    };
    CoreRepository.saveSettings({ lastUnlockedTimestamp: 1000 });
    // The lock at 1061 stores 0 as the last unlock. Otherwise the start at 1030 would find only 30
    // seconds since 1000 and stay open. The passcode is then entered at 1030, so 1060 and 1090 are
    // 30 and 60 seconds later, both within the limit.
    expect([await start(1061), await start(1030)]).toEqual(['LOCKED', 'LOCKED']);
    await enter(right);
    expect([await start(1060), await start(1090)]).toEqual(['UNLOCKED', 'UNLOCKED']);
  });

  test('even if the storage takes nothing any more', async () => {
    CoreRepository.saveSettings({ lastUnlockedTimestamp: 1000 });
    // The failure must stay inside `keepLocked`, because the lock screen is shown after it.
    vi.spyOn(disk, 'put').mockImplementation(() => {
      throw new Error('The disk is full');
    });
    now = 1061;
    await AuthenticationService.checkLockScreen();
    expect(AuthenticationService.getLockStatus()).toBe(LockStatus.LOCKED);
    expect(Navigator.showOverlay).toHaveBeenCalledOnce();
  });

  test('but stays open if a biometric sensor unlocks it while the lock screen appears', async () => {
    // Unlocks while `lockIfDue` waits for the overlay. LOCKED is set before that call, so the
    // unlock is the last change and stands.
    vi.mocked(Navigator.showOverlay).mockImplementation(async () => {
      await AuthenticationService.onSuccessAuthentication();
      return true;
    });
    await AuthenticationService.checkLockScreen();
    expect(AuthenticationService.getLockStatus()).toBe(LockStatus.UNLOCKED);
  });

  test('and stays locked if the right passcode was entered below the lock screen', async () => {
    // Not awaited, because the attempt must note the status UNLOCKED before the check locks the
    // app. It still resets the count, but leaves the status alone.
    const attempt = enter(right);
    await AuthenticationService.checkLockScreen();
    expect([await attempt, failures()]).toEqual(['open', 0]);
    expect(AuthenticationService.getLockStatus()).toBe(LockStatus.LOCKED);
  });

  test('if the clock cannot be read', async () => {
    CoreRepository.saveSettings({ lastUnlockedTimestamp: 1000 });
    vi.spyOn(DeviceUtilsModule, 'getElapsedRealtime').mockRejectedValue(new Error('no clock'));
    await AuthenticationService.checkLockScreen();
    expect(AuthenticationService.getLockStatus()).toBe(LockStatus.LOCKED);
  });
});

describe('after wrong passcodes', () => {
  test('people wait longer and longer, and no passcode is checked meanwhile', async () => {
    // All six are checked, because the first wait begins with the sixth failure: 60 seconds from
    // 1000. At 1059, 1 second is left, which is rounded up to 1 minute.
    for (let count = 0; count < 6; count++) expect(await enter('000000')).toBe('Invalid passcode');
    now += 59;
    expect(await enter(right)).toContain('in 1 minute.');
    now += 1;
    expect(await enter('000000')).toBe('Invalid passcode');
    // The seventh failure, at 1060, costs 300 seconds. At 1090, 270 are left, and these 4.5
    // minutes are rounded up to 5. Attempts refused during a wait are not counted.
    now += 30;
    expect(await enter(right)).toContain('in 5 minutes');
    // After a restart of the device, the full wait begins again.
    now = 10;
    expect(await enter(right)).toContain('in 5 minutes');
    now += 300;
    expect([await enter(right), failures()]).toEqual(['open', 0]);
  });

  test('each one counts, even if they are entered at the same time', async () => {
    // Checked side by side, they could all read 0 and store 1. Five is also the highest count
    // without a wait, so none of them is refused.
    await Promise.all(Array.from({ length: 5 }, () => enter('000000')));
    expect(failures()).toBe(5);
  });

  test('nobody learns whether the next one is right while their number cannot be stored', async () => {
    vi.spyOn(disk, 'settled').mockRejectedValue(new Error('The disk is full'));
    AuthenticationService.setLockStatus(LockStatus.LOCKED);
    expect([await enter('000000'), await enter(right)]).toEqual(['The disk is full', 'The disk is full']);
    expect(AuthenticationService.getLockStatus()).toBe(LockStatus.LOCKED);
  });

  test('the app is erased after a last warning, if the user wants that', async () => {
    const reset = vi.spyOn(AuthenticationService, 'resetApp').mockResolvedValue();
    CoreRepository.saveSettings({ purgeOnBruteForce: true, passcodeFailedAttempts: 9 });
    // Longer than the 3600 seconds due after 9 failures. This attempt makes it 10, which brings
    // the warning. The next jump exceeds the 7200 seconds due after 10, and the eleventh failure
    // erases.
    now += 10_000;
    await enter('000000');
    expect(Navigator.showOverlay).toHaveBeenCalledWith(
      'overlay.Alert',
      expect.objectContaining({ title: 'Critical', text: expect.stringContaining('10 times') }),
      expect.anything(),
    );
    expect(reset).not.toHaveBeenCalled();
    now += 10_000;
    await enter('000000');
    expect(reset).toHaveBeenCalledOnce();
  });
});
