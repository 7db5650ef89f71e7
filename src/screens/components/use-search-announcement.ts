import { useEffect } from 'react';
import { AccessibilityInfo } from 'react-native';

/** Milliseconds to wait after each letter, because screen readers read the typed letters first. */
const pause = 1000;

/**
 * Lets screen readers read the result of a search when people have stopped typing. If `text` is `undefined`, nothing is
 * read.
 */
export function useSearchAnnouncement(text: string | undefined, search: unknown): void {
  // biome-ignore lint/correctness/useExhaustiveDependencies: each letter starts the pause again.
  useEffect(() => {
    if (!text) return undefined;
    const timer = setTimeout(() => AccessibilityInfo.announceForAccessibility(text), pause);
    return () => clearTimeout(timer);
  }, [text, search]);
}
