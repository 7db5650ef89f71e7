import { useEffect } from 'react';
import { AccessibilityInfo } from 'react-native';

/**
 * Lets screen readers read `text` as soon as it is shown. A live region isn't enough, because its text often isn't read
 * if both appear together. A new `subject` repeats the same text.
 */
export function useAnnouncement(text?: string, subject?: unknown): void {
  // biome-ignore lint/correctness/useExhaustiveDependencies: a new `subject` repeats the text.
  useEffect(() => {
    if (text) AccessibilityInfo.announceForAccessibility(text);
  }, [text, subject]);
}
