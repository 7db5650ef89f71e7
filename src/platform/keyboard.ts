/**
 * The on-screen keyboard: when it comes and goes, and how much of the screen it covers.
 *
 * Only browsers that can lay their keyboard over the page tell of it. The others move the page themselves, and an app
 * that made room as well would move everything twice; so there are no events in them. Nor are there in a phone that is
 * drawn in a wide window: only the page around it could ask for them.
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
