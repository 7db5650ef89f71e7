/**
 * Loads the app's fonts. Code that measures text must wait for them. The monospace font is loaded when it is first
 * used, because few screens need it.
 */
import './fonts.css';

const families = ['Proxima Nova Regular', 'Proxima Nova Bold', 'Proxima Nova Extrabold'];

/** The same value as in `fonts.css`, relative to the font size. Headings use the height of their font. */
const lineHeight = 1.4;
let readsLineHeight = true;

/** The milliseconds after which the app goes on without its fonts. */
const patience = 5000;

/** Resolves when text can be measured. It also resolves if a font doesn't arrive, because the app works without it. */
export async function loadFonts(): Promise<void> {
  const fonts = Promise.allSettled(families.map((family) => document.fonts.load(`16px "${family}"`)));
  await Promise.race([fonts, new Promise((resolve) => setTimeout(resolve, patience))]);
  const line = document.body.appendChild(document.createElement('div'));
  line.textContent = 'x';
  Object.assign(line.style, { position: 'absolute', font: `100px "${families[0]}", sans-serif` });
  readsLineHeight = line.offsetHeight > 100 * lineHeight - 5;
  line.remove();
}

/** Returns the line height that a style must set, because WebKit ignores the one in the font. */
export const statedLineHeight = (family = ''): number | undefined =>
  readsLineHeight || family.includes('Extrabold') ? undefined : lineHeight;
