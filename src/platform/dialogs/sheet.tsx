/**
 * Sheets that slide up from the bottom.
 */
import { keepDescribed } from '#/platform/dialog-texts';
import { showDialog } from '#/platform/navigation/overlays';
import styles from './dialogs.module.css';
import { Ground } from './ground';
import type { SheetContent } from './types';

export function showSheet({ label, draw, isQuestion, onCancel, dark }: SheetContent): () => boolean {
  // Calls the caller's `draw` anew for each drawing, so the sheet isn't fixed to the content it
  // opened with.
  const content = () => (
    <Ground place="bottom" dark={dark} onOutside={onCancel}>
      <div ref={keepDescribed} role="dialog" aria-modal="true" aria-label={label} className={styles.sheet}>
        {draw()}
      </div>
    </Ground>
  );
  // `onCancel` gets no closing function, so the caller has to keep the returned one.
  return showDialog({ draw: content, isQuestion, onBack: onCancel });
}
