/**
 * Keeps the focus out of a web page while something lies over it. A page can take the focus whenever it likes, and would
 * then get the keys that are meant for the layer above it: a passcode, for instance.
 */

import { hasKeyboard, regainKeyboard } from '#/platform/frame/controls';
import { guardTaps } from './tap-guard';

/** Milliseconds. Nobody types a key into a layer that came up so short a time ago. */
const pause = 100;

/**
 * Calls of the page may have been under way when it was covered. Whoever goes on taking the focus, or takes it later, is
 * after the keys.
 */
const maxThefts = 3;
const grace = 300;

/**
 * A frame that isn't drawn can't take the focus, but a call of its page that was under way still arrives. Either this
 * document loses the focus to the frame, or it still believes to have it while the browser sends the keys to the frame,
 * which only `window.focus` sets right. The page lives on and keeps its size.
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
  // At once when the focus goes: the frame is the active element a moment later.
  const onBlur = () => setTimeout(takeBack);
  window.addEventListener('blur', onBlur);
  return () => {
    clearInterval(timer);
    window.removeEventListener('blur', onBlur);
    // With the frame the focus would go, too.
    if (document.activeElement === frame && owner instanceof HTMLElement) owner.focus();
    frame.style.display = '';
  };
}

/**
 * Whatever lies below the topmost layer is inert, and so is a screen below another one. `onThief` has to end the page.
 */
export function guardFocus(frame: HTMLIFrameElement, onThief: () => void): () => void {
  let show: (() => void) | undefined;
  let endGuard: (() => void) | undefined;
  const look = () => {
    const isCovered = frame.closest('[inert]') !== null;
    if (isCovered === (show !== undefined)) return;
    show = show ? void show() : hide(frame, onThief);
    endGuard?.();
    endGuard = isCovered ? guardTaps() : undefined;
  };
  const observer = new MutationObserver(look);
  for (let element = frame.parentElement; element; element = element.parentElement) {
    observer.observe(element, { attributeFilter: ['inert'] });
  }
  // Nobody has tapped into a page that begins below something.
  if (frame.closest('[inert]')) show = hide(frame, onThief);
  return () => {
    observer.disconnect();
    endGuard?.();
    show?.();
    // The frame goes right after this.
    setTimeout(regainKeyboard);
  };
}
