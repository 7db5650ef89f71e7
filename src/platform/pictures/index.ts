/**
 * The app's own pictures by resource name. Their SVG text is part of the bundle, so they appear without a request.
 */
import { colorsOfTheme } from '#/platform/colors';
import { type Picture, pictures } from './names';

const files: Record<string, string> = import.meta.glob('./*.svg', { query: '?raw', import: 'default', eager: true });

/**
 * The colours that pictures are drawn with, and the colours that replace them in dark themes. The accent colour comes
 * from the theme.
 */
const darkInks: Record<string, string> = {
  '#0b1020': '#ffffff', // lines
  '#ffffff': '#1b2340', // paper
  '#e6ecfb': '#232d52', // soft background
  '#c9d5f6': '#3a4880', // shadow
};
const anyInk = new RegExp(Object.keys(darkInks).join('|'), 'g');

/** The colour of line icons without a tint. It can be seen on the background of every theme. */
const iconInk = '#727a95';

function find(name: string): Picture | undefined {
  if (Object.hasOwn(pictures, name)) return pictures[name];
  const plain = name.replace(/_light$/, '');
  const file = Object.hasOwn(pictures, plain) ? pictures[plain] : undefined;
  return typeof file === 'string' ? { dark: file } : undefined;
}

function draw(picture: Picture): string {
  const dark = typeof picture !== 'string';
  const svg = files[`./${dark ? picture.dark : picture}.svg`];
  if (svg === undefined) throw new Error(`The picture file ${JSON.stringify(picture)} is missing.`);
  const inked = dark ? svg.replace(anyInk, (ink) => darkInks[ink] ?? ink) : svg;
  const { blue = iconInk, blueInk } = colorsOfTheme();
  // In dark themes, `blue` is hard to see on the background, and white is hard to see on `blueInk`. The mix works for
  // both.
  const accent = dark ? `color-mix(in srgb, ${blue}, ${blueInk})` : blue;
  const colored = inked.replaceAll('var(--blue)', accent);
  return `data:image/svg+xml,${encodeURIComponent(colored.replaceAll('currentColor', iconInk))}`;
}

let drawn = new Map<string, string | undefined>();
let drawnIn = colorsOfTheme();

/** Returns the picture as an address for images, or `undefined` for an unknown name. */
export function pictureAddress(name: string): string | undefined {
  if (drawnIn !== colorsOfTheme()) {
    drawnIn = colorsOfTheme();
    drawn = new Map();
  }
  if (!drawn.has(name)) {
    const picture = find(name);
    drawn.set(name, picture && draw(picture));
  }
  return drawn.get(name);
}
