/*
 * Checks that the service keeps track of the visible screen, modal and overlay, and what it does
 * on the back key and on presses on tabs. Tests navigate through `Navigator` or emit events of the
 * shell directly, then compare the three current ids. `initialize` has to run before the first
 * start, because the service learns about screens and overlays only from events. Time is faked, so
 * the limits for repeated presses can be tested to the millisecond.
 */
import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { AppScreens } from '#/base/constants';
import { askBackHandlers } from '#/platform/back-key';
import { dialogs } from '#/platform/dialogs';
import { AppUtilsModule } from '#/platform/modules/app-utils';
import { HapticFeedbackModule } from '#/platform/modules/haptic-feedback';
import { Navigation } from '#/platform/navigation';
import { emit } from '#/platform/navigation/events';
import { NavigationService } from './navigation-service';
import { Navigator } from './navigator';

const { Home } = AppScreens.TabBar;
const { Scan, CurrencyPicker } = AppScreens.Modal;
const { Lock, HomeActions, Alert, SwitchAccount } = AppScreens.Overlay;
const { General, TermOfUse } = AppScreens.Settings;

/**
 * The ids of the screen, the top modal and the top overlay, in this order, with `undefined` where
 * nothing is open.
 */
const seen = () => [
  NavigationService.getCurrentScreen(),
  NavigationService.getCurrentModal(),
  NavigationService.getCurrentOverlay(),
];

beforeAll(async () => {
  vi.useFakeTimers();
  // The lock's layer comes from the static options of its component.
  const lock = Object.assign(() => null, { options: { overlay: { layer: 'lock' as const } } });
  for (const id of [...Object.values(AppScreens.TabBar), Scan, CurrencyPicker, HomeActions, Alert, SwitchAccount]) {
    Navigation.registerComponent(id, () => () => null);
  }
  for (const id of [General, TermOfUse, AppScreens.Global.Placeholder])
    Navigation.registerComponent(id, () => () => null);
  Navigation.registerComponent(Lock, () => lock);
  vi.spyOn(console, 'debug').mockImplementation(() => {});
  await NavigationService.initialize();
});

/** Each test begins on the home tab, without any modals or overlays. */
beforeEach(async () => {
  // The lock is closed by its own id, as `dismissTopOverlay` would skip it.
  for (const id of [Lock, HomeActions, Alert, SwitchAccount]) await Navigation.dismissOverlay(id);
  // Also clears the count of back presses, so a press in one test can't be the first of two in the
  // next.
  NavigationService.reinstate();
  const start = Navigator.startDefault();
  await vi.runAllTimersAsync();
  await start;
});

// Only the prefix of the id counts. An id without a known prefix, such as that of the general
// settings, is a screen, and an empty one is unknown.
test.each([
  ['', 'UNKNOWN'],
  [Scan, 'MODAL'],
  [Lock, 'OVERLAY'],
  [AppScreens.TabBar.Actions, 'TABBAR'],
  [General, 'SCREEN'],
])('%s is usually shown as %s', (id, type) => expect(NavigationService.getComponentType(id)).toBe(type));

test('distinguishes a screen from a modal by how it was shown', async () => {
  // Both are shown against their prefix: a modal id is pushed as a screen, and a settings screen
  // opens as a modal. The `componentType` in the props has to win over the id.
  await Navigator.push(CurrencyPicker);
  await Navigator.showModal(TermOfUse);
  expect(seen()).toEqual([CurrencyPicker, TermOfUse, undefined]);
  await Navigator.dismissModal(TermOfUse);
  await Navigator.pop();
  expect(seen()).toEqual([Home, undefined, undefined]);
});

test('forgets what was closed below something else', async () => {
  await Navigator.showModal(TermOfUse);
  await Navigator.showModal(Scan);
  await Navigator.showOverlay(Alert, { type: 'info', text: 'Saved' });
  await Navigator.showOverlay(HomeActions);
  // This modal lies below the scanner, and the alert below the actions. Closing by id must remove
  // just that entry and leave the top ones current.
  await Navigation.dismissModal(TermOfUse);
  await Navigator.dismissOverlay(Alert);
  expect(seen()).toEqual([Home, Scan, HomeActions]);
  await Navigator.dismissModal(Scan);
  await Navigator.dismissTopOverlay();
  expect(seen()).toEqual([Home, undefined, undefined]);
});

