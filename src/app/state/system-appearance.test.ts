/*
 * Checks which theme is set, and whether the app is redrawn, when the app returns to the front or
 * the system changes its appearance. Each case sets the system's scheme, the present theme and the
 * saved settings, then triggers one event and lets all timers and promises finish. The spies stay
 * in place for all cases, and only their recorded calls are cleared.
 */
import { Appearance } from 'react-native';
import { beforeEach, expect, test, vi } from 'vitest';
import { Navigator } from '#/app/navigation/navigator';
import { StyleService, type ThemeName } from '#/app/theme';
import { CoreRepository } from '#/storage/repositories';
import { AppService } from './app-service';
import { followSystemAppearance } from './system-appearance';

vi.useFakeTimers();
const changeListeners = new Set<() => void>();
vi.spyOn(Appearance, 'addChangeListener').mockImplementation((listener) => {
  // The event says "dark" in every case, even where `getColorScheme` returns "light". The case
  // that goes from moonlight to light therefore passes only if the scheme is read from
  // `getColorScheme`.
  const entry = () => listener({ colorScheme: 'dark' });
  changeListeners.add(entry);
  return { remove: () => void changeListeners.delete(entry) };
});
vi.spyOn(Navigator, 'awaitSafeThemeSwitch').mockResolvedValue();
const redraw = vi.spyOn(Navigator, 'switchTheme').mockResolvedValue();
// Frames become timers, so that `runAllTimersAsync` runs them too.
vi.stubGlobal('requestAnimationFrame', (task: () => void) => setTimeout(task));

const events = {
  // Emits the event directly, so the service's own state stays as it is.
  returning: () => AppService.emit('appStateChange', 'Active', 'Background'),
  'a change of the system': () => changeListeners.forEach((listener) => void listener()),
};

interface Look {
  system: 'light' | 'dark' | null;
  theme: ThemeName;
  initialized?: boolean;
  themeAutoSwitch?: boolean;
}

beforeEach(() => {
  vi.clearAllMocks();
  // The second call simulates a second start in the same process.
  followSystemAppearance();
  followSystemAppearance();
});

// Moonlight counts as dark: it stays when the system is dark and gives way to light when the
// system is light. A system without a scheme (`null`) changes nothing.
test.each<[keyof typeof events, Look, ThemeName]>([
  ['returning', { system: 'dark', theme: 'moonlight' }, 'moonlight'],
  ['returning', { system: 'light', theme: 'dark' }, 'light'],
  ['returning', { system: 'dark', theme: 'light' }, 'dark'],
  ['returning', { system: null, theme: 'dark' }, 'dark'],
  ['returning', { system: 'light', theme: 'dark', themeAutoSwitch: false }, 'dark'],
  ['a change of the system', { system: 'dark', theme: 'moonlight' }, 'moonlight'],
  ['a change of the system', { system: 'light', theme: 'moonlight' }, 'light'],
  ['a change of the system', { system: 'dark', theme: 'light', initialized: false }, 'light'],
  ['a change of the system', { system: 'dark', theme: 'light', themeAutoSwitch: false }, 'light'],
])('after %s with %j the theme is %s', async (event, { system, theme, ...settings }, expected) => {
  vi.spyOn(Appearance, 'getColorScheme').mockReturnValue(system);
  StyleService.setTheme(theme);
  // `settings` is spread last, so a case's `false` replaces the `true` that applies when it says
  // nothing.
  const saved = { initialized: true, themeAutoSwitch: true, theme, ...settings };
  vi.spyOn(CoreRepository, 'getSettings').mockReturnValue(saved as never);
  events[event]();
  await vi.runAllTimersAsync();
  expect(StyleService.getCurrentTheme()).toBe(expected);
  // The app redraws only once, although it was launched twice. If people return to the right theme, it doesn't redraw.
  if (expected !== theme) expect(redraw).toHaveBeenCalledOnce();
  else if (event === 'returning') expect(redraw).not.toHaveBeenCalled();
});
