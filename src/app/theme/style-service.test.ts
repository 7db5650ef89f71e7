/*
 * Checks that sheets, single values, pictures and the choice of a theme follow the present theme,
 * and that coloured text keeps enough contrast in each one. The service is a single shared object,
 * so a theme set in one test would stay for the next if it weren't set back after each. The tests
 * for the start replace what the system reports, then let the service choose. The last tests
 * calculate contrast with three helpers: one reads a colour, one finds its brightness, and one
 * compares two of them.
 */
import { Appearance } from 'react-native';
import { afterEach, describe, expect, onTestFinished, test, vi } from 'vitest';
import { pictureAddress } from '#/platform/pictures';
import { CoreRepository } from '#/storage/repositories';
import { ColorsTheme, type ThemeName } from './colors';
import { Images } from './images';
import { StyleService } from './style-service';

afterEach(() => {
  vi.restoreAllMocks();
  StyleService.setTheme('light');
});

// Covers the kinds of values a style can hold: a reference, a choice between numbers, a choice
// that leads to a reference, and an object, which must pass through unchanged.
test('a sheet stays the same object, and follows the theme', () => {
  const shadowOffset = { width: 0, height: 3 };
  const sheet = StyleService.create({
    box: {
      backgroundColor: '$background',
      borderRadius: StyleService.select({ light: 8, dark: 12 }),
      borderColor: StyleService.select({ light: '$darkGrey', dark: '#123456' }),
      shadowOffset,
    },
  });
  // Keeps the style object of the light theme. A change of theme puts a new style into the sheet
  // and leaves this one as it was, so a style that is kept outside its sheet grows stale.
  const inLight = sheet.box;
  expect(inLight).toEqual({ backgroundColor: '#ffffff', borderRadius: 8, borderColor: '#181a21', shadowOffset });

  StyleService.setTheme('moonlight');
  expect(sheet.box).toEqual({
    backgroundColor: '#181A21',
    borderRadius: 12,
    borderColor: '#123456',
    shadowOffset,
  });
  expect(inLight.backgroundColor).toBe('#ffffff');
});

test("the theme's own accent colour replaces the general one, also in texts and pictures", () => {
  const { royal } = ColorsTheme;
  onTestFinished(() => void Object.assign(ColorsTheme, { royal }));
  // The palette must be replaced before the theme is set, because the colours are collected at
  // that moment. The hook above puts the shared object back even if the test fails.
  Object.assign(ColorsTheme, { royal: { ...royal, blue: '#aa0055' } });
  // A function, because the address must be asked for again after the theme has changed.
  const logo = () => decodeURIComponent(pictureAddress('kelvo_logo') ?? '');
  expect(logo()).toContain(StyleService.value('$blue'));
  StyleService.setTheme('royal');
  // The ink has the same hue with the lightness 0.78. The channels 170, 0 and 85 become 255, 143
  // and 199, which is #ff8fc7.
  expect([StyleService.value('$blue'), StyleService.ink('$blue')]).toEqual(['#aa0055', '#ff8fc7']);
  expect(logo()).toContain('#aa0055');
});

test('returns values without a reference unchanged', () => {
  const offset = { width: 1 };
  // `toBe` compares objects by identity, so a copy of `offset` would fail.
  for (const value of [12, '#3fa3b5', offset, undefined]) expect(StyleService.value(value)).toBe(value);
});

test('the compiler refuses an unknown colour, and its value is undefined', () => {
  const { select } = StyleService;
  const sheet = StyleService.create({
    // @ts-expect-error
    typed: { color: '$textPrimry' },
    // @ts-expect-error
    chosen: { color: select({ light: '$grey', dark: '$gray' }) },
  });
  // @ts-expect-error
  expect([sheet.typed.color, StyleService.value('$tnt')]).toEqual([undefined, undefined]);
});

// Names must match exactly, so the capital letter makes the first one unknown. The second is a
// property that every object inherits, and only a theme's own key counts.
test('ignores an unknown theme', () => {
  StyleService.setTheme('Dark');
  StyleService.setTheme('toString');
  expect(StyleService.getCurrentTheme()).toBe('light');
});

