/**
 * The app's fonts. Whoever measures text needs them loaded first. Those with letters of one width come with the first
 * text that is set in them: few screens have one.
 */
import './fonts.css';

const families = ['Proxima Nova Regular', 'Proxima Nova Bold', 'Proxima Nova Extrabold'];

/** As `fonts.css` has it, in parts of the letters' size. Those of headings are as high as the font makes them. */
const lineHeight = 1.4;
let readsLineHeight = true;

/** Settles when text can be measured. A font that doesn't arrive is no reason to keep the app from starting. */
export async function loadFonts(): Promise<void> {
  await Promise.allSettled(families.map((family) => document.fonts.load(`16px "${family}"`)));
  const line = document.body.appendChild(document.createElement('div'));
  line.textContent = 'x';
  Object.assign(line.style, { position: 'absolute', font: `100px "${families[0]}", sans-serif` });
  readsLineHeight = line.offsetHeight > 100 * lineHeight - 5;
  line.remove();
}

/** What a text has to say of its lines, because WebKit doesn't read it from the fonts. */
export const statedLineHeight = (family = ''): number | undefined =>
  readsLineHeight || family.includes('Extrabold') ? undefined : lineHeight;
