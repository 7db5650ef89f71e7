/**
 * Holds back the slide while anything that the signature needs is missing. Each component reports that with `useHold`.
 */
import { createContext, type ReactNode, useContext, useLayoutEffect, useMemo } from 'react';

const Hold = createContext<() => () => void>(() => () => {});

export function Holds({ setReady, children }: { setReady: (isReady: boolean) => void; children: ReactNode }) {
  const hold = useMemo(() => {
    let held = 0;
    const change = (by: number) => {
      held += by;
      setReady(held === 0);
    };
    return () => {
      change(1);
      return () => change(-1);
    };
  }, [setReady]);
  return <Hold value={hold}>{children}</Hold>;
}

export function useHold(isHeld: boolean): void {
  const hold = useContext(Hold);
  // A layout effect runs before the first paint, so nobody can slide too early.
  useLayoutEffect(() => (isHeld ? hold() : undefined), [hold, isHeld]);
}
