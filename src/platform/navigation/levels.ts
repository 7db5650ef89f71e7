/**
 * The browser's Back as the back key. The tab's history has an entry for every open level, so that there always is one to
 * go back from; after each press the entries are brought into line with what is open then.
 *
 * Pages inside the app may add entries of their own, which this interface doesn't count.
 */
import { isLeaving } from '#/platform/frame/exit';
import { afterInteractions } from '#/platform/interactions';
import { pressBackKey } from './back';
import { subscribe } from './drawing';
import { openLevels } from './state';

/** Browsers pass over an entry on which nobody has done anything: a page that adds more before that is left at once. */
const wasUsed = (): boolean => navigator.userActivation?.hasBeenActive ?? true;

/** Each may be the first one that counts. */
const gestures = ['pointerup', 'keyup'];

/** How many entries up to the current one belong to levels. It stands in the entry itself and outlives a reload. */
const currentLevel = (): number => history.state?.level ?? 0;

/** Adds or leaves entries until there are as many as levels. */
async function align(navigation: Navigation): Promise<void> {
  for (let surplus = currentLevel() - openLevels(); surplus !== 0; surplus = currentLevel() - openLevels()) {
    if (isLeaving()) return;
    const level = surplus > 0 ? openLevels() : currentLevel() + 1;
    const index = navigation.currentEntry?.index ?? 0;
    const entry = navigation.entries()[surplus > 0 ? index - surplus : index + 1];
    if (entry?.sameDocument) {
      // Both fail when somebody goes elsewhere at the same moment.
      const { committed, finished } = navigation.traverseTo(entry.key);
      const hasArrived = await Promise.all([committed, finished]).then(Boolean, () => false);
      if (!hasArrived) return;
    } else if (surplus < 0) {
      if (!wasUsed()) return;
      history.pushState({ level }, '');
    }
    // The entry may be another one than it was: the browser drops old ones, and a reload keeps later ones.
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
 * For browsers that don't tell of their entries. There is one more than the page's own, to which each press comes back. Where
 * the phone is drawn, it belongs to the page around it: a reload takes its state from a frame's entry, and WebKit hangs when
 * it goes back to one from before.
 */
function returnToLast(): void {
  const page = window.top ?? window;
  const isOnOwn = () => !page.history.state?.level;
  // A press of Alt and an arrow ends before the way forward does. Only what begins later may add an entry.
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
