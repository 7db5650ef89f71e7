/**
 * All colours of a theme, with the shades that some have as text, icons and thin lines. The colours themselves are made for
 * areas: as letters the orange is lost on a white ground, and the blue on a black one.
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

/** A colour as style sheets name it. */
export type ColorReference =
  `$${keyof typeof ColorsGeneral | keyof (typeof ColorsTheme)['light'] | keyof ReturnType<typeof lightInks>}`;

/** Every colour that a reference can name. What a theme says itself wins. */
export function colorsOf(theme: ThemeName): Record<string, string> {
  const colors = { ...ColorsGeneral, ...ColorsTheme[theme] };
  return { ...(theme === 'light' ? lightInks : darkInks)(colors), ...colors };
}

/** For pages that no theme reaches: they follow the system, whenever it changes. */
export function systemColors(): Record<string, string> {
  const dark = colorsOf('dark');
  const both = Object.entries(colorsOf('light')).map(([name, light]) => [
    name,
    dark[name] === light ? light : `light-dark(${light}, ${dark[name]})`,
  ]);
  return Object.fromEntries(both);
}
