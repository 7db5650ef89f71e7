/**
 * Puts the shell into the page, connects it with the keyboard, and tells the app that it has been launched.
 */
import { endQuestion } from '#/platform/browser-questions';
import { followControls } from '#/platform/frame/controls';
import { isAskedAboveApp } from '#/platform/frame/notice';
import { sendLink } from '#/platform/linking';
import { setScreenReader } from '#/platform/toolkit/accessibility-info';
import { pressBackKey } from './back';
import { followFocus, keepFocusInside, leaveField } from './elements';
import { emit } from './events';
import { followLevels } from './levels';
import { createRoot, flushSync } from './react-dom';
import { followReaders } from './reader-focus';
import { focusNextChoice, focusScroller, passScrollers } from './scroll-keys';
import { Shell } from './shell';
import styles from './shell.module.css';
import { followSight } from './sight';
import { topmost } from './state';
import { stopStrayClicks } from './stray-clicks';
import { stopStrayKeys } from './stray-keys';
import { keepLayersIn } from './withdrawal';

let isDrawn = false;
let isLaunched = false;

export function launch(): void {
  drawShell();
  if (!isLaunched) queueMicrotask(() => emit('appLaunched'));
  isLaunched = true;
}

export function drawShell(): void {
  if (isDrawn) return;
  isDrawn = true;
  const container = document.getElementById('root');
  if (!container) throw new Error('The page has no place for the app.');
  const [layers, lock] = [document.createElement('div'), document.createElement('div')];
  layers.className = styles.layers ?? '';
  lock.className = styles.lock ?? '';
  lock.role = 'none';
  container.append(layers, lock);
  keepLayersIn(layers);
  // A failed screen shows its error itself. It is also reported like any other error of the page.
  const root = createRoot(lock, { onCaughtError: reportError });
  flushSync(() => root.render(<Shell />));

  window.addEventListener('keydown', (event) => {
    if (event.defaultPrevented || event.isComposing || isAskedAboveApp()) return;
    const top = topmost();
    // On phones, too, the back key first closes the keyboard, and the typed text stays.
    if (event.key === 'Escape' && !event.repeat && !endQuestion() && !leaveField()) pressBackKey();
    if (event.key === 'Tab' && top?.kind === 'dialog') keepFocusInside(top, event);
    if (event.key === 'Tab') passScrollers();
    focusNextChoice(event);
    focusScroller(event);
  });
  stopStrayKeys();
  followFocus();
  followReaders();
  followSight();
  followControls({ onBack: pressBackKey, onLink: sendLink, onScreenReader: setScreenReader });
  followLevels();
  stopStrayClicks();
}
