/**
 * Collects which members of the transaction are on the screen. The others are shown, too, so that people never sign a
 * member that they can't read.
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
  // The effects of children run first, so all of them have reported by now. If there are none, the list becomes empty.
  useLayoutEffect(() => setLists((all = []) => all), []);
  return (
    <Tell value={tell}>
      <Told value={lists?.flat()}>{children}</Told>
    </Tell>
  );
}

/** Reports that the calling component shows these members. */
export function useTelling(names: Names): void {
  const tell = useContext(Tell);
  // JSON, because the names in an unknown type of transaction may be any text.
  const text = JSON.stringify(names);
  useLayoutEffect(() => (text === '[]' ? undefined : tell(JSON.parse(text))), [tell, text]);
}

/** Returns the members that are on the screen, or `undefined` before the first drawing has finished. */
export const useTold = (): Names | undefined => useContext(Told);
