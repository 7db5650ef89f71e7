/**
 * Has the focus while a keypad that the app draws is in use. A screen reader hands digits on only to a field, and keeps to
 * itself what goes into a hidden one. This one stays empty, so that no browser finds anything to save.
 */
import { type CSSProperties, useEffect, useLayoutEffect, useRef, useState } from 'react';
import { isField } from './key-presses';
import { beginWith } from './navigation/elements';
import { useSecretField } from './secret-field';

/** It lies over what shows how many keys came. The label tells what is asked for. */
export function KeyField({ label }: { label: string }) {
  const field = useRef<HTMLInputElement>(null);
  const autoComplete = useSecretField(field, true);
  const [isReached, setIsReached] = useState(false);
  useLayoutEffect(() => {
    if (field.current) beginWith(field.current);
  }, []);
  useEffect(() => {
    // Wherever the mouse comes down, unless in another field. On a key of the keypad, the return key would press that again.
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
      // Whoever moves by this key has to see where it led. To all others the dots say enough.
      onKeyUp={({ key }) => key === 'Tab' && setIsReached(true)}
      onChange={stayEmpty}
      // A busy screen reader misses a field that can't be written into. A phone might bring up its keyboard for any other.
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
