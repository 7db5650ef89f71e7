import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { AppScreens, ErrorMessages } from '#/base/constants';
import { LoggerService } from '#/base/logger';
import { dialogs } from '#/platform/dialogs';
import { AppUtilsModule } from '#/platform/modules/app-utils';
import { CrashReporter } from '#/platform/modules/crash-reporter';
import { DeviceUtilsModule } from '#/platform/modules/device-utils';
import { emit } from '#/platform/navigation/events';
import { state } from '#/platform/navigation/state';
import { AuthenticationService } from '#/services/authentication-service';
import { Storage } from '#/storage/database/storage';
import { CoreRepository } from '#/storage/repositories';
import { Application } from './application';

const steps = vi.hoisted(() => [] as string[]);
const startClock = vi.hoisted(() => vi.fn(async () => void steps.push('clock started')));

vi.mock('#/services/registry', () => ({
  Services: {
    Clock: { initialize: startClock },
    Log: {},
    Radio: {
      initialize: async () => void steps.push('radio started'),
      reinstate: () => void steps.push('radio reset'),
    },
  },
}));
vi.mock('#/services/authentication-service', () => ({ AuthenticationService: { checkLockScreen() {} } }));
vi.mock('#/screens/registry', async () => {
  const { AppScreens } = await import('#/base/constants');
  const ids = [AppScreens.Onboarding, AppScreens.Global.Placeholder, ...Object.values(AppScreens.TabBar)];
  return { ScreenRegistry: Object.fromEntries(ids.map((id) => [id, Object.assign(() => null, { screenName: id })])) };
});

const alert = vi.spyOn(dialogs, 'alert').mockImplementation(() => {});
const exit = vi.spyOn(AppUtilsModule, 'exitApp').mockImplementation(() => {});
const report = vi.spyOn(CrashReporter, 'recordError').mockImplementation(() => {});
vi.spyOn(CrashReporter, 'log').mockImplementation(() => {});

const shownAlert = () => alert.mock.lastCall?.[0];
const press = (text: string) =>
  shownAlert()
    ?.buttons?.find((button) => button.text === text)
    ?.onPress?.('');

vi.stubGlobal('navigator', { userAgent: 'Test', language: 'en-US' });

beforeAll(() => Application.run());
beforeEach(() => {
  vi.clearAllMocks();
  steps.length = 0;
});

const launch = () => emit('appLaunched');

test.each([
  [new Error('Could not decrypt data'), ErrorMessages.storageDecryptionFailed, ['Try again later', 'Wipe Kelvo']],
  ['… Could not decrypt bytes …', ErrorMessages.storageDecryptionFailed, ['Try again later', 'Wipe Kelvo']],
  [
    new Error('Encrypted interprocess sharing is currently unsupported (1)'),
    ErrorMessages.appAlreadyRunningInDifferentProcess,
    ['Quit'],
  ],
  [new Error('The disk is full'), 'The disk is full', ['OK']],
  [undefined, ErrorMessages.default, ['OK']],
])('a start that fails with %s says so, and is reported', async (failure, message, buttons) => {
  vi.spyOn(Storage.prototype, 'initialize').mockRejectedValueOnce(failure);
  launch();
  await vi.waitFor(() => expect(alert).toHaveBeenCalledOnce());
  expect(shownAlert()).toMatchObject({ title: 'Error', message, cancelable: false });
  expect(shownAlert()?.buttons?.map(({ text }) => text)).toEqual(buttons);
  expect(report).toHaveBeenCalledTimes(failure ? 1 : 0);
  expect(steps).toEqual([]);
  press(buttons[0] ?? '');
  expect(exit).toHaveBeenCalledOnce();
});

test('a rooted device is refused, and nobody is told', async () => {
  vi.spyOn(DeviceUtilsModule, 'isRooted').mockResolvedValueOnce(true);
  launch();
  await vi.waitFor(() => expect(shownAlert()?.message).toBe(ErrorMessages.runningOnRootedDevice));
  expect(report).not.toHaveBeenCalled();
});

test('wipes only after a second question', () => {
  const wipe = vi.spyOn(Storage, 'wipe').mockImplementation(() => {});
  Application.handleError(new Error('Could not decrypt data'));
  press('Wipe Kelvo');
  expect(shownAlert()?.title).toBe('WARNING');
  press('No');
  expect(shownAlert()?.message).toBe(ErrorMessages.storageDecryptionFailed);
  expect(wipe).not.toHaveBeenCalled();
  press('Wipe Kelvo');
  press('Yes');
  expect(wipe).toHaveBeenCalledOnce();
  expect(exit).toHaveBeenCalledOnce();
});

test('a service that fails ends the start, and the next launch tries everything again', async () => {
  startClock.mockRejectedValueOnce(new Error('No time'));
  launch();
  await vi.waitFor(() => expect(shownAlert()?.message).toBe('No time'));
  expect(state.root).toBeUndefined();
  expect(LoggerService.getLogs()).toContainEqual(
    expect.objectContaining({ level: 'error', message: 'initializeServices', data: 'No time' }),
  );
});

test('starts into the onboarding; a later launch only resets the services, and asks for the lock before the tabs', async () => {
  launch();
  await vi.waitFor(() => expect(state.root?.id).toBe(AppScreens.Onboarding));
  expect(steps).toEqual(['clock started', 'radio started']);

  steps.length = 0;
  CoreRepository.saveSettings({ initialized: true });
  vi.spyOn(AuthenticationService, 'checkLockScreen').mockImplementation(async () => {
    steps.push(`locked above ${state.root?.id}`);
  });
  launch();
  await vi.waitFor(() => expect(state.root?.id).toBe('DefaultRoot'));
  expect(steps).toEqual(['radio reset', `locked above ${AppScreens.Onboarding}`]);
  expect(alert).not.toHaveBeenCalled();
});
