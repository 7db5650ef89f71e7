/**
 * Ends the app. A page can't close its own window, but it can load again without the app.
 */
import { disk } from '#/platform/disk';
import { showNotice } from './notice';

const showClosed = () => showNotice('Kelvo is closed.', 'Open Kelvo', () => location.reload());

let isOver = false;

/**
 * Returns `true` once the app is ending. Other code must not change the history then, because that would cancel the
 * reload.
 */
export const isLeaving = (): boolean => isOver;

/** Loads the page again, without the app. First waits until everything that the app has stored is on the disk. */
export function exitApp(): void {
  isOver = true;
  showClosed();
  const reload = () => {
    history.replaceState({ ...history.state, isClosed: true }, '');
    location.reload();
  };
  disk.settled().finally(reload);
}

/** Loads the page again, with the version of the app that the server has now. */
export function restartApp(): void {
  isOver = true;
  disk.settled().finally(() => location.reload());
}

/**
 * Keeps the app closed if people have closed it in this page: says so on the page, and returns `true`. The next reload
 * starts the app again.
 */
export function stayClosed(): boolean {
  if (!history.state?.isClosed) return false;
  history.replaceState({ ...history.state, isClosed: false }, '');
  showClosed();
  return true;
}
