/**
 * A hidden text field that has the focus while people use a keypad drawn by the app. Screen readers only pass digits on
 * to a field. It always stays empty, so browsers find nothing to save.
 */
import { type CSSProperties, useEffect, useLayoutEffect, useRef, useState } from 'react';
import { isField } from './key-presses';
import { beginWith } from './navigation/elements';
import { useSecretField } from './secret-field';

/** The field covers the dots that show the number of digits. `label` tells people what to enter. */
export function KeyField({ label }: { label: string }) {
  const field = useRef<HTMLInputElement>(null);
  const autoComplete = useSecretField(field, true);
  const [isReached, setIsReached] = useState(false);
  useLayoutEffect(() => {
    if (field.current) beginWith(field.current);
  }, []);
  useEffect(() => {
    // Any click moves the focus here, unless it is in another field. If a key of the keypad kept the focus, the return
    // key would press it again.
    const takeFocus = (event: MouseEvent) => {
      if (!field.current || field.current.closest('[inert]') || isField(event.target as Element)) return;
      event.preventDefault();
      field.current.focus({ preventScroll: true });
    };
    document.addEventListener('mousedown', takeFocus);
    return () => document.removeEventListener('mousedown', takeFocus);
  }, []);
  return (
    <input
      ref={field}
      aria-label={label}
      autoComplete={autoComplete}
      data-first=""
      inputMode="none"
      onBlur={() => setIsReached(false)}
      // People who move the focus with the Tab key need to see where it is. For all others, the dots are enough.
      onKeyUp={({ key }) => key === 'Tab' && setIsReached(true)}
      onChange={stayEmpty}
      // A slow screen reader may overlook a field that is read-only, so it is writable. On phones it is read-only,
      // because the keyboard would open otherwise.
      readOnly={matchMedia('(pointer: coarse)').matches}
      style={{ ...unseen, outlineStyle: isReached ? 'solid' : 'none' }}
      type="password"
      value=""
    />
  );
}

const stayEmpty = () => {};

const unseen: CSSProperties = {
  position: 'absolute',
  inset: 0,
  boxSizing: 'border-box',
  width: '100%',
  border: 0,
  background: 'none',
  caretColor: 'transparent',
  pointerEvents: 'none',
};
