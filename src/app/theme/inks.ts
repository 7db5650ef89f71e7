/**
 * All colours of a theme. Some have an extra shade for text, icons and thin lines, because they are made for areas:
 * orange letters can't be read on white, and blue ones can't be read on black.
 */
import { ColorUtils } from './color-utils';
import { ColorsGeneral, ColorsTheme, type ThemeName } from './colors';

type Accents = Record<'blue' | 'orange' | 'green' | 'red' | 'grey' | 'silver', string>;

const lightInks = ({ blue, grey }: Accents) => ({
  blueInk: blue,
  orangeInk: '#8c5e00',
  greenInk: '#14784c',
  redInk: '#c8303c',
  greyInk: grey,
  silverInk: '#666e88',
});

const darkInks = ({ blue, orange, green, red, silver }: Accents): ReturnType<typeof lightInks> => ({
  blueInk: ColorUtils.WithLightness(blue, 0.78),
  orangeInk: orange,
  greenInk: green,
  redInk: red,
  greyInk: '#959cb3',
  silverInk: silver,
});

/** The name of a colour, as style sheets write it. */
export type ColorReference =
  `$${keyof typeof ColorsGeneral | keyof (typeof ColorsTheme)['light'] | keyof ReturnType<typeof lightInks>}`;

/** Returns all colours that a reference can name. Those of the theme replace the general ones. */
export function colorsOf(theme: ThemeName): Record<string, string> {
  const colors = { ...ColorsGeneral, ...ColorsTheme[theme] };
  return { ...(theme === 'light' ? lightInks : darkInks)(colors), ...colors };
}

/** The colours for pages that don't know the app's theme. They follow the system's appearance. */
export function systemColors(): Record<string, string> {
  const dark = colorsOf('dark');
  const both = Object.entries(colorsOf('light')).map(([name, light]) => [
    name,
    dark[name] === light ? light : `light-dark(${light}, ${dark[name]})`,
  ]);
  return Object.fromEntries(both);
}
