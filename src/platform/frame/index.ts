/**
 * What stands around the app. The process entry asks here first, before it loads any of the app.
 */
import './page.css';
import { colorsOfTheme } from '#/platform/colors';
import { isClosed } from './exit';
import icon from './icon.svg?raw';
import { showLastColor } from './last-color';
import { showPhone } from './phone';
import { isTurned, keepUpright } from './upright';

export { hasRunBefore } from './last-color';
export { showNotice } from './notice';

/** Wider than any phone's screen, in points. */
const widest = 500;
/**
 * Smaller than any upright phone's. A window gets there when its page is enlarged. A lower one could be nearly as wide as high,
 * and have tiny letters, as if it unfolded.
 */
const least = { width: 320, height: 590 };
const isPhone = matchMedia('(pointer: coarse)');

/**
 * Prepares the page and answers whether the app runs in it. In a wide or enlarged window it doesn't: there a phone is drawn,
 * and its screen is this page once more.
 */
export async function preparePage(): Promise<boolean> {
  showIcon();
  const isScreen = window.top !== window;
  const isEnlarged = window.innerWidth < least.width || window.innerHeight < least.height;
  const isWindow = window.innerWidth > widest || (isEnlarged && !isPhone.matches);
  if (!isScreen && !isPhone.matches) beginSilently();
  if (!isScreen && isWindow && !isTurned()) {
    showPhone();
    return false;
  }
  // Where the phone is larger than the window, the wheel moves the phone once nothing on it scrolls any further.
  document.documentElement.classList.toggle('drawn', isScreen);
  showLastColor();
  if (isClosed()) return false;
  await keepUpright();
  for (const [name, side] of Object.entries({ width: window.innerWidth, height: window.innerHeight })) {
    document.documentElement.style.setProperty(`--measured-${name}`, `${side}px`);
  }
  return true;
}

/**
 * A screen reader reads all of a page that has just loaded, and no field gets a key meanwhile. One whose address names a place
 * in it isn't read.
 */
function beginSilently(): void {
  if (!location.hash) history.replaceState(history.state, '', '#app');
}

/** Browsers draw it apart from the page, whose colours it doesn't know. */
function showIcon(): void {
  const colored = icon.replace('var(--blue)', `${colorsOfTheme().blue}`);
  const link = document.querySelector<HTMLLinkElement>('link[rel="icon"]');
  if (link) link.href = `data:image/svg+xml,${encodeURIComponent(colored)}`;
}
