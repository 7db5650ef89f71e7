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
 * if both appear together. A new `subject` repeats the same text. `wait` is the time before it, in milliseconds.
 */
export function useAnnouncement(text?: string, subject?: unknown, wait = 0): void {
  const announce = useAnnounce();
  // biome-ignore lint/correctness/useExhaustiveDependencies: a new `subject` repeats the text.
  useEffect(() => {
    if (!text) return undefined;
    if (!wait) return announce(text);
    const timer = setTimeout(() => announce(text), wait);
    return () => clearTimeout(timer);
  }, [text, subject]);
}

/** Does the same for the result of a search, when people have stopped typing. */
export const useSearchAnnouncement = (text: string | undefined, search: unknown): void =>
  useAnnouncement(text, search, pause);
