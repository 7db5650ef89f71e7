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

describe('the lock closes', () => {
  test.each<[string, number | undefined, number, boolean]>([
    ['when the app was never unlocked', undefined, 5, true],
    ['when the device was restarted', 2000, 1000, true],
    ['after the auto-lock time', 1000, 1061, true],
    ['not before', 1000, 1060, false],
  ])('%s', async (_, lastUnlockedTimestamp, time, isLocked) => {
    CoreRepository.saveSettings({ lastUnlockedTimestamp });
    now = time;
    await AuthenticationService.checkLockScreen();
    expect(AuthenticationService.getLockStatus() === LockStatus.LOCKED).toBe(isLocked);
  });

  test('and with it goes what opens the vaults, until the passcode is entered', async () => {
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

  test("in time, although the device's clock was set back", async () => {
    vi.mocked(DeviceUtilsModule.getElapsedRealtime).mockRestore();
    await AuthenticationService.onSuccessAuthentication();
    const [date, age] = [Date.now(), performance.now()];
    vi.spyOn(Date, 'now').mockReturnValue(date + 5_000);
    vi.spyOn(performance, 'now').mockReturnValue(age + 120_000);
    await AuthenticationService.checkLockScreen();
    expect(AuthenticationService.getLockStatus()).toBe(LockStatus.LOCKED);
  });

  test('and stays open when a sensor was quicker than the lock', async () => {
    vi.mocked(Navigator.showOverlay).mockImplementation(async () => {
      await AuthenticationService.onSuccessAuthentication();
      return true;
    });
    await AuthenticationService.checkLockScreen();
    expect(AuthenticationService.getLockStatus()).toBe(LockStatus.UNLOCKED);
  });

  test('over somebody who was typing the passcode beneath it', async () => {
    const attempt = enter(right);
    await AuthenticationService.checkLockScreen();
    expect([await attempt, failures()]).toEqual(['open', 0]);
    expect(AuthenticationService.getLockStatus()).toBe(LockStatus.LOCKED);
  });

  test('when there is no clock', async () => {
    CoreRepository.saveSettings({ lastUnlockedTimestamp: 1000 });
    vi.spyOn(DeviceUtilsModule, 'getElapsedRealtime').mockRejectedValue(new Error('no clock'));
    await AuthenticationService.checkLockScreen();
    expect(AuthenticationService.getLockStatus()).toBe(LockStatus.LOCKED);
  });
});

describe('wrong passcodes', () => {
  test('cost longer and longer waits, in which nothing is checked', async () => {
    for (let count = 0; count < 6; count++) expect(await enter('000000')).toBe('Invalid passcode');
    now += 59;
    expect(await enter(right)).toContain('in 1 minutes');
    now += 1;
    expect(await enter('000000')).toBe('Invalid passcode');
    now += 30;
    expect(await enter(right)).toContain('in 5 minutes');
    // A restarted device begins the wait anew.
    now = 10;
    expect(await enter(right)).toContain('in 5 minutes');
    now += 300;
    expect([await enter(right), failures()]).toEqual(['open', 0]);
  });

  test('entered at the same time count one by one', async () => {
    await Promise.all(Array.from({ length: 5 }, () => enter('000000')));
    expect(failures()).toBe(5);
  });

  test('cannot be told from the right one while the disk takes no count', async () => {
    vi.spyOn(disk, 'settled').mockRejectedValue(new Error('The disk is full'));
    AuthenticationService.setLockStatus(LockStatus.LOCKED);
    expect([await enter('000000'), await enter(right)]).toEqual(['The disk is full', 'The disk is full']);
    expect(AuthenticationService.getLockStatus()).toBe(LockStatus.LOCKED);
  });

  test('erase the app after the last warning, where the user wants it', async () => {
    const reset = vi.spyOn(AuthenticationService, 'resetApp').mockResolvedValue();
    CoreRepository.saveSettings({ purgeOnBruteForce: true, passcodeFailedAttempts: 9 });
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
