import { useEffect } from 'react';
import { AccessibilityInfo } from 'react-native';

/**
 * Has a screen reader say what has become of something, as soon as it is shown. Text that comes into the page together with
 * its own live region often stays unsaid. Without a text there is nothing to say yet.
 */
export function useAnnouncement(text?: string): void {
  useEffect(() => {
    if (text) AccessibilityInfo.announceForAccessibility(text);
  }, [text]);
}
