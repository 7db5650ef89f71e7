/**
 * The app's own pictures by resource name: SVG text in the bundle, so that they show without a request.
 */
import { colorsOfTheme } from '#/platform/colors';
import { type Picture, pictures } from './names';

const files: Record<string, string> = import.meta.glob('./*.svg', { query: '?raw', import: 'default', eager: true });

/** The inks that pictures are drawn with, and what they become in dark themes. The accent comes from the theme. */
const darkInks: Record<string, string> = {
  '#0b1020': '#ffffff', // lines
  '#ffffff': '#1b2340', // paper
  '#e6ecfb': '#232d52', // soft ground
  '#c9d5f6': '#3a4880', // shade
};
const anyInk = new RegExp(Object.keys(darkInks).join('|'), 'g');

/** Readable on every theme's background, for line icons that aren't tinted. */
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
  // The one is lost on a dark ground, and white is lost on the other.
  const accent = dark ? `color-mix(in srgb, ${blue}, ${blueInk})` : blue;
  const colored = inked.replaceAll('var(--blue)', accent);
  return `data:image/svg+xml,${encodeURIComponent(colored.replaceAll('currentColor', iconInk))}`;
}

let drawn = new Map<string, string | undefined>();
let drawnIn = colorsOfTheme();

/** The picture as an address for images, or nothing for an unknown name. */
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
