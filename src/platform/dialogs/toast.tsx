/**
 * Short messages that disappear by themselves: toasts on the screen, and announcements for screen readers. Touches go
 * through a toast.
 */
import { redraw } from '#/platform/navigation/drawing';
import { newKey, state } from '#/platform/navigation/state';
import styles from './dialogs.module.css';

let timer: ReturnType<typeof setTimeout> | undefined;
let spokenTimer: ReturnType<typeof setTimeout> | undefined;

/** Replaces the toast before it. */
export function showToast(message: string, milliseconds = 2000): void {
  clearTimeout(timer);
  state.toast = { key: newKey(), message };
  redraw();
  timer = setTimeout(() => {
    state.toast = undefined;
    redraw();
  }, milliseconds);
}

/**
 * The milliseconds after which an announcement is removed from the page. Screen readers have read it by then, and users
 * must not find it later.
 */
const toBeHeard = 5000;

/** Makes screen readers say the message. */
export function announce(message: string): void {
  clearTimeout(spokenTimer);
  state.announcement = { key: newKey(), message };
  redraw();
  spokenTimer = setTimeout(() => {
    state.announcement = undefined;
    redraw();
  }, toBeHeard);
}

type Messages = Pick<typeof state, 'toast' | 'announcement'>;

/** Always in the page, because screen readers only announce changes of an element that they know already. */
export function ToastPlace({ toast, announcement }: Partial<Messages>) {
  return (
    <div role="status" aria-atomic="false" className={styles.toastPlace}>
      {announcement && (
        <div key={announcement.key} className={styles.spoken}>
          {announcement.message}
        </div>
      )}
      {toast && (
        <div key={toast.key} className={styles.toast}>
          {toast.message}
        </div>
      )}
    </div>
  );
}
