/*
 * Runs the navigator on the app's navigation state and service, with components that draw nothing,
 * and replaces only the edges: alerts, the restart, requests and frames. The outcome is read from
 * the boolean each call resolves to, from `NavigationService`, and from `findScreen`. The service
 * has to be initialized before the first start, because it follows the events of `Navigation`.
 * Each test begins with a new default root in the light theme, but components registered by one
 * test stay registered.
 */
import { beforeAll, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { StyleService } from '#/app/theme';
import { AppScreens } from '#/base/constants';
import { LoggerService } from '#/base/logger';
import { dialogs } from '#/platform/dialogs';
import { AppUtilsModule } from '#/platform/modules/app-utils';
import { Navigation } from '#/platform/navigation';
import { findScreen, state } from '#/platform/navigation/state';
import { NavigationService } from './navigation-service';
import { Navigator } from './navigator';

const { Home, Actions } = AppScreens.TabBar;
const { Scan, Help } = AppScreens.Modal;
const { Lock, Alert, HomeActions } = AppScreens.Overlay;
const alert = { type: 'info', text: 'Saved' } as const;
const { General, Advanced, Credits, TermOfUse } = AppScreens.Settings;

const start = async () => {
  const started = Navigator.startDefault();
  // The timers have to run before the start is awaited. With fake timers, anything in it that
  // waits for a timer would otherwise never finish.
  await vi.runAllTimersAsync();
  await started;
};

/** Tells whether the promise has already settled. */
async function isSettled(promise: Promise<unknown>): Promise<boolean> {
  await vi.runAllTimersAsync();
  const pending = Symbol();
  // `Promise.race` prefers the earlier entry if both have settled, so the symbol wins only while
  // the promise is pending. A rejected promise makes this function reject, too.
  return (await Promise.race([promise, Promise.resolve(pending)])) !== pending;
}

beforeAll(async () => {
  vi.useFakeTimers();
  // Ties frames to the fake clock, so running the timers also runs the frames.
  vi.stubGlobal('requestAnimationFrame', (task: () => void) => setTimeout(task, 16));
  const lock = Object.assign(() => null, { options: { overlay: { layer: 'lock' as const } } });
  Navigation.registerComponent(Lock, () => lock);
  // `Credits` and `TermOfUse` are left out, because a later test needs screens that aren't
  // registered yet.
  const plain = [...Object.values(AppScreens.TabBar), AppScreens.Global.Placeholder, General, Advanced, Scan, Help];
  for (const id of [...plain, Alert, HomeActions]) Navigation.registerComponent(id, () => () => null);
  vi.spyOn(console, 'debug').mockImplementation(() => {});
  await NavigationService.initialize();
});

beforeEach(async () => {
  for (const id of [Lock, Alert, HomeActions]) await Navigation.dismissOverlay(id);
  NavigationService.reinstate();
  StyleService.setTheme('light');
  await start();
});

test('the default root always has five tabs', async () => {
  // `beforeEach` has already set a root, so this also shows that a second start replaces the tabs
  // instead of adding five more.
  await start();
  expect(state.root?.stacks.map(({ id }) => id)).toEqual([
    'bottomTab-Home',
    'bottomTab-Events',
    'bottomTab-Actions',
    'bottomTab-Kiplets',
    'bottomTab-Settings',
  ]);
  // The tab for actions holds only a placeholder, as a press on it opens an overlay.
  expect(findScreen(Actions)?.name).toBe(AppScreens.Global.Placeholder);
});

test("opens nothing twice, and closes nothing that isn't open", async () => {
  const commands = vi.fn();
  const subscription = Navigation.events().registerCommandListener(commands);
  expect(await Navigator.push(Home)).toBe(false);
  expect(await Navigator.dismissTopOverlay()).toBe(false);
  expect(commands).not.toHaveBeenCalled();

  expect(await Navigator.showModal(Scan)).toBe(true);
  expect(await Navigator.showModal(Help, { title: '', content: '' })).toBe(true);
  // Two modals with the same name couldn't be told apart.
  expect(await Navigator.showModal(Scan)).toBe(false);
  expect(await Navigator.showOverlay(Alert, alert)).toBe(true);
  expect(await Navigator.showOverlay(Alert, alert)).toBe(false);
  // Only the scanner, the help and the first alert were opened. A refused call must not reach the
  // shell at all.
  expect(commands).toHaveBeenCalledTimes(3);
  subscription.remove();

  // A modal that opens meanwhile is closed, too.
  const latecomer = Navigation.events().registerModalDismissedListener(() => {
    // Without this, each dismissal would open another modal, including that of the latecomer
    // itself.
    latecomer.remove();
    void Navigator.showModal(General);
  });
  await Navigator.uncover();
  expect([NavigationService.getCurrentModal(), NavigationService.getCurrentOverlay()]).toEqual([undefined, undefined]);
});

test('two calls at the same moment open a screen, a modal or an overlay once', async () => {
  // Both calls are made before either screen can appear, so a check of what is visible wouldn't be
  // enough to refuse the second.
  const twice = (show: () => Promise<boolean>) => Promise.all([show(), show()]);
  expect(await twice(() => Navigator.push(General))).toEqual([true, false]);
  expect(await twice(() => Navigator.showModal(Scan))).toEqual([true, false]);
  expect(await twice(() => Navigator.showOverlay(Alert, alert))).toEqual([true, false]);
  // A closed overlay can be opened again at once.
  const closed = Navigator.dismissOverlay(Alert);
  expect(await Navigator.showOverlay(Alert, alert)).toBe(true);
  await closed;
});

test("waits for a screen whose code is still loading, and explains why if it can't be loaded", async () => {
  vi.stubGlobal('location', { pathname: '/' });
  vi.stubGlobal('document', { querySelector: () => null });
  // Removes the stub even if an expectation fails, so that the other tests run without a document.
  onTestFinished(() => void vi.stubGlobal('document', undefined));
  const newPage = '<script type="module" src="/assets/index-new.js"></script>';
  const ask = vi.spyOn(globalThis, 'fetch').mockImplementation(async () => new Response(newPage));
  const tell = vi.spyOn(dialogs, 'alert').mockImplementation(() => {});
  const load = vi.fn(async () => Navigation.registerComponent(Credits, () => () => null));
  Navigation.registerMore(load);
  // The server can't be reached, so the alert blames the connection and offers no restart.
  ask.mockRejectedValueOnce(new TypeError('Failed to fetch'));
  expect(await Navigator.push(Credits)).toBe(false);
  expect(tell.mock.lastCall?.[0].message).toContain('Check your connection');

  const restart = vi.spyOn(AppUtilsModule, 'restartApp').mockImplementation(() => {});
  // Now the server answers and only loading the code fails, so the alert comes with buttons to
  // cancel or start again.
  load.mockRejectedValueOnce(new TypeError('Failed to fetch')).mockRejectedValueOnce(new TypeError('Failed to fetch'));
  expect(await Navigator.push(Credits)).toBe(false);
  const { message, buttons } = tell.mock.lastCall?.[0] ?? {};
  expect(message).toContain('Kelvo was updated.');
  // Without the server, nothing would be left on the screen.
  ask.mockRejectedValueOnce(new TypeError('Failed to fetch'));
  // In the first round the server is unreachable, so there is another alert and no restart. In the
  // second it answers, and two presses restart the app once. `buttons` still belongs to the alert
  // about the update, not to the newest one.
  for (const count of [0, 1]) {
    const press = () => buttons?.at(-1)?.onPress?.();
    await Promise.all([press(), press()]);
    expect(restart).toHaveBeenCalledTimes(count);
  }

  expect(await Navigator.push(Credits)).toBe(true);
  expect(findScreen(Credits)).toBeDefined();
  // Two failed loads and a successful one make three, so the first push gave up without calling
  // `load`.
  expect(load).toHaveBeenCalledTimes(3);

  // A screen that isn't registered is a fault in the app, so the log has it.
  expect(await Navigator.push(TermOfUse)).toBe(false);
  expect(LoggerService.getLogs().at(-1)).toMatchObject({ level: 'error', message: expect.stringContaining(TermOfUse) });
  // One alert for each of the two failed pushes of `Credits` and one for the failed restart. The
  // unregistered screen adds none.
  expect(tell).toHaveBeenCalledTimes(3);
});

test('an overlay that closes after the app was locked never closes the lock', async () => {
  await Navigator.showOverlay(Alert, alert);
  await Navigator.showOverlay(Lock);
  // Opened while the app is locked, it goes below the lock: the order is alert, actions, lock. The
  // lock therefore stays the current overlay.
  await Navigator.showOverlay(HomeActions);
  expect(NavigationService.getCurrentOverlay()).toBe(Lock);
  await Navigator.dismissOverlay(Alert);
  await Navigator.dismissTopOverlay();
  // Only the lock is left, and it doesn't count as dismissable, so nothing is closed.
  expect(await Navigator.dismissTopOverlay()).toBe(false);
  expect(Navigation.isLocked()).toBe(true);
  expect(findScreen(Alert) ?? findScreen(HomeActions)).toBeUndefined();
  await Navigator.dismissOverlay(Lock);
  expect(Navigation.isLocked()).toBe(false);
});

test('the theme changes when a tab or the general settings are visible', async () => {
  expect(await isSettled(Navigator.awaitSafeThemeSwitch())).toBe(true);
  await Navigator.push(Advanced);
  const covered = Navigator.awaitSafeThemeSwitch();
  expect(await isSettled(covered)).toBe(false);
  // The promise from before settles, although the home tab is still covered: the general settings
  // are enough.
  await Navigator.push(General);
  expect(await isSettled(covered)).toBe(true);
});

test.each([
  ['modal', () => Navigator.showModal(Scan), () => Navigator.dismissModal(Scan)],
  ['overlay', () => Navigator.showOverlay(Alert, alert), () => Navigator.dismissTopOverlay()],
])('the theme changes when the %s on top of a tab is closed', async (_, show, dismiss) => {
  await show();
  // Asked for while the tab is covered, so only the dismissal below can settle it.
  const covered = Navigator.awaitSafeThemeSwitch();
  expect(await isSettled(covered)).toBe(false);
  await dismiss();
  expect(await isSettled(covered)).toBe(true);
});

test('draws everything in the new theme, and keeps all other options', async () => {
  // This option was given by the caller, not by the theme, so it shows whether drawing again
  // overwrites the options of a screen.
  await Navigator.push(General, {}, { popGesture: false });
  await Navigator.showModal(Scan);
  await Navigator.showOverlay(Alert, alert);
  StyleService.setTheme('royal');
  Navigator.reRender();
  await vi.runAllTimersAsync();

  const background = StyleService.value('$background');
  for (const id of [Home, General, Scan]) {
    // The new `timestamp` prop reaches every screen, besides the background of the new theme.
    expect(findScreen(id)).toMatchObject({
      options: { layout: { backgroundColor: background } },
      props: { timestamp: expect.any(Number) },
    });
  }
  expect(findScreen(General)?.options.popGesture).toBe(false);
  expect(findScreen(Home)?.options.bottomTab?.selectedTextColor).toBe(StyleService.value('$textPrimary'));
  // An overlay gets the new prop as well, but has to stay transparent, or it would hide what is
  // below it.
  expect(findScreen(Alert)).toMatchObject({
    options: { layout: { backgroundColor: 'transparent' } },
    props: { timestamp: expect.any(Number) },
  });
});
