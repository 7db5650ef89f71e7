/**
 * Saves everything again after the browser has deleted the app's data while the app was open. This page then has the
 * last copy of the keys.
 */
import { askAboveApp } from '#/platform/frame/notice';
import { adviceWhenFull, type Change, reopenStore, type Store } from './store';

const deleted =
  'Your browser has deleted everything that Kelvo had saved, also your accounts. They are still in this window. Do you want to keep them?';
const isSure = 'Are you sure? Without the secret of an account, nobody can ever get its money back.';
const notSaved = 'Kelvo could not save your accounts again. Keep this window open, and try again.';

/** While the browser is deleting, it refuses to open the database. Most often, that takes less than a second. */
const [attempts, betweenAttemptsMs] = [25, 200];

/** The browser asks people before it closes the page. */
const holdPage = (event: Event) => event.preventDefault();

/**
 * Opens the database again. If it is empty, everything is saved again, all or nothing. People may have deleted their
 * accounts on purpose, so they are asked first if there are any. Resolves to `undefined` if they don't want them.
 */
export async function rescue(
  onClose: () => void,
  everything: () => Change[],
  hasAccounts: boolean,
): Promise<Store | undefined> {
  let isWanted = !hasAccounts;
  window.addEventListener('beforeunload', holdPage);
  try {
    for (let attempt = 1; ; attempt++) {
      try {
        const { store, entries } = await reopenStore(onClose);
        if (entries.length > 0) return store;
        isWanted ||= await isToBeKept();
        if (!isWanted) return undefined;
        await store.write(everything());
        return store;
      } catch {
        if (attempt % attempts === 0) await askAboveApp(`${notSaved} ${adviceWhenFull}`, 'Try again');
        else await new Promise((resolve) => setTimeout(resolve, betweenAttemptsMs));
      }
    }
  } finally {
    window.removeEventListener('beforeunload', holdPage);
  }
}

async function isToBeKept(): Promise<boolean> {
  if ((await askAboveApp(deleted, 'Keep them', 'Delete them')) === 'Keep them') return true;
  return (await askAboveApp(isSure, 'Keep them', 'Delete for good')) === 'Keep them';
}
