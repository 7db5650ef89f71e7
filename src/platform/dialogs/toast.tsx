/**
 * Short messages that disappear by themselves: toasts on the screen, and announcements for screen readers. Touches go
 * through a toast.
 */
import { redraw } from '#/platform/navigation/drawing';
import { heightAbove } from '#/platform/navigation/sight';
import { newKey, state } from '#/platform/navigation/state';
import styles from './dialogs.module.css';

type Messages = Pick<typeof state, 'toast' | 'announcement'>;

const timers: { [Kind in keyof Messages]?: ReturnType<typeof setTimeout> } = {};

/** Replaces the message of the same kind before it. Returns the function that removes the message. */
function show(kind: keyof Messages, message: string, milliseconds?: number): () => void {
  clearTimeout(timers[kind]);
  const shown = { key: newKey(), message };
  state[kind] = shown;
  redraw();
  const remove = () => {
    if (state[kind] !== shown) return;
    state[kind] = undefined;
    redraw();
  };
  if (milliseconds !== undefined) timers[kind] = setTimeout(remove, milliseconds);
  return remove;
}

export const showToast = (message: string, milliseconds = 2000): void => void show('toast', message, milliseconds);

/** Shows the message until the returned function is called. */
export const showProgress = (message: string) => show('toast', message);

/**
 * The milliseconds after which an announcement is removed from the page. Screen readers have read it by then, and users
 * must not find it later.
 */
const toBeHeard = 5000;

/** Makes screen readers say the message. */
export const announce = (message: string): void => void show('announcement', message, toBeHeard);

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
        <div key={toast.key} className={styles.toast} style={{ marginTop: heightAbove() }}>
          {toast.message}
        </div>
      )}
    </div>
  );
}
