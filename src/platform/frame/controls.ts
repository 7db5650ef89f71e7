/**
 * The phone's keys and switches. They stand beside the screen, in the page around the app's own.
 */
import { isField } from '#/platform/key-presses';

const backEvent = 'kelvo:back';
const linkEvent = 'kelvo:open-link';
/** An attribute of the screen's frame: it also holds for an app that starts later. */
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

/** The app's side. */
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
 * Whether keys that are typed now are meant for the app. They aren't while its user is in another window, or types into the
 * page around the phone.
 */
export function hasKeyboard(): boolean {
  const screen = window.frameElement;
  if (!screen) return document.hasFocus();
  return screen.ownerDocument.hasFocus() && isAddressed(screen);
}

/** Nobody types into the page around the phone. */
function isAddressed(screen: Element): boolean {
  const { activeElement, body } = screen.ownerDocument;
  return activeElement === screen || activeElement === body;
}

/** For when a page that had the focus is gone: otherwise the keys would go nowhere, or to the page around the phone. */
export function regainKeyboard(): void {
  const screen = window.frameElement;
  if (!screen || isAddressed(screen)) window.focus();
}

/** For what asks for a secret: beside the phone it would be spoken. Whoever has begun to type into a field there goes on. */
export function takeKeyboard(): void {
  const screen = window.frameElement as HTMLElement | null;
  if (!screen || isAddressed(screen)) return;
  const focused = screen.ownerDocument.activeElement;
  const isInUse = isField(focused) && (focused as HTMLInputElement).value !== '';
  if (!isInUse) screen.focus({ preventScroll: true });
}
