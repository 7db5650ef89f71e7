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
 * Prepares the page and answers whether the app runs in it. In a wide window it doesn't: there a phone is drawn, and its
 * screen is this page once more.
 */
export async function preparePage(): Promise<boolean> {
  showIcon();
  const isScreen = window.top !== window;
  if (!isScreen && window.innerWidth > widest && !isTurned()) {
    showPhone();
    return false;
  }
  showLastColor();
  if (isClosed()) return false;
  await keepUpright();
  document.documentElement.style.setProperty('--measured-width', `${window.innerWidth}px`);
  return true;
}

/** Browsers draw it apart from the page, whose colours it doesn't know. */
function showIcon(): void {
  const colored = icon.replace('var(--blue)', `${colorsOfTheme().blue}`);
  const link = document.querySelector<HTMLLinkElement>('link[rel="icon"]');
  if (link) link.href = `data:image/svg+xml,${encodeURIComponent(colored)}`;
}
