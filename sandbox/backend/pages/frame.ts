/**
 * The frame of all pages: fonts, colours and scripts.
 */
import mono from '@fontsource/ubuntu-mono/files/ubuntu-mono-latin-400-normal.woff2?inline';
import monoBold from '@fontsource/ubuntu-mono/files/ubuntu-mono-latin-700-normal.woff2?inline';
import figtree from '@fontsource-variable/figtree/files/figtree-latin-wght-normal.woff2?inline';
import { ColorsTheme, type ThemeName } from '#/app/theme/colors';
import { colorsOf, systemColors } from '#/app/theme/inks';
import icon from '#/platform/frame/icon.svg?raw';
import { bridgeScript } from '#/platform/web-view/bridge-script';
import sharedStyle from './style.css?raw';

export interface Page {
  title: string;
  /** The content as HTML. Text from outside must go through `escapeText`, or into `data`. */
  body: string;
  style?: string;
  /** Runs when the body is complete. It finds `data` as JSON in the element "data". */
  script?: string;
  data?: object;
}

const fonts = [
  ['Figtree', '300 900', figtree],
  ['Ubuntu Mono', '400', mono],
  ['Ubuntu Mono', '700', monoBold],
].map(([name, weight, file]) => `@font-face { font-family: "${name}"; font-weight: ${weight}; src: url(${file}) }`);

/** `theme` is a theme of the wallet. Without one, the page follows the system. */
export function renderPage({ title, body, style = '', script = '', data = {} }: Page, theme = ''): string {
  const name = Object.hasOwn(ColorsTheme, theme.toLowerCase()) ? theme.toLowerCase() : '';
  const colors = name ? colorsOf(name as ThemeName) : systemColors();
  const coloredIcon = icon.replace('var(--blue)', `${colors.blue}`);
  return `<!doctype html>
<html lang="en" data-theme="${name}">
<head>
<script>${bridgeScript}</script>
<meta charset="utf-8">
<meta name="viewport" content="width=device-width">
<link rel="icon" href="data:image/svg+xml;base64,${Buffer.from(coloredIcon).toString('base64')}">
<title>${escapeText(title)}</title>
<style>${fonts.join('\n')}
:root { ${Object.entries(colors)
    .map(([key, color]) => `--${key}: ${color};`)
    .join(' ')} }
${sharedStyle}
${style}</style>
</head>
<body>
${body}
<script type="application/json" id="data">${JSON.stringify(data).replaceAll('<', '\\u003c')}</script>
<script type="module">${script}</script>
</body>
</html>`;
}

const entities: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;', '"': '&quot;' };

export const escapeText = (text: string) => text.replace(/[&<>"]/g, (character) => entities[character] ?? '');