test('emits an event for every root, even if the same one is set again', async () => {
  const roots: string[] = [];
  NavigationService.on('setRoot', (root) => roots.push(root));
  // The array is built before the loop begins, so the second start is requested before the first
  // has finished.
  for (const start of [Navigator.startDefault(), Navigator.startDefault()]) {
    await vi.runAllTimersAsync();
    await start;
  }
  expect(roots).toEqual(['DefaultRoot', 'DefaultRoot']);
});

test('the back key does nothing while the app is locked, closes an overlay, and leaves screens and modals to the shell', async () => {
  await Navigator.push(General);
  expect(askBackHandlers()).toBe(false);
  await Navigator.showModal(Scan);
  expect(askBackHandlers()).toBe(false);
  await Navigator.showOverlay(Alert, { type: 'info', text: 'Saved' });
  await Navigator.showOverlay(Lock);
  // The press is used up, but closes nothing: the alert below the lock is still there for the
  // press after unlocking.
  expect(askBackHandlers()).toBe(true);
  expect(seen()).toEqual([General, Scan, Lock]);
  await Navigator.dismissOverlay(Lock);
  expect(askBackHandlers()).toBe(true);
  expect(seen()).toEqual([General, Scan, undefined]);
});

test('the back key never closes the app while a modal slides out', async () => {
  const toast = vi.spyOn(dialogs, 'toast').mockImplementation(() => {});
  await Navigator.showModal(Scan);
  const dismissal = Navigator.dismissModal(Scan);
  // Lets the dismissal begin without finishing it. The modal no longer counts as open, so the
  // press is treated like one on the home tab and shows the toast.
  await Promise.resolve();
  expect(askBackHandlers()).toBe(true);
  expect(toast).toHaveBeenCalledOnce();
  await dismissal;
  vi.advanceTimersByTime(2001);
  toast.mockRestore();
});

test('a second press on the back key closes the app if it comes within two seconds', () => {
  const exit = vi.spyOn(AppUtilsModule, 'exitApp').mockImplementation(() => {});
  const toast = vi.spyOn(dialogs, 'toast').mockImplementation(() => {});
  expect(askBackHandlers()).toBe(true);
  vi.advanceTimersByTime(2001);
  expect(askBackHandlers()).toBe(true);
  expect(toast).toHaveBeenCalledTimes(2);
  expect(exit).not.toHaveBeenCalled();
  // The first wait ran out after 2001 ms, so the second press counted as a first one again. This
  // third press comes 1999 ms after it, just within the 2000 ms, and closes the app.
  vi.advanceTimersByTime(1999);
  expect(askBackHandlers()).toBe(false);
  expect(exit).toHaveBeenCalledOnce();
});

test('several quick presses on the actions tab count as one', async () => {
  const show = vi.spyOn(Navigation, 'showOverlay');
  // `reinstate` doesn't reset the time of the last tab press, so this pause makes sure that the
  // first press below counts.
  vi.advanceTimersByTime(1000);
  // The pause is measured from the press before, even if that one was ignored. The first press
  // opens the overlay, those after 200 and 250 ms are too early although they add up to 450, and
  // 300 is just enough. That makes two.
  for (const pause of [0, 200, 250, 300]) {
    vi.advanceTimersByTime(pause);
    emit('bottomTabPressed', { tabIndex: 2 });
    await Navigator.dismissOverlay(HomeActions);
  }
  expect(show).toHaveBeenCalledTimes(2);
});

test('long presses on tabs open the list of accounts and the scanner, and vibrate once', async () => {
  const pulse = vi.spyOn(HapticFeedbackModule, 'trigger').mockImplementation(() => {});
  // The second press on tab 0 finds the list of accounts open, and the second on tab 2 finds the
  // scanner open, so neither vibrates. Tabs 1 and 3 have no long press.
  for (const selectedTabIndex of [0, 0, 1, 2, 2, 3]) {
    emit('bottomTabLongPressed', { selectedTabIndex });
    await vi.runAllTimersAsync();
  }
  expect(seen()).toEqual([Home, Scan, SwitchAccount]);
  expect(pulse).toHaveBeenCalledTimes(2);
});
