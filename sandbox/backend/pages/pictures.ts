/**
 * Draws pictures for accounts, apps and tokens. The same text always gives the same picture.
 */
import { createHash } from 'node:crypto';
import { escapeText } from './frame';
import { portraits, signs } from './portraits';

const colors = ['#2d9a68', '#3767ce', '#d0653b', '#7b4eb8', '#b3465b', '#c4861a'] as const;

const hash = (text: string) => createHash('sha256').update(text).digest();

const pick = (text: string) => colors[(hash(text)[0] ?? 0) % colors.length];

const svg = (content: string) => `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 100 100">${content}</svg>`;

/** Returns the address of the picture for a name. Names without a special picture get their first letter. */
export const tileOf = (text: string, { url }: { url: string }) => `${url}/pictures/tile/${encodeURIComponent(text)}`;

/** Returns the address of an NFT's picture. */
export const postcardOf = (id: string, name: string, { url }: { url: string }) =>
  `${url}/pictures/postcard/${encodeURIComponent(`${id} ${name}`)}`;

/** Draws a letter or sign on a colour. */
function drawTile(text: string): string {
  if (Object.hasOwn(signs, text)) return svg(signs[text] ?? '');
  const sign = escapeText([...text.trim()][0]?.toUpperCase() ?? '');
  const font = 'font-family="Arial, sans-serif" font-weight="700" font-size="54" text-anchor="middle" fill="#fff"';
  return svg(`<rect width="100" height="100" fill="${pick(text)}"/><text x="50" y="69" ${font}>${sign}</text>`);
}

function drawAvatar(address: string): string {
  if (Object.hasOwn(portraits, address)) return svg(portraits[address] ?? '');
  const [turn = 0, left = 0, right = 0] = hash(address);
  const hue = (turn / 256) * 360;
  const disc = (x: number, y: number, radius: number, color: string) =>
    `<circle cx="${x}" cy="${y}" r="${radius}" fill="${color}"/>`;
  return svg(
    `<rect width="100" height="100" fill="hsl(${hue} 70% 88%)"/>` +
      disc(30 + (left % 40), 30, 40, `hsl(${hue} 60% 62%)`) +
      disc(30 + (right % 40), 85, 34, `hsl(${hue + 50} 60% 48%)`),
  );
}

type Light = [sky: string, sun: string, farHill: string, nearHill: string];

/** The colours of pictures that the name describes. */
const lights = new Map<string, Light>([
  ['Late summer', ['#bfe3f5', '#fff3b8', '#8fc47a', '#4f9153']],
  ['Harbour at dawn', ['#ffd9b8', '#fff1d8', '#8d78b8', '#4a4a8c']],
  ['First snow', ['#dbe6f2', '#fff', '#f4f8fc', '#b3c6da']],
  ['Blue hour', ['#1f2c66', '#f9e7a0', '#3f5bb5', '#16205a']],
]);

const otherLights: [Light, ...Light[]] = [
  ['#f7d9a8', '#fff', '#d98e4a', '#a4552f'],
  ['#cdeee4', '#fff', '#6fb8a6', '#2f7f78'],
  ['#f3d3de', '#fff', '#c98aa6', '#8a4568'],
];

/** Draws hills under a sun. `text` is the id of the token, a blank and its name. The name decides the colours. */
function drawPostcard(text: string): string {
  const [sun = 0, near = 0, far = 0, light = 0] = hash(text);
  const name = text.slice(text.indexOf(' ') + 1);
  const [sky, shine, hill, ground] = lights.get(name) ?? otherLights[light % otherLights.length] ?? otherLights[0];
  const draw = (height: number, color: string) => `<path d="M0 ${height}q25 -22 50 0t50 0V100H0z" fill="${color}"/>`;
  return svg(
    `<rect width="100" height="100" fill="${sky}"/>` +
      `<circle cx="${15 + (sun % 70)}" cy="30" r="13" fill="${shine}"/>` +
      draw(55 + (far % 15), hill) +
      draw(72 + (near % 12), ground),
  );
}

const pictures: [path: RegExp, draw: (text: string) => string][] = [
  [/^\/avatar\/(\w+?)_/, drawAvatar],
  [/^\/pictures\/tile\/(.+)$/, drawTile],
  [/^\/pictures\/postcard\/(.+)$/, drawPostcard],
];

/** Returns the picture as SVG, or `undefined` if there is none. */
export function drawPicture(path: string): string | undefined {
  for (const [pattern, draw] of pictures) {
    const text = path.match(pattern)?.[1];
    if (text) return draw(decodeURIComponent(text));
  }
  return undefined;
}
