/**
 * Whether a screen reader is on. A browser doesn't tell: someone who moves with the Tab key needs the same forms of the
 * controls, since a drag can't be done by key.
 */
import type { AccessibilityChangeEventName } from 'react-native';
import { AccessibilityInfo as WebAccessibilityInfo } from 'react-native-web';

type Listener = (enabled: boolean) => void;

let enabled = false;
const listeners = new Set<Listener>();

export function setScreenReader(on: boolean): void {
  if (on === enabled) return;
  enabled = on;
  for (const listener of [...listeners]) listener(on);
}

if (typeof window !== 'undefined') {
  window.addEventListener('keydown', (event) => event.key === 'Tab' && setScreenReader(true), true);
}

export const AccessibilityInfo = {
  ...WebAccessibilityInfo,
  isScreenReaderEnabled: async () => enabled,
  addEventListener(name: AccessibilityChangeEventName, listener: Listener) {
    if (name !== 'screenReaderChanged') return WebAccessibilityInfo.addEventListener(name, listener);
    listeners.add(listener);
    return { remove: () => void listeners.delete(listener) };
  },
};
