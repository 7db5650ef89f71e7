import { useEffect } from 'react';
import { useAnnounce } from './use-announcement';

/** Milliseconds to wait after each letter, because screen readers read the typed letters first. */
const pause = 1000;

/**
 * Lets screen readers read the result of a search when people have stopped typing. If `text` is `undefined`, nothing is
 * read.
 */
export function useSearchAnnouncement(text: string | undefined, search: unknown): void {
  const announce = useAnnounce();
  // biome-ignore lint/correctness/useExhaustiveDependencies: each letter starts the pause again.
  useEffect(() => {
    if (!text) return undefined;
    const timer = setTimeout(() => announce(text), pause);
    return () => clearTimeout(timer);
  }, [text, search]);
}
