import { useEffect } from 'react';
import { AccessibilityInfo } from 'react-native';

/**
 * Has a screen reader say what has become of something, as soon as it is shown. Text that comes into the page together with
 * its own live region often stays unsaid. Without a text there is nothing to say yet. The same words are said again when they
 * are about something else.
 */
export function useAnnouncement(text?: string, subject?: unknown): void {
  // biome-ignore lint/correctness/useExhaustiveDependencies: what the words are about isn't part of them.
  useEffect(() => {
    if (text) AccessibilityInfo.announceForAccessibility(text);
  }, [text, subject]);
}
