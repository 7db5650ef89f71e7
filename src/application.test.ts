/*
 * Starts the real application against replaced services and screens, and watches alerts, reports,
 * the shown root and the order of steps. The application is run once, and each launch is then an
 * event. Stored settings and the root stay from one test to the next, and some tests rely on this,
 * so their order matters. First come the starts that fail, then the first run of a new user, then
 * later launches and the time at which the remaining screens load.
 */
import { beforeAll, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { AppScreens, ErrorMessages } from '#/base/constants';
import { Localize } from '#/base/localize';
import { dialogs } from '#/platform/dialogs';
import { AppUtilsModule } from '#/platform/modules/app-utils';
import { CrashReporter } from '#/platform/modules/crash-reporter';
import { DeviceUtilsModule } from '#/platform/modules/device-utils';
import { Navigation } from '#/platform/navigation';
import { emit } from '#/platform/navigation/events';
import { state } from '#/platform/navigation/state';
import { Storage } from '#/storage/database/storage';
import { CoreRepository } from '#/storage/repositories';
import { Application } from './application';

/**
 * Vitest moves `vi.mock` above the imports, so whatever the replaced modules use must be hoisted
 * as well, or it wouldn't exist yet when they are made.
 */
const steps = vi.hoisted(() => [] as string[]);
const lock = vi.hoisted(() => vi.fn(async () => {}));
const startClock = vi.hoisted(() => vi.fn(async () => void steps.push('clock started')));

// The services only write down that they were called. They differ in the methods they have: the
// clock can't be reinstated, and the log has neither method.
vi.mock('#/services/registry', () => ({
  Services: {
    AuthenticationService: { checkLockScreen: lock },
    Clock: { initialize: startClock },
    Log: {},
    Radio: {
      initialize: async () => void steps.push('radio started'),
      reinstate: () => void steps.push('radio reset'),
    },
  },
}));
// The imports are inside because this function runs before those of the file are ready. Every
// registered screen draws nothing; only its id matters.
vi.mock('#/screens/registry', async () => {
  const { AppScreens } = await import('#/base/constants');
  const { Navigation } = await import('#/platform/navigation');
  const register = (ids: string[]) => {
    for (const id of ids) Navigation.registerComponent(id, () => () => null);
  };
  return {
    registerFirstScreens: () => register([AppScreens.Onboarding]),
    registerHomeScreens: async () => register([AppScreens.Global.Placeholder, ...Object.values(AppScreens.TabBar)]),
    registerNextScreens: async () => {},
    registerMoreScreens: async () => {},
  };
});

/**
 * These replacements last for the whole file. Clearing the mocks before each test forgets their
 * calls but keeps what they do, so no test really quits or shows an alert.
 */
const alert = vi.spyOn(dialogs, 'alert').mockImplementation(() => {});
const exit = vi.spyOn(AppUtilsModule, 'exitApp').mockImplementation(() => {});
const report = vi.spyOn(CrashReporter, 'recordError').mockImplementation(() => {});
vi.spyOn(CrashReporter, 'log').mockImplementation(() => {});

const shownAlert = () => alert.mock.lastCall?.[0];
/**
 * Does nothing if the alert has no such button, so a misspelt name only shows in the expectations
 * after it.
 */
const press = (text: string) =>
  shownAlert()
    ?.buttons?.find((button) => button.text === text)
    ?.onPress?.('');

vi.stubGlobal('navigator', { userAgent: 'Test', language: 'de-AT' });

beforeAll(() => Application.run());
beforeEach(() => {
  vi.clearAllMocks();
  // Empties the array instead of replacing it, because the replaced services hold this same one.
  steps.length = 0;
});

const launch = () => emit('appLaunched');

// Each row has the failure, the message shown, and the buttons in their order. The second failure
// is a text and not an error, and must be recognised too. The last has no content: it gets the
// general message and isn't reported.
test.each([
  [new Error('Could not decrypt data'), ErrorMessages.storageDecryptionFailed, ['Try again later', 'Wipe Kelvo']],
  ['… Could not decrypt bytes …', ErrorMessages.storageDecryptionFailed, ['Try again later', 'Wipe Kelvo']],
  [
    new Error('Encrypted interprocess sharing is currently unsupported (1)'),
    ErrorMessages.appAlreadyRunningInDifferentProcess,
    ['Quit'],
  ],
  [new RangeError('The disk is full'), 'The disk is full', ['OK']],
  [undefined, ErrorMessages.default, ['OK']],
])('a start that fails with %s says so, and is reported', async (failure, message, buttons) => {
  // Fails only once, so the next launch isn't affected unless it sets up its own failure.
  vi.spyOn(Storage.prototype, 'initialize').mockRejectedValueOnce(failure);
  launch();
  await expect.poll(() => alert.mock.calls.length).toBe(1);
  expect(shownAlert()).toMatchObject({ title: 'Error', message, cancelable: false });
  expect(shownAlert()?.buttons?.map(({ text }) => text)).toEqual(buttons);
  expect(report).toHaveBeenCalledTimes(failure ? 1 : 0);
  // No service may have started when the storage isn't ready.
  expect(steps).toEqual([]);
  // The first button of each of these alerts quits the app.
  press(buttons[0] ?? '');
  expect(exit).toHaveBeenCalledOnce();
});

test('a rooted device is refused, and nobody is told', async () => {
  vi.spyOn(DeviceUtilsModule, 'isRooted').mockResolvedValueOnce(true);
  launch();
  await expect.poll(() => shownAlert()?.message).toBe(ErrorMessages.runningOnRootedDevice);
  expect(report).not.toHaveBeenCalled();
});

test('wipes only after a second question', () => {
  const wipe = vi.spyOn(Storage, 'wipe').mockImplementation(() => {});
  // Calls the handler directly, so no launch is needed. Each press below acts on the latest alert:
  // "No" brings the first question back, and only then can wiping be chosen again.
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

test('starts into the onboarding in the language of the device, and gets the services ready behind it', async () => {
  // The first attempt to start the clock fails, and later ones note which screen was shown at that
  // time. So the clock appears once in the steps although it was asked more than once.
  startClock.mockRejectedValueOnce(new Error('No time'));
  startClock.mockImplementation(async () => void steps.push(`clock started behind ${state.root?.id}`));
  launch();
  // The onboarding must appear even though a service has failed behind it.
  await expect.poll(() => state.root?.id).toBe(AppScreens.Onboarding);
  // The next screens need these parts. Asking for them repeats what has failed.
  const isReady = () =>
    Navigation.loadMore().then(
      () => true,
      () => false,
    );
  // A rejected attempt counts as "not yet", and polling asks again until everything is ready.
  await expect.poll(isReady).toBe(true);
  expect(CoreRepository.getSettings().language).toBe('de');
  // Sorted, because the services may finish in either order.
  expect(steps.toSorted()).toEqual([`clock started behind ${AppScreens.Onboarding}`, 'radio started']);
});

test('a record without a language gets that of the device, in its variety', async () => {
  // An empty language stands for none. The stored settings keep this user initialized for the next
  // tests.
  CoreRepository.saveSettings({ initialized: true, language: '' });
  vi.stubGlobal('navigator', { userAgent: 'Test', language: 'zh-HK' });
  await Application.configure();
  expect(CoreRepository.getSettings().language).toBe('zh-TW');
  // The second call finds the language already saved, and must then use it.
  await Application.configure();
  expect(Localize.getCurrentLocale()).toBe('zh-TW');
});

test('a later launch only resets the services, and asks for the lock before the tabs', async () => {
  CoreRepository.saveSettings({ initialized: true });
  // Notes the root at the moment of the question. It is still the onboarding from the earlier
  // test, which proves that the tabs weren't shown before the lock was passed.
  lock.mockImplementationOnce(async () => void steps.push(`locked above ${state.root?.id}`));
  launch();
  await expect.poll(() => state.root?.id).toBe('DefaultRoot');
  expect(steps).toEqual(['radio reset', `locked above ${AppScreens.Onboarding}`]);
  expect(alert).not.toHaveBeenCalled();
});

test.each([
  ['soon after the first screen of a new user', false, 500],
  ['only when the tabs of a user have had time to load', true, 6000],
])('the other screens load %s', async (_, initialized, later) => {
  const load = vi.spyOn(Navigation, 'loadMore');
  // Only these two are replaced, so promises and other timers go on as usual. The real ones come
  // back even if the test fails.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  onTestFinished(() => void vi.useRealTimers());
  CoreRepository.saveSettings({ initialized });
  launch();
  // By now the first root must be shown but nothing more loaded. With the time added below,
  // loading must begin between 50 and 550 milliseconds for a new user, and between 500 and 6500
  // for one with tabs.
  await vi.advanceTimersByTimeAsync(initialized ? 500 : 50);
  expect(state.root?.id).toBe(initialized ? 'DefaultRoot' : AppScreens.Onboarding);
  expect(load).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(later);
  expect(load).toHaveBeenCalledOnce();
});
