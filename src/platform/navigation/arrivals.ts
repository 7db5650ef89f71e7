/**
 * How the focus arrives, for those who hear the page.
 *
 * A screen reader whose place has gone looks for another one by itself, without a word. Often that is the very one that gets
 * the focus: then it is never named, and the digits that are typed there are taken for keys of the reader, and said. So the
 * focus gets to a field for a secret by way of an empty one, and to the button of an alert by way of its text. Fields for other
 * texts get it at once, and so does nearly everything that the mouse has opened.
 */
import { announce } from '#/platform/dialogs/toast';
import { isField, isTyped } from '#/platform/key-presses';

/** Milliseconds in which a reader follows a step, and people see one. */
const pause = 400;

/** Milliseconds after the last key until whoever types a secret has surely finished. */
const lull = 800;

/** Milliseconds until a busy reader has come to know of a step. Gone before, it would take the reader along. */
const memory = 3000;

/** What is typed into it is neither said nor kept. */
let emptyField: HTMLInputElement;
let removal: ReturnType<typeof setTimeout> | undefined;
/** Had the focus last. */
let before: Element | undefined;
/** Is to have it next. */
let target: HTMLElement | undefined;
let timer: ReturnType<typeof setTimeout> | undefined;
/** The last thing that was pressed was a key. */
let isByKey = false;
/** Somebody has used the keyboard in this window. */
let hasTyped = false;
let lastOfSecret = Number.NEGATIVE_INFINITY;

const frames = 'main, [role="dialog"]';
const isSecret = (element: Element | null) => element?.matches('[type="password"]') ?? false;
const isGone = (element: Element) => !element.isConnected || element.closest('[inert]') !== null;

/**
 * Milliseconds until the element may have the keys. Whoever types a secret may not know yet that it is complete: each further
 * digit would be said, or become part of an amount. Whoever comes back to a field goes on there, but has to see it first.
 */
const restOfSecret = (next: Element) => lastOfSecret + (isField(next) ? pause : lull) - performance.now();

/** Where the focus goes before it gets to the element, and for how long. */
function stepTo(element: HTMLElement): [place: HTMLElement, milliseconds: number] | undefined {
  const focused = document.activeElement;
  if (isSecret(element)) return focused === emptyField ? undefined : [emptyField, pause];
  const rest = restOfSecret(element);
  if (rest > 0) return [emptyField, rest];
  const frame = element.closest<HTMLElement>(frames);
  const isOnlyRead = element.tabIndex < 0 || frame?.matches('[data-alert]');
  return isOnlyRead && frame && frame !== element && frame !== focused ? [frame, pause] : undefined;
}

function lead(element: HTMLElement): void {
  const [place, milliseconds] = stepTo(element) ?? [element, 0];
  if (place === emptyField) {
    clearTimeout(removal);
    // Inside the same screen or dialog: a reader would say that it was left.
    const ground = element.closest(frames) ?? document.body;
    if (!ground.contains(emptyField)) ground.prepend(emptyField);
  }
  moveTo(place);
  if (place === element) return;
  target = element;
  // Whoever has gone elsewhere meanwhile stays there.
  timer = setTimeout(() => document.activeElement === place && lead(element), milliseconds);
}

function moveTo(element: HTMLElement): void {
  stop();
  before = element;
  element.focus({ preventScroll: true });
  if (element === emptyField) return;
  // Whoever reads on has no use for it.
  clearTimeout(removal);
  removal = setTimeout(() => emptyField.remove(), memory);
}

function stop(): void {
  clearTimeout(timer);
  target = undefined;
}

/** Says what a new field asks for. */
function tellOf(field: HTMLElement): void {
  if (!field.closest('[data-first], [data-alert]')) return;
  const name = [field.closest(frames), field].map((element) => textOf(element, 'aria-labelledby')).join(' ');
  announce(`${name} ${textOf(field, 'aria-describedby')}`);
}

const textOf = (element: Element | null, relation: 'aria-labelledby' | 'aria-describedby'): string =>
  (element?.getAttribute(relation) ?? '')
    .split(' ')
    .map((id) => document.getElementById(id)?.textContent ?? '')
    .join(' ');

/** What is left of a secret, and what would answer an alert that nobody has read. It reaches nobody. */
function isTooEarly(event: KeyboardEvent, next: Element): boolean {
  if (isSecret(next)) return false;
  const isReturn = event.key === 'Enter';
  if (document.activeElement === emptyField) return isReturn || isTyped(event);
  return (isReturn || event.key === ' ') && next.closest('[data-alert]') !== null;
}

function takeKey(event: KeyboardEvent): void {
  isByKey = true;
  hasTyped = true;
  if (isSecret(document.activeElement)) lastOfSecret = isTyped(event) ? performance.now() : Number.NEGATIVE_INFINITY;
  if (!target) return;
  if (isTooEarly(event, target)) {
    event.preventDefault();
    event.stopImmediatePropagation();
    lead(target);
  } else moveTo(target);
}

/** Called once. */
export function followArrivals(): void {
  // Phones have readers of another kind, and a keyboard that would come too late.
  if (matchMedia('(pointer: coarse)').matches) return;
  emptyField = Object.assign(document.createElement('input'), {
    type: 'password',
    inputMode: 'none',
    tabIndex: -1,
    autocomplete: 'one-time-code',
    // Without a name, a reader would take the text beside it for one, and that may be a secret.
    ariaLabel: '…',
  });
  emptyField.style.cssText = 'position: fixed; width: 0; border: 0; padding: 0; outline: none';
  // Nobody else needs to know.
  emptyField.addEventListener('focusin', (event) => event.stopPropagation());
  emptyField.addEventListener('beforeinput', (event) => event.preventDefault());

  document.addEventListener('focusin', ({ target: element }) => {
    if (!(element instanceof HTMLElement) || element === before) return;
    // Somebody else may give it the focus as well, while it is on the way.
    const wasLost = target !== undefined || (before !== undefined && isGone(before));
    stop();
    before = element;
    // Who points may hear the page as well, and a keypad takes its digits wherever the focus is.
    const isLed = isByKey || (hasTyped && element.matches('[type="password"][inputmode="none"]'));
    if (!isLed || !wasLost) return;
    // What is typed there, a key or two together, has begun already.
    if (isField(element) && !isSecret(element) && restOfSecret(element) <= 0) tellOf(element);
    else lead(element);
  });
  document.addEventListener('keydown', takeKey, { capture: true });
  document.addEventListener(
    'pointerdown',
    () => {
      isByKey = false;
      stop();
    },
    { capture: true },
  );
}
