/**
 * How the focus arrives, for those who hear the page.
 *
 * A screen reader that has lost what had the focus looks for a place of its own, without a word. Often that is the very one
 * that gets the focus: then it is never named, and the reader keeps the keys that are typed into it. So the focus first steps
 * on an empty place beside it, from where everything is news. The first key that is typed meanwhile brings it along, unless
 * it still belongs to a secret or would answer an alert that nobody has heard.
 */
import { isField } from '#/platform/key-presses';

/** Milliseconds in which a reader follows the first step. It would skip that for a later one. */
const pause = 400;

/** Milliseconds until a busy reader has come to know of a step. */
const memory = 3000;

/** Milliseconds after the last digit until whoever types a secret has surely finished. */
const lull = 800;

/** They are read before their button: that is the first step, too. */
const alerts = '[data-alert]';

let emptyPlace: HTMLElement | undefined;
/** Whoever types on would hear a secret anywhere else. */
let secretPlace: HTMLElement;
let before: HTMLElement | undefined;
let waiting: HTMLElement | undefined;
let timer: ReturnType<typeof setTimeout> | undefined;
let removal: ReturnType<typeof setTimeout> | undefined;
/** Where the pointer came down, until a key is pressed. */
let pointedAt: Node | undefined;
let lastDigit = Number.NEGATIVE_INFINITY;
/** A reader has handed on a digit here that it could have kept. */
let safeField: HTMLElement | undefined;

const isSecret = (element?: HTMLElement) => element?.matches('[type="password"]') ?? false;
const isThere = (element: HTMLElement) => element.isConnected && !element.closest('[inert]');

/** In a dialog that has the focus itself, a reader may believe to be in the page around the phone. */
const isKnown = (element: HTMLElement) => isThere(element) && !element.matches('[role="dialog"]');

function createPlace<Tag extends 'em' | 'input'>(tag: Tag): HTMLElementTagNameMap[Tag] {
  const place = document.createElement(tag);
  place.tabIndex = -1;
  place.style.cssText = 'position: fixed; width: 0; border: 0; padding: 0; outline: none';
  // Nobody else needs to know.
  place.addEventListener('focusin', (event) => event.stopPropagation());
  return place;
}

/** A new one each time: a reader would look for what follows where the last one stood. */
function createEmptyPlace(): HTMLElement {
  emptyPlace?.remove();
  // Of an empty `div`, a reader says that it is clickable.
  emptyPlace = createPlace('em');
  return emptyPlace;
}

function moveTo(element: HTMLElement): void {
  before = element;
  element.focus({ preventScroll: true });
}

function stop(): HTMLElement | undefined {
  const element = waiting;
  clearTimeout(timer);
  waiting = undefined;
  return element;
}

function arrive(): HTMLElement | undefined {
  const element = stop();
  if (!element || !isThere(element) || !document.hasFocus()) return undefined;
  // Somebody has clicked into a page within this one, which tells nothing of it.
  if (document.activeElement?.matches('iframe')) return undefined;
  moveTo(element);
  // Whoever reads on has no use for it, and may be led back there. Gone at once, it would take the reader along.
  clearTimeout(removal);
  removal = setTimeout(
    () => {
      if (!waiting && !isSecret(before)) secretPlace.remove();
    },
    isSecret(element) ? memory : lull,
  );
  return element;
}

function arriveInSteps(element: HTMLElement): void {
  const alert = element.closest<HTMLElement>(alerts);
  // Whoever has typed a secret may not know yet that it is over. Anywhere else, each further digit would be spoken. Who comes
  // back to a field types on there at once, and an alert is read within the same time.
  const isOver = isSecret(before) && !isSecret(element) && !isField(element);
  const rest = isOver ? lastDigit + lull - (alert ? pause : 0) - performance.now() : 0;
  const isTyping = rest > 0;
  const place = isTyping || isSecret(element) ? secretPlace : createEmptyPlace();
  // Inside the same screen or dialog: the reader would say that it was left.
  if (element.matches('main, [role="dialog"]')) element.prepend(place);
  // A reader that hears of a change there takes it for the step, and stays as it was.
  else if (place.nextSibling !== element) element.before(place);
  moveTo((!isTyping && alert) || place);
  waiting = element;
  goOnAfter(Math.max(rest, pause));
}

