/**
 * Tells when the on-screen keyboard opens and closes, and how much of the screen it covers.
 *
 * Only browsers that show the keyboard on top of the page report this. Other browsers move the page themselves; if the
 * app did so, too, everything would move twice. So there are no events in those browsers. There are none either in a
 * phone that is drawn inside a wide window, because only the outer page could ask for them.
 */
import EventEmitter from 'eventemitter3';
import { leaveField } from '#/platform/navigation/elements';

type KeyboardEventName = 'keyboardWillShow' | 'keyboardDidShow' | 'keyboardWillHide' | 'keyboardDidHide';
export type KeyboardEvent = { endCoordinates: { height: number; screenY: number }; duration: number };

type VirtualKeyboard = EventTarget & { overlaysContent: boolean; boundingRect: DOMRect };

const events = new EventEmitter<Record<KeyboardEventName, (event: KeyboardEvent) => void>>();
let height = 0;
let isWatched = false;

function handleChange(this: VirtualKeyboard): void {
  const wasVisible = height > 0;
  height = this.boundingRect.height;
  const event = { endCoordinates: { height, screenY: window.innerHeight - height }, duration: 0 };
  if (height > 0) {
    events.emit('keyboardWillShow', event);
    events.emit('keyboardDidShow', event);
  } else if (wasVisible) {
    events.emit('keyboardWillHide', event);
    events.emit('keyboardDidHide', event);
  }
}

function watch(): void {
  const keyboard = (navigator as Navigator & { virtualKeyboard?: VirtualKeyboard }).virtualKeyboard;
  if (isWatched || !keyboard || window.frameElement) return;
  isWatched = true;
  keyboard.overlaysContent = true;
  keyboard.addEventListener('geometrychange', handleChange);
}

export const Keyboard = {
  addListener(name: KeyboardEventName, listener: (event: KeyboardEvent) => void): { remove(): void } {
    watch();
    events.on(name, listener);
    return { remove: () => void events.off(name, listener) };
  },
  isVisible: () => height > 0,
  dismiss: () => void leaveField(),
};
