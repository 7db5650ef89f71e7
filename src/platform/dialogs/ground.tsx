/**
 * The dark background behind a dialog.
 */
import type { ReactNode } from 'react';
import styles from './dialogs.module.css';

interface Props {
  place: 'centre' | 'bottom';
  dark?: boolean;
  /** Called for a tap beside the dialog. */
  onOutside?: () => void;
  children: ReactNode;
}

export function Ground({ place, dark, onOutside, children }: Props) {
  const colorScheme = dark === undefined ? undefined : dark ? 'dark' : 'light';
  return (
    <div className={`${styles.ground} ${styles[place]}`} style={{ colorScheme }}>
      {/* Keyboard users have the back key for this. */}
      <div className={styles.scrim} onClick={onOutside} aria-hidden="true" />
      {children}
    </div>
  );
}
