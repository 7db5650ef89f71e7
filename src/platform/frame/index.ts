/**
 * Prepares the page around the app. The process entry calls this before it loads any part of the app.
 */
import './page.css';
import { colorsOfTheme } from '#/platform/colors';
import { stayClosed } from './exit';
import { keepFramesComing } from './hidden-frames';
import icon from './icon.svg?raw';
import { showLastColor } from './last-color';
import { showPhone } from './phone';
import { isTurned, keepUpright } from './upright';

export { hasRunBefore } from './last-color';
export { showNotice } from './notice';

/** In points. No phone has a wider screen. */
const widest = 500;
/**
 * In points. No upright phone is smaller, so the page of a smaller window has been enlarged. In windows of less height,
 * the app could also have tiny letters: it halves its sizes when the screen is nearly as wide as high.
 */
const least = { width: 320, height: 590 };
const isPhone = matchMedia('(pointer: coarse)');

/**
 * Begins the page, and returns `true` if the app runs in it. In a wide or enlarged window it doesn't. A phone is drawn
 * there, and this page loads a second time as the screen of the phone. It doesn't either if people have closed the app.
 */
export function beginPage(): boolean {
  showIcon();
  const isScreen = window.top !== window;
  const isEnlarged = window.innerWidth < least.width || window.innerHeight < least.height;
  const isWindow = window.innerWidth > widest || (isEnlarged && !isPhone.matches);
  if (!isScreen && !isPhone.matches) beginSilently();
  if (!isScreen && isWindow && !isTurned()) {
    showPhone();
    return false;
  }
  // If the phone is larger than the window, the mouse wheel moves the phone as soon as nothing on it scrolls any
  // further.
  document.documentElement.classList.toggle('drawn', isScreen);
  return !stayClosed();
}

/** Resolves when the page is ready for the app. */
export async function preparePage(): Promise<void> {
  keepFramesComing();
  showLastColor();
  await keepUpright();
  for (const [name, side] of Object.entries({ width: window.innerWidth, height: window.innerHeight })) {
    document.documentElement.style.setProperty(`--measured-${name}`, `${side}px`);
  }
}

/**
 * Stops a screen reader from reading the whole page after it has loaded, because no field gets keys during that time.
 * Screen readers don't read a page whose address names a place in it.
 */
function beginSilently(): void {
  if (!location.hash) history.replaceState(history.state, '', '#app');
}

/**
 * Puts the theme's colour into the icon. Browsers draw the icon outside the page, where the colours of the page aren't
 * known.
 */
function showIcon(): void {
  const colored = icon.replace('var(--blue)', `${colorsOfTheme().blue}`);
  const link = document.querySelector<HTMLLinkElement>('link[rel="icon"]');
  if (link) link.href = `data:image/svg+xml,${encodeURIComponent(colored)}`;
}
