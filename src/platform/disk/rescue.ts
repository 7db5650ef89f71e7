/**
 * Saves everything again after the browser has deleted the app's data while the app was open. This page then has the
 * last copy of the keys.
 */
import { askAboveApp } from '#/platform/frame/notice';
import { type Change, reopenStore, type Store } from './store';

const deleted =
  'Your browser has deleted everything that Kelvo had saved, also your accounts. They are still in this window. Do you want to keep them?';
const isSure = 'Are you sure? Without the secret of an account, nobody can ever get its money back.';

/** While the browser is deleting, it refuses to open the database. Most often, that takes less than a second. */
const [attempts, betweenAttemptsMs] = [25, 200];

/** The browser asks people before it closes the page. */
const holdPage = (event: Event) => event.preventDefault();

/**
 * Opens the database again. If it is empty, everything is saved again, all or nothing. People may have deleted their
 * accounts on purpose, so they are asked first if there are any. Resolves to `undefined` if they don't want them.
 *
 * On a full disk, some browsers close the database, too, and it doesn't open again. Nobody knows then whether it is
 * empty.
 */
export async function rescue(onClose: () => void, everything: () => Change[]): Promise<Store | undefined> {
  let isWanted = !everything().some(({ name }) => name.startsWith('vaults/'));
  window.addEventListener('beforeunload', holdPage);
  for (let attempt = 1; ; attempt++) {
    try {
      const { store, entries } = await reopenStore(onClose);
      const isEmpty = entries.length === 0;
      isWanted ||= !isEmpty || (await isToBeKept());
      if (isEmpty && isWanted) await store.write(everything());
      window.removeEventListener('beforeunload', holdPage);
      return isWanted ? store : undefined;
    } catch (failure) {
      if (attempt === attempts || (failure as Error).name === 'QuotaExceededError') throw failure;
      await new Promise((resolve) => setTimeout(resolve, betweenAttemptsMs));
    }
  }
}

async function isToBeKept(): Promise<boolean> {
  if ((await askAboveApp(deleted, 'Keep them', 'Delete them')) === 'Keep them') return true;
  return (await askAboveApp(isSure, 'Keep them', 'Delete for good')) === 'Keep them';
}
