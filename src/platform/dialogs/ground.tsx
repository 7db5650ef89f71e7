/**
 * The darkened ground that every dialog stands on.
 */
import type { ReactNode } from 'react';
import styles from './dialogs.module.css';

interface Props {
  place: 'centre' | 'bottom';
  dark?: boolean;
  /** A tap beside the dialog. */
  onOutside?: () => void;
  children: ReactNode;
}

export function Ground({ place, dark, onOutside, children }: Props) {
  const colorScheme = dark === undefined ? undefined : dark ? 'dark' : 'light';
  return (
    <div className={`${styles.ground} ${styles[place]}`} style={{ colorScheme }}>
      {/* The keyboard has the back key for it. */}
      <div className={styles.scrim} onClick={onOutside} aria-hidden="true" />
      {children}
    </div>
  );
}
