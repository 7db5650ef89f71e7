/**
 * Tells the app whether a screen reader is on. A browser doesn't know that. People who use the Tab key count as well:
 * they need the same forms of the controls, because they can't drag anything by key.
 */
import type { AccessibilityChangeEventName } from 'react-native';
import { AccessibilityInfo as WebAccessibilityInfo } from 'react-native-web';
import { announce } from '#/platform/dialogs/toast';

type Listener = (enabled: boolean) => void;

/**
 * `isSwitchedOn` is the switch beside the phone. `movesByKey` is `true` from a press of the Tab key until the next
 * press of the mouse.
 */
const reasons = { isSwitchedOn: false, movesByKey: false };
const isEnabled = () => reasons.isSwitchedOn || reasons.movesByKey;
const listeners = new Set<Listener>();

function change(reason: keyof typeof reasons, on: boolean): void {
  const before = isEnabled();
  reasons[reason] = on;
  if (isEnabled() === before) return;
  for (const listener of [...listeners]) listener(!before);
}

export const setScreenReader = (on: boolean): void => change('isSwitchedOn', on);

if (typeof window !== 'undefined') {
  window.addEventListener('keydown', (event) => event.key === 'Tab' && change('movesByKey', true), true);
  const endWithClick = ({ pointerType }: PointerEvent) => {
    // Waits until the pressed control has handled the press.
    if (pointerType === 'mouse') setTimeout(() => change('movesByKey', false));
  };
  window.addEventListener('pointerup', endWithClick, true);
}

export const AccessibilityInfo = {
  ...WebAccessibilityInfo,
  announceForAccessibility: announce,
  isScreenReaderEnabled: async () => isEnabled(),
  addEventListener(name: AccessibilityChangeEventName, listener: Listener) {
    if (name !== 'screenReaderChanged') return WebAccessibilityInfo.addEventListener(name, listener);
    listeners.add(listener);
    return { remove: () => void listeners.delete(listener) };
  },
};
