import { useContext, useEffect } from 'react';
import { AccessibilityInfo } from 'react-native';
import { OwnScreen } from '#/platform/navigation/screen-view';
import { isInFront } from '#/platform/navigation/state';

/** Milliseconds to wait after each letter of a search, because screen readers read the typed letters first. */
const pause = 1000;

/**
 * Returns a function that lets screen readers read a text. It does nothing while something covers the screen, because
 * people would take the text for a part of what is in front.
 */
export function useAnnounce(): (text: string) => void {
  const screen = useContext(OwnScreen);
  return (text) => {
    if (screen && isInFront(screen.id)) AccessibilityInfo.announceForAccessibility(text);
  };
}

/**
 * Lets screen readers read `text` as soon as it is shown. A live region isn't enough, because its text often isn't read
 * if both appear together. A new `subject` repeats the same text.
 */
export function useAnnouncement(text?: string, subject?: unknown): void {
  const announce = useAnnounce();
  // biome-ignore lint/correctness/useExhaustiveDependencies: a new `subject` repeats the text.
  useEffect(() => {
    if (text) announce(text);
  }, [text, subject]);
}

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
