/**
 * A list of choices that slides up from the bottom.
 */
import styles from './dialogs.module.css';
import { showSheet } from './sheet';
import type { ActionSheetContent } from './types';

/**
 * `onSelect` gets the position in `options`, also for the cancel button, which is drawn apart from
 * the other choices.
 */
export function showActionSheet(content: ActionSheetContent, onSelect: (index: number) => void): void {
  const { options, cancelButtonIndex, destructiveButtonIndex, dark } = content;
  const select = (index?: number) => {
    // Only a truthy result of `close()` lets the choice through. `close` is assigned last, so this
    // can't run before `showSheet` has returned.
    if (close() && index !== undefined) onSelect(index);
  };

  const choice = (index: number, className = '') => (
    <button
      key={index}
      type="button"
      className={`${styles.choice} ${className} ${index === destructiveButtonIndex ? styles.risky : ''}`}
      onClick={() => select(index)}
    >
      {options[index]}
    </button>
  );
  const draw = () => (
    <>
      <div className={styles.choices}>{options.map((_, index) => index !== cancelButtonIndex && choice(index))}</div>
      {cancelButtonIndex !== undefined && choice(cancelButtonIndex, styles.cancel)}
    </>
  );
  // Cancelling takes the same path as the cancel button. Without such a button, the sheet closes
  // and `onSelect` isn't called.
  const close = showSheet({ label: 'Actions', draw, dark, onCancel: () => select(cancelButtonIndex) });
}
