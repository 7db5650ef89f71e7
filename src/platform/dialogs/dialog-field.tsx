/**
 * The text field of a dialog.
 */
import type { InputHTMLAttributes, RefObject } from 'react';
import { useSecretField } from '#/platform/secret-field';
import styles from './dialogs.module.css';

type Texts = 'aria-label' | 'aria-labelledby' | 'defaultValue' | 'placeholder';

interface Props extends Pick<InputHTMLAttributes<HTMLInputElement>, Texts> {
  ref: RefObject<HTMLInputElement | null>;
  isSecret?: boolean;
  /** Called for the return key. */
  onSubmit: () => void;
}

export function DialogField({ ref, isSecret, onSubmit, ...texts }: Props) {
  const autoComplete = useSecretField(ref, isSecret) ?? 'off';
  return (
    <input
      {...texts}
      ref={ref}
      className={styles.field}
      type={isSecret ? 'password' : 'text'}
      autoComplete={autoComplete}
      // biome-ignore lint/a11y/noAutofocus: a dialog takes the focus, and this one asks for a text.
      autoFocus
      onFocus={(event) => event.target.select()}
      onKeyDown={(event) => {
        if (event.key !== 'Enter' || event.nativeEvent.isComposing) return;
        // Otherwise the same key press would also answer the next dialog.
        event.preventDefault();
        onSubmit();
      }}
    />
  );
}