describe('the theme at the start', () => {
  const saved = (theme: string, themeAutoSwitch = true) => ({ initialized: true, theme, themeAutoSwitch });

  // Each row has the saved settings, what the system reports, and the resulting theme. The system
  // decides between light and dark only if switching is on and it reports something. The first row
  // has switching off, so its dark theme stays although the system is light.
  test.each([
    ['the saved theme', saved('Moonlight', false), 'light', 'moonlight'],
    ['the dark theme that the user prefers', saved('moonlight'), 'dark', 'moonlight'],
    ['the light one by day', saved('moonlight'), 'light', 'light'],
    ['a dark one for who has none', saved('light'), 'dark', 'dark'],
    ['the saved theme when the system is silent', saved('royal'), null, 'royal'],
  ] as const)('is %s', async (_, settings, system, expected) => {
    vi.spyOn(Appearance, 'getColorScheme').mockReturnValue(system as never);
    await StyleService.initialize(settings);
    expect(StyleService.getCurrentTheme()).toBe(expected);
  });

  // The last column lists the expected calls of `saveSettings`, each as a list of its arguments. A
  // silent system gives the light theme, but nothing is saved.
  test.each([
    ['dark', 'dark', [[{ theme: 'dark' }]]],
    [null, 'light', []],
  ] as const)('is that of the system during the first run: %s', async (system, expected, saves) => {
    vi.spyOn(Appearance, 'getColorScheme').mockReturnValue(system as never);
    const save = vi.spyOn(CoreRepository, 'saveSettings').mockReturnValue();
    await StyleService.initialize({ initialized: false, theme: 'light', themeAutoSwitch: false });
    expect(StyleService.getCurrentTheme()).toBe(expected);
    expect(save.mock.calls).toEqual(saves);
  });
});

test('returns the dark variant of a picture if there is one', () => {
  // Royal counts as dark, like each theme but the light one. A picture without a variant falls
  // back to its normal form.
  StyleService.setTheme('royal');
  expect(StyleService.getImage('IconTabBarActions')).toBe(Images.IconTabBarActionsLight);
  expect(StyleService.getImage('IconTabBarHome')).toBe(Images.IconTabBarHome);
});

/** Returns red, green and blue of `#rrggbb` or `rgba(...)`. A transparent colour is mixed with `ground`. */
function channels(color: string, ground: number[] = []): number[] {
  if (color.startsWith('#')) return [1, 3, 5].map((start) => Number.parseInt(color.slice(start, start + 2), 16));
  const [red = 0, green = 0, blue = 0, alpha = 1] = color.match(/[\d.]+/g)?.map(Number) ?? [];
  // A transparent colour has no contrast of its own, only together with what lies behind it. Red
  // 96 with the opacity 0.06 on white gives 96 × 0.06 + 255 × 0.94 = 245.46.
  return [red, green, blue].map((channel, index) => channel * alpha + (ground[index] ?? 0) * (1 - alpha));
}

/**
 * Returns 0 for black and 1 for white. Channels aren't stored in proportion to their light, so
 * each is converted before the three are weighted; green counts most.
 */
function luminance(color: number[]): number {
  const [red = 0, green = 0, blue = 0] = color.map((channel) => {
    const share = channel / 255;
    return share <= 0.04 ? share / 12.92 : ((share + 0.055) / 1.055) ** 2.4;
  });
  return 0.2126 * red + 0.7152 * green + 0.0722 * blue;
}

function contrast(one: number[], other: number[]): number {
  // Sorting makes the order of the arguments unimportant. Black and white give 1.05 / 0.05 = 21,
  // and equal colours give 1.
  const [dark = 0, light = 0] = [luminance(one), luminance(other)].sort((a, b) => a - b);
  return (light + 0.05) / (dark + 0.05);
}

// The list comes from the palettes themselves, so a new theme is tested without a change here.
test.each(Object.keys(ColorsTheme) as ThemeName[])(
  'coloured text can be read on all backgrounds of the theme %s',
  (theme) => {
    StyleService.setTheme(theme);
    const background = channels(StyleService.value('$background'));
    const softGrounds = [
      ['$blue', '$lightBlue'],
      ['$orange', '$lightOrange'],
      ['$green', '$lightGreen'],
      ['$red', '$lightRed'],
      ['$grey', '$lightGrey'],
    ] as const;
    for (const [color, soft] of softGrounds) {
      const ink = channels(StyleService.ink(color));
      // Each ink must be readable on the plain grounds and on the soft variant of its own colour.
      // The soft ones are mixed with the theme's background first.
      for (const ground of ['$background', '$tint', '$lightGrey', soft] as const) {
        const value = contrast(ink, channels(StyleService.value(ground), background));
        expect(value, `${color} on ${ground}`).toBeGreaterThan(4.5);
      }
    }
  },
);
