/*
 * Drives `AppService` by calling the system and network listeners that it registers, and checks
 * which changes it reports. All tests share one service that is initialized once, so each test
 * starts by bringing it back to the front. Time is simulated, so long absences pass at once. The
 * last two tests call the version checks directly and look at what was shown, started or stored.
 */
import { AppState, type AppStateStatus as SystemState } from 'react-native';
import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { Navigator } from '#/app/navigation/navigator';
import { AppScreens } from '#/base/constants';
import { Preferences } from '#/base/preferences';
import { AppUpdateModule } from '#/platform/modules/app-update';
import { AppUtilsModule } from '#/platform/modules/app-utils';
import { Reachability, type ReachabilityState } from '#/platform/modules/reachability';
import { AppService } from './app-service';

const changes: string[] = [];
let system: (state: SystemState) => void = () => {};
let network: (state: ReachabilityState) => void = () => {};

// The spies must be in place before `initialize`, because that is when the service registers its
// listeners.
beforeAll(async () => {
  vi.useFakeTimers();
  vi.spyOn(AppState, 'addEventListener').mockImplementation((_, listener) => {
    system = listener as typeof system;
    return { remove() {} };
  });
  vi.spyOn(Reachability, 'addListener').mockImplementation((listener) => {
    network = listener;
    return () => {};
  });
  // `initialize` catches this failure, so `netStatus` keeps its first value, `Connected`.
  vi.spyOn(Reachability, 'fetch').mockRejectedValue(new Error('No reading'));
  for (const event of ['appStateChange', 'netStateChange'] as const) {
    AppService.on(event, (state: string, previous: string) => changes.push(`${previous} > ${state}`));
  }
  await AppService.initialize();
});

// The order matters: leftover timers run out while the app is active, where they only lower the
// count. The list is emptied last, because returning to the front may itself add an entry.
beforeEach(() => {
  system('active');
  vi.runAllTimers();
  changes.length = 0;
});

/** The states of the system, and how many seconds each of them lasts. */
test.each<[string, [SystemState, number][], string[]]>([
  [
    'a short look elsewhere',
    [
      ['background', 10],
      ['active', 30],
    ],
    ['Active > Background', 'Background > Active'],
  ],
  [
    'a long absence',
    [
      ['inactive', 1],
      ['background', 20],
      ['active', 0],
    ],
    ['Active > Background', 'Background > Inactive', 'Inactive > Active'],
  ],
  [
    'a return just before a second absence',
    [
      ['background', 10],
      ['active', 1],
      ['background', 14],
      ['active', 0],
    ],
    ['Active > Background', 'Background > Active', 'Active > Background', 'Background > Active'],
  ],
])('%s', (_, states, expected) => {
  // In the third case the first timer ends at 15 s, 4 s into the second absence, but another is
  // still running, so it is ignored. The second would end at 26 s, and the return comes at 25 s.
  for (const [state, seconds] of states) {
    system(state);
    vi.advanceTimersByTime(seconds * 1000);
  }
  expect(changes).toEqual(expected);
});

// `setSystemTime` moves the clock without running timers, so only the comparison in
// `returnToFront` can notice the absence: 20,000 ms is at least 15,000.
test('a long absence in which the browser has frozen the page', () => {
  system('background');
  vi.setSystemTime(Date.now() + 20_000);
  system('active');
  expect(changes).toEqual(['Active > Background', 'Background > Inactive', 'Inactive > Active']);
});

test('reports the network connection only when it changes', () => {
  for (const isConnected of [true, false, false, true]) network({ isConnected });
  expect(changes).toEqual(['Connected > Disconnected', 'Disconnected > Connected']);
});

test('shows the list of changes once after an update, but never on a new installation', async () => {
  // The first time it could not be shown.
  const show = vi.spyOn(Navigator, 'showOverlay').mockResolvedValueOnce(false).mockResolvedValue(true);
  // 1.9.0 is only stored, as nothing was seen before. 1.10.0 is shown twice, because the first
  // attempt fails and stores nothing. The third 1.10.0 is equal and 1.9.5 is older, so neither is
  // shown.
  for (const version of ['1.9.0', '1.10.0', '1.10.0', '1.10.0', '1.9.5']) {
    vi.spyOn(AppUtilsModule, 'appVersion', 'get').mockReturnValue(version);
    await AppService.checkVersionChange();
  }
  const shown = [AppScreens.Overlay.ChangeLog, { version: '1.10.0' }];
  expect(show.mock.calls).toEqual([shown, shown]);
});

test('offers each newer version until the user declines it', async () => {
  const start = vi.spyOn(AppUpdateModule, 'startUpdate');
  start.mockRejectedValue(Object.assign(new Error('Cancelled'), { code: 'E_UPDATE_CANCELLED' }));
  // No version gives no offer. The first 12 is offered and declined, the second is ignored, and 13
  // is offered again: two starts.
  for (const version of [undefined, 12, 12, 13]) {
    vi.spyOn(AppUpdateModule, 'checkUpdate').mockResolvedValue(version);
    await AppService.checkAppUpdate();
    // `checkAppUpdate` doesn't wait for the offer, so the pending promises must finish here.
    await vi.runAllTimersAsync();
  }
  expect(start).toHaveBeenCalledTimes(2);
  expect(await Preferences.get('UPDATE_IGNORE_VERSION_CODE')).toBe('13');
});
