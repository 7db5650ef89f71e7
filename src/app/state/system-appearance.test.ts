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
const choose = vi.spyOn(StyleService, 'initialize').mockResolvedValue();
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

test.each<[string, () => void, Look, number]>([
  ['returning', returnToApp, { system: 'dark', theme: 'moonlight' }, 0],
  ['returning', returnToApp, { system: 'light', theme: 'dark' }, 1],
  ['returning', returnToApp, { system: 'dark', theme: 'light' }, 1],
  ['returning', returnToApp, { system: null, theme: 'dark' }, 0],
  ['returning', returnToApp, { system: 'light', theme: 'dark', themeAutoSwitch: false }, 0],
  ['a change of the system', changeAppearance, { system: 'dark', theme: 'moonlight' }, 1],
  ['a change in the first run', changeAppearance, { system: 'dark', theme: 'light', initialized: false }, 0],
  ['a change of the system', changeAppearance, { system: 'dark', theme: 'light', themeAutoSwitch: false }, 0],
])('%s, with %j', async (_, happen, { system, theme, ...settings }, times) => {
  vi.spyOn(Appearance, 'getColorScheme').mockReturnValue(system);
  vi.spyOn(StyleService, 'getCurrentTheme').mockReturnValue(theme);
  vi.spyOn(CoreRepository, 'getSettings').mockReturnValue({
    initialized: true,
    themeAutoSwitch: true,
    ...settings,
  } as never);
  happen();
  await vi.runAllTimersAsync();
  expect(choose).toHaveBeenCalledTimes(times);
  expect(redraw).toHaveBeenCalledTimes(times);
});
