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
  const entry = () => listener({ colorScheme: 'dark' });
  changeListeners.add(entry);
  return { remove: () => void changeListeners.delete(entry) };
});
vi.spyOn(Navigator, 'awaitSafeThemeSwitch').mockResolvedValue();
const redraw = vi.spyOn(Navigator, 'switchTheme').mockResolvedValue();
vi.stubGlobal('requestAnimationFrame', (task: () => void) => setTimeout(task));

const returnToApp = () => AppService.emit('appStateChange', 'Active', 'Background');
const changeAppearance = () => changeListeners.forEach((listener) => void listener());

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

test.each<[string, () => void, Look, ThemeName]>([
  ['returning', returnToApp, { system: 'dark', theme: 'moonlight' }, 'moonlight'],
  ['returning', returnToApp, { system: 'light', theme: 'dark' }, 'light'],
  ['returning', returnToApp, { system: 'dark', theme: 'light' }, 'dark'],
  ['returning', returnToApp, { system: null, theme: 'dark' }, 'dark'],
  ['returning', returnToApp, { system: 'light', theme: 'dark', themeAutoSwitch: false }, 'dark'],
  ['a change of the system', changeAppearance, { system: 'dark', theme: 'moonlight' }, 'moonlight'],
  ['a change of the system', changeAppearance, { system: 'light', theme: 'moonlight' }, 'light'],
  ['a change in the first run', changeAppearance, { system: 'dark', theme: 'light', initialized: false }, 'light'],
  ['a change of the system', changeAppearance, { system: 'dark', theme: 'light', themeAutoSwitch: false }, 'light'],
])('after %s with %j the theme is %s', async (_, happen, { system, theme, ...settings }, expected) => {
  vi.spyOn(Appearance, 'getColorScheme').mockReturnValue(system);
  StyleService.setTheme(theme);
  const saved = { initialized: true, themeAutoSwitch: true, theme, ...settings };
  vi.spyOn(CoreRepository, 'getSettings').mockReturnValue(saved as never);
  happen();
  await vi.runAllTimersAsync();
  expect(StyleService.getCurrentTheme()).toBe(expected);
  // The app redraws only once, although it was launched twice.
  if (expected !== theme) expect(redraw).toHaveBeenCalledOnce();
});
