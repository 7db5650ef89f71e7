/**
 * Keeps the focus out of a web page while something covers it. A page can take the focus at any time, and would then
 * get the keys that are meant for the layer above it, for example a passcode.
 */

import { hasKeyboard, regainKeyboard } from '#/platform/frame/controls';

/** The milliseconds between two checks. Nobody types the first key into a new layer sooner. */
const pause = 100;

/**
 * A covered page may take the focus this many times, and only in the first milliseconds, because some of its calls were
 * under way when it was covered. A page that takes the focus more often or later wants the keys.
 */
const maxThefts = 3;
const grace = 300;

/**
 * Hides the frame, because a frame that isn't drawn can't take the focus. Calls of its page that were under way still
 * arrive. After such a call, either the frame has the focus of this document, or this document seems to have it while
 * the browser sends the keys to the frame. Only `window.focus` ends the second case. The page goes on running, and
 * keeps its size. Returns the function that shows the frame again.
 */
function hide(frame: HTMLIFrameElement, onThief: () => void): () => void {
  let owner: Element | null = null;
  let thefts = 0;
  const covered = performance.now();
  const takeBack = () => {
    if (document.activeElement === frame) {
      thefts += 1;
      if (thefts > maxThefts || performance.now() - covered > grace) onThief();
      frame.blur();
      if (owner instanceof HTMLElement) owner.focus();
    } else owner = document.activeElement;
    if (hasKeyboard()) window.focus();
  };

  frame.style.display = 'none';
  takeBack();
  const timer = setInterval(takeBack, pause);
  // Checks at once when this window loses the focus. The frame only becomes the active element a moment later.
  const onBlur = () => setTimeout(takeBack);
  window.addEventListener('blur', onBlur);
  return () => {
    clearInterval(timer);
    window.removeEventListener('blur', onBlur);
    // If the frame had the focus when it is removed, no element would have it afterwards.
    if (document.activeElement === frame && owner instanceof HTMLElement) owner.focus();
    frame.style.display = '';
  };
}

/**
 * Guards the frame for as long as something covers it. The shell marks everything below the topmost layer as `inert`,
 * and also a screen below another one. `onThief` has to close the page. Returns the function that ends the guard.
 */
export function guardFocus(frame: HTMLIFrameElement, onThief: () => void): () => void {
  let show: (() => void) | undefined;
  const look = () => {
    const isCovered = frame.closest('[inert]') !== null;
    if (isCovered === (show !== undefined)) return;
    show = show ? void show() : hide(frame, onThief);
  };
  const observer = new MutationObserver(look);
  for (let element = frame.parentElement; element; element = element.parentElement) {
    observer.observe(element, { attributeFilter: ['inert'] });
  }
  look();
  return () => {
    observer.disconnect();
    show?.();
    // Waits until the frame has gone, which happens right after this.
    setTimeout(regainKeyboard);
  };
}
