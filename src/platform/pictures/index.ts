/**
 * The app's own pictures by resource name: SVG text in the bundle, so that they show without a request.
 */
import { type Picture, pictures } from './names';

const files: Record<string, string> = import.meta.glob('./*.svg', { query: '?raw', import: 'default', eager: true });

/** The inks that pictures are drawn with, and what they become in dark themes. */
const darkInks: Record<string, string> = {
  '#0b1020': '#ffffff', // lines
  '#ffffff': '#1b2340', // paper
  '#e6ecfb': '#232d52', // soft ground
  '#c9d5f6': '#3a4880', // shade
  '#0030cf': '#5b7cff', // accent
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
  return `data:image/svg+xml,${encodeURIComponent(inked.replaceAll('currentColor', iconInk))}`;
}

const drawn = new Map<string, string | undefined>();

/** The picture as an address for images, or nothing for an unknown name. */
export function pictureAddress(name: string): string | undefined {
  if (!drawn.has(name)) {
    const picture = find(name);
    drawn.set(name, picture && draw(picture));
  }
  return drawn.get(name);
}