function goOnAfter(milliseconds: number): void {
  clearTimeout(timer);
  timer = setTimeout(() => {
    const alert = waiting?.closest(alerts);
    if (waiting && alert && document.activeElement === secretPlace) arriveInSteps(waiting);
    else arrive();
  }, milliseconds);
}

/** Keys that end what is typed, or answer a question. */
const answers = ['Enter', ' ', 'Tab'];

const isTyped = ({ key, ctrlKey, metaKey, altKey }: KeyboardEvent): boolean =>
  !(ctrlKey || metaKey || altKey) && (key.length === 1 || key === 'Backspace');

/** What is left of a secret, and answers to an alert that nobody has heard. It reaches nobody. */
function isTooEarly(event: KeyboardEvent): boolean {
  if (!waiting) return false;
  const isRest = document.activeElement === secretPlace && !isSecret(waiting);
  if (isRest && (isTyped(event) || event.key === 'Enter')) return true;
  return answers.includes(event.key) && waiting.closest(alerts) !== null;
}

function takeKey(event: KeyboardEvent): void {
  pointedAt = undefined;
  if (event.repeat) {
    // It was meant for what was there before: held too long, it would answer the alert that it led to.
    if (event.key === 'Enter' && !isField(document.activeElement)) event.preventDefault();
    return;
  }
  const isAnswer = answers.includes(event.key);
  if (isAnswer) lastDigit = Number.NEGATIVE_INFINITY;
  else if (isTyped(event)) lastDigit = performance.now();
  if (isTooEarly(event)) {
    event.preventDefault();
    event.stopImmediatePropagation();
    if (document.activeElement === secretPlace) goOnAfter(isAnswer ? 0 : lull);
    return;
  }
  const element = arrive();
  if (!element) {
    winReader(event);
    return;
  }
  // The browser brings a letter there, but tells the empty place of the key.
  event.stopImmediatePropagation();
  if (!element.dispatchEvent(new KeyboardEvent(event.type, event))) event.preventDefault();
}

/**
 * A reader may still read the page: after a shortcut whose letter was let go last, it takes 1 to 6 for keys of its own, and says
 * them. Any other key has it take up what gets the focus next.
 */
function winReader(event: KeyboardEvent): void {
  const field = before;
  if (!field || field === safeField || !isSecret(field) || isField(field) || !isTyped(event)) return;
  if (/[1-6]/.test(event.key)) safeField = field;
  else arriveInSteps(field);
}

/** Called once. */
export function followArrivals(): void {
  // Phones have readers of another kind, and a keyboard that would come too late.
  if (matchMedia('(pointer: coarse)').matches) return;
  secretPlace = Object.assign(createPlace('input'), {
    type: 'password',
    inputMode: 'none',
    autocomplete: 'one-time-code',
    // Without a name, a reader would take the text beside it for one, and that may be a secret.
    ariaLabel: '…',
  });
  secretPlace.addEventListener('beforeinput', (event) => event.preventDefault());
  // A page that has just loaded would be read from top to bottom, and no field gets a key meanwhile. One whose address names
  // a place in it isn't.
  if (window === window.top && !location.hash) history.replaceState(history.state, '', '#app');
  document.addEventListener('focusin', ({ target }) => {
    // A page within this one follows its own arrivals.
    if (!(target instanceof HTMLElement) || target === before || target.matches('iframe')) return;
    const isOnTheWay = stop() !== undefined;
    // Whoever points sees. A secret is typed by ear all the same, unless the very field was pressed.
    const isSeen = pointedAt && (!isSecret(target) || target.contains(pointedAt));
    if (isSeen || (before && isKnown(before) && !isOnTheWay)) before = target;
    else arriveInSteps(target);
  });
  // From another page or the browser's own keys, a reader follows without a word.
  window.addEventListener('focus', () => {
    before = undefined;
    safeField = undefined;
  });
  document.addEventListener('keydown', takeKey, { capture: true });
  document.addEventListener(
    'pointerdown',
    ({ target }) => {
      pointedAt = target as Node;
      stop();
    },
    { capture: true },
  );
}
