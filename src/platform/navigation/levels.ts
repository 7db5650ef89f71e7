/**
 * Makes the browser's Back button work like the back key. The history of the tab has an entry for every open level, so
 * that Back always has an entry to leave. After each press, the number of entries is adapted to the levels that are
 * open then.
 *
 * Web pages inside the app may add more entries. The Navigation API, which is used here, doesn't count them.
 */
import { isLeaving } from '#/platform/frame/exit';
import { afterInteractions } from '#/platform/interactions';
import { pressBackKey } from './back';
import { subscribe } from './drawing';
import { openLevels } from './state';

/**
 * Returns `true` if people have used the page. Browsers skip entries that were added before that. If there were only
 * such entries, Back would leave the app.
 */
const wasUsed = (): boolean => navigator.userActivation?.hasBeenActive ?? true;

/** The events with which people can begin to use the page. */
const gestures = ['pointerup', 'keyup'];

/**
 * Returns the number of levels at the current entry. It is stored in the entry, so that it is still there after a
 * reload.
 */
const currentLevel = (): number => history.state?.level ?? 0;

/** Adds entries or goes back, until there are as many entries as levels. */
async function align(navigation: Navigation): Promise<void> {
  for (let surplus = currentLevel() - openLevels(); surplus !== 0; surplus = currentLevel() - openLevels()) {
    if (isLeaving()) return;
    const level = surplus > 0 ? openLevels() : currentLevel() + 1;
    const index = navigation.currentEntry?.index ?? 0;
    const entry = navigation.entries()[surplus > 0 ? index - surplus : index + 1];
    if (entry?.sameDocument) {
      // Both promises reject when people go to another entry at the same moment.
      const { committed, finished } = navigation.traverseTo(entry.key);
      const hasArrived = await Promise.all([committed, finished]).then(Boolean, () => false);
      if (!hasArrived) return;
    } else if (surplus < 0) {
      if (!wasUsed()) return;
      history.pushState({ level }, '');
    }
    // The entry may have a wrong number: the browser drops old entries, and keeps later ones when the page is loaded
    // again.
    if (currentLevel() !== level) history.replaceState({ level }, '');
  }
}

export function followLevels(): void {
  if ('navigation' in window) followEntries(window.navigation);
  else returnToLast();
}

function followEntries(navigation: Navigation): void {
  let isAligning = false;
  let isWaiting = false;

  const alignLater = () => {
    if (isWaiting || isAligning) return;
    isWaiting = true;
    afterInteractions(async () => {
      isWaiting = false;
      isAligning = true;
      await align(navigation);
      isAligning = false;
    });
  };

  navigation.addEventListener('currententrychange', ({ navigationType, from }) => {
    if (isAligning || navigationType !== 'traverse') return;
    if (from.index > (navigation.currentEntry?.index ?? 0)) pressBackKey();
    alignLater();
  });
  subscribe(alignLater);
  for (const gesture of gestures) window.addEventListener(gesture, alignLater, true);
  alignLater();
}

/**
 * For browsers without the Navigation API. The history has one extra entry after the page's own. Back leaves it, and
 * the app returns to it after each press. In a wide window, the entry belongs to the page around the phone: an entry of
 * the phone's frame would lose its state when the page is loaded again, and WebKit hangs when it goes back to such an
 * old entry.
 */
function returnToLast(): void {
  const page = window.top ?? window;
  const isOnOwn = () => !page.history.state?.level;
  // `true` from a press of Back until the next press of any kind begins. When people use Alt and an arrow key, the keys
  // come up before the app is back on the extra entry, and must not add another one.
  let isReturning = false;
  const begin = () => {
    isReturning = false;
  };
  const add = () => {
    if (isOnOwn() && !isReturning && wasUsed() && !isLeaving()) page.history.pushState({ level: 1 }, '');
  };
  for (const start of ['pointerdown', 'keydown']) window.addEventListener(start, begin, true);
  for (const gesture of gestures) window.addEventListener(gesture, add, true);
  page.addEventListener('popstate', () => {
    isReturning = isOnOwn();
    if (!isReturning) return;
    pressBackKey();
    if (!isLeaving()) page.history.forward();
  });
}
