/**
 * Nothing is signed unread: whatever draws members of the transaction says which, and what is left over is drawn as well.
 */
import { createContext, type ReactNode, useCallback, useContext, useLayoutEffect, useState } from 'react';

type Names = readonly string[];

const Tell = createContext<(names: Names) => () => void>(() => () => {});
const Told = createContext<Names | undefined>(undefined);

export function Tellers({ children }: { children: ReactNode }) {
  const [lists, setLists] = useState<Names[]>();
  const tell = useCallback((names: Names) => {
    setLists((others = []) => [...others, names]);
    return () => setLists((all = []) => all.filter((each) => each !== names));
  }, []);
  // Runs after all that is below has spoken.
  useLayoutEffect(() => setLists((all = []) => all), []);
  return (
    <Tell value={tell}>
      <Told value={lists?.flat()}>{children}</Told>
    </Tell>
  );
}

/** For whatever lets people read these members. */
export function useTelling(names: Names): void {
  const tell = useContext(Tell);
  // Of a type that the app doesn't know, a name may be any text.
  const text = JSON.stringify(names);
  useLayoutEffect(() => (text === '[]' ? undefined : tell(JSON.parse(text))), [tell, text]);
}

/** Nothing as long as nobody has been drawn. */
export const useTold = (): Names | undefined => useContext(Told);
