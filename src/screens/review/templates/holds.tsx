/**
 * Whatever has to be there before a transaction can be signed holds the slide back until it is.
 */
import { createContext, type ReactNode, useContext, useLayoutEffect, useRef, useState } from 'react';

const Hold = createContext<() => () => void>(() => () => {});

export function Holds({ setReady, children }: { setReady: (isReady: boolean) => void; children: ReactNode }) {
  const tell = useRef(setReady);
  tell.current = setReady;
  const [hold] = useState(() => {
    let held = 0;
    const change = (by: number) => {
      held += by;
      tell.current(held === 0);
    };
    return () => {
      change(1);
      return () => change(-1);
    };
  });
  return <Hold value={hold}>{children}</Hold>;
}

export function useHold(isHeld: boolean): void {
  const hold = useContext(Hold);
  // Before anything is painted, and so before anybody can slide.
  useLayoutEffect(() => (isHeld ? hold() : undefined), [hold, isHeld]);
}
