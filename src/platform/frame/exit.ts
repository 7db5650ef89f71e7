/**
 * The end of the app. A page can't close its own window, but it can leave nothing of the app behind.
 */
import { disk } from '#/platform/disk';
import { showNotice } from './notice';

const showClosed = () => showNotice('Kelvo is closed.', 'Open Kelvo', () => location.reload());

let isOver = false;

/** From now on nobody else may touch the history: that would cancel the reload. */
export const isLeaving = (): boolean => isOver;

/** The page loads anew, without the app. What the app has stored last gets to the disk before. */
export function exitApp(): void {
  isOver = true;
  showClosed();
  const reload = () => {
    history.replaceState({ ...history.state, isClosed: true }, '');
    location.reload();
  };
  disk.settled().finally(reload);
}

/** Whether the app has ended in this page. The next time that it loads, the app is there again. */
export function isClosed(): boolean {
  if (!history.state?.isClosed) return false;
  history.replaceState({ ...history.state, isClosed: false }, '');
  showClosed();
  return true;
}
