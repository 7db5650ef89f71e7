/**
 * The phone's keys and switches. In a wide window the app runs in a frame, and these controls are in the page around
 * it.
 */
import { isField } from '#/platform/key-presses';

const backEvent = 'kelvo:back';
const linkEvent = 'kelvo:open-link';
/** An attribute of the frame. An app that starts later can still read it. */
const screenReader = 'data-screen-reader';

const send = (screen: HTMLIFrameElement, name: string, detail?: string) =>
  screen.contentWindow?.dispatchEvent(new CustomEvent(name, { detail }));

export const pressBack = (screen: HTMLIFrameElement) => send(screen, backEvent);
export const openLink = (screen: HTMLIFrameElement, link: string) => send(screen, linkEvent, link);
export const switchScreenReader = (screen: HTMLIFrameElement, on: boolean) => screen.toggleAttribute(screenReader, on);

interface Receiver {
  onBack: () => void;
  onLink: (link: string) => void;
  onScreenReader: (on: boolean) => void;
}

/** Listens to the controls. This is the side of the app; the functions above are for the page around it. */
export function followControls({ onBack, onLink, onScreenReader }: Receiver): void {
  window.addEventListener(backEvent, onBack);
  window.addEventListener(linkEvent, (event) => onLink((event as CustomEvent<string>).detail));

  const screen = window.frameElement;
  if (!screen) return;
  const look = () => onScreenReader(screen.hasAttribute(screenReader));
  new MutationObserver(look).observe(screen, { attributeFilter: [screenReader] });
  look();
}

/**
 * Returns `true` if keys that are typed now are meant for the app. They aren't while people are in another window, or
 * type into the page around the phone.
 */
export function hasKeyboard(): boolean {
  const screen = window.frameElement;
  if (!screen) return document.hasFocus();
  return screen.ownerDocument.hasFocus() && isAddressed(screen);
}

/** Returns `true` if no control in the page around the phone has the focus. */
function isAddressed(screen: Element): boolean {
  const { activeElement, body } = screen.ownerDocument;
  return activeElement === screen || activeElement === body;
}

/**
 * Gives the keyboard back to the app when a web page that had it is gone. Otherwise keys would have no effect, or reach
 * the page around the phone.
 */
export function regainKeyboard(): void {
  const screen = window.frameElement;
  if (!screen || isAddressed(screen)) window.focus();
}

/**
 * Takes the keyboard from the controls beside the phone when the app asks for a secret, because a screen reader would
 * say the typed keys there. Does nothing if people have begun to type into a field there.
 */
export function takeKeyboard(): void {
  const screen = window.frameElement as HTMLElement | null;
  if (!screen || isAddressed(screen)) return;
  const focused = screen.ownerDocument.activeElement;
  const isInUse = isField(focused) && (focused as HTMLInputElement).value !== '';
  if (!isInUse) screen.focus({ preventScroll: true });
}
