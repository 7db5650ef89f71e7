/**
 * The shades that colours have as text, icons and thin lines. The colours themselves are made for areas: as letters the
 * orange is lost on a white ground, and the blue on a black one.
 */
import { ColorsGeneral, type ColorsTheme } from './colors';

const { blue, orange, green, red, grey, silver } = ColorsGeneral;

export const ColorsInk = {
  light: {
    blueInk: blue,
    orangeInk: '#8c5e00',
    greenInk: '#14784c',
    redInk: '#c8303c',
    greyInk: grey,
    silverInk: '#666e88',
  },
  dark: {
    blueInk: '#8ea2ff',
    orangeInk: orange,
    greenInk: green,
    redInk: red,
    greyInk: '#959cb3',
    silverInk: silver,
  },
};

/** A colour as style sheets name it. */
export type ColorReference =
  `$${keyof typeof ColorsGeneral | keyof (typeof ColorsTheme)['light'] | keyof (typeof ColorsInk)['light']}`;
