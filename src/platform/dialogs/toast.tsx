/**
 * A short message that goes by itself and lets touches through.
 */
import { redraw } from '#/platform/navigation/drawing';
import { newKey, state } from '#/platform/navigation/state';
import styles from './dialogs.module.css';

let timer: ReturnType<typeof setTimeout> | undefined;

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

/** Always in the page: screen readers only speak what comes into a place that they know. */
export function Toast({ toast }: { toast: typeof state.toast }) {
  return (
    <div role="status" className={styles.toastPlace}>
      {toast && (
        <div key={toast.key} className={styles.toast}>
          {toast.message}
        </div>
      )}
    </div>
  );
}
