import { useEffect } from 'react';
import { AccessibilityInfo } from 'react-native';

/** Milliseconds. Whoever types hears the letters until then. */
const pause = 1000;

/** Has a screen reader say what a search has come to, as soon as nothing more is typed. Without a text there is nothing to say. */
export function useSearchAnnouncement(text: string | undefined, search: unknown): void {
  // biome-ignore lint/correctness/useExhaustiveDependencies: each letter begins the pause anew.
  useEffect(() => {
    if (!text) return undefined;
    const timer = setTimeout(() => AccessibilityInfo.announceForAccessibility(text), pause);
    return () => clearTimeout(timer);
  }, [text, search]);
}
