/**
 * Short messages that go by themselves: toasts, which let touches through, and words for those who don't see the screen.
 */
import { redraw } from '#/platform/navigation/drawing';
import { newKey, state } from '#/platform/navigation/state';
import styles from './dialogs.module.css';

let timer: ReturnType<typeof setTimeout> | undefined;
let spokenTimer: ReturnType<typeof setTimeout> | undefined;

/** The newest one replaces the one before. */
export function showToast(message: string, milliseconds = 2000): void {
  clearTimeout(timer);
  state.toast = { key: newKey(), message };
  redraw();
  timer = setTimeout(() => {
    state.toast = undefined;
    redraw();
  }, milliseconds);
}

/** Milliseconds in which a screen reader has found the words. Whoever reads the page later is not to meet them. */
const toBeHeard = 5000;

/** Has a screen reader say the message. */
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

/** Always in the page: screen readers only speak what comes into a place that they know. */
export function Toast({ toast, announcement }: Partial<Messages>) {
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
