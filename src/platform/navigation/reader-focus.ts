/**
 * Moves the focus in steps, so that screen readers name the element that gets it.
 *
 * When the element with the focus disappears, a screen reader silently chooses a new place by itself. Often that is the
 * element that gets the focus next. Then the reader never names it, and takes the digits that are typed there for its
 * own commands, or says them aloud. So the focus reaches a field for a secret through an empty field, and the button of
 * an alert through the alert's text. A new dialog waits a moment for the focus. Other text fields get it at once, and so
 * does nearly everything else that was opened with the mouse.
 */
import { announce } from '#/platform/dialogs/toast';
import { frames } from '#/platform/headings';
import { isField, isTyped } from '#/platform/key-presses';
import { wasByHand } from './elements';
import { canScroll } from './scroll-keys';
import { lull } from './unread';

/**
 * The milliseconds that a step takes if nothing is read there. A screen reader needs them to follow, and people to see
 * where they are.
 */
const pause = 400;

/**
 * The milliseconds that an empty element stays in the page after its step. A busy screen reader may notice the step so
 * late. If the element had gone by then, the reader would lose its place again.
 */
const memory = 3000;

/**
 * The milliseconds for which a new dialog waits for the focus. If a dialog has it from the start, browsers often don't
 * tell screen readers, and nobody hears the dialog. They tell of every later change.
 */
const appearance = 150;

/** The field through which the focus passes. Text that is typed into it is neither said nor kept. */
let emptyField: HTMLInputElement;
let removal: ReturnType<typeof setTimeout> | undefined;
/** The element that has the focus while a new dialog waits for it. Screen readers say nothing there. */
let emptyPlace: HTMLElement;
/** The element that has the focus, or had it last. */
let before: Element | undefined;
/** The element that gets the focus after the current step, or `undefined` when no step is under way. */
let target: HTMLElement | undefined;
let timer: ReturnType<typeof setTimeout> | undefined;
/** `true` if people have used the keyboard in this window. */
let hasTyped = false;
let lastOfSecret = Number.NEGATIVE_INFINITY;

const isSecret = (element: Element | null) => element?.matches('[type="password"]') ?? false;
const isBusy = (element: Element) => element.ariaBusy === 'true';
const isGone = (element: Element) => !element.isConnected || element.closest('[inert]') !== null;

/**
 * Returns the milliseconds until the element may get keys; it may get them now if the number isn't above 0. People who
 * type a secret may not notice at once that it is complete, and their next digits would be said aloud, or become part
 * of an amount. People who come back to a text field go on typing there, so they only need the time to see it.
 */
const restOfSecret = (next: Element) => lastOfSecret + (isField(next) ? pause : lull) - performance.now();

/**
 * Returns the place where the focus stops on its way to the element, and for how long. Returns `undefined` if the focus
 * can go to the element now.
 */
function stepTo(element: HTMLElement): [place: HTMLElement, milliseconds: number] | undefined {
  const focused = document.activeElement;
  if (isSecret(element)) return focused === emptyField ? undefined : [emptyField, pause];
  if (isBusy(element)) return [emptyField, pause];
  const rest = restOfSecret(element);
  if (rest > 0) return [emptyField, rest];
  const frame = element.closest<HTMLElement>(frames);
  const isOnlyRead = element.tabIndex < 0 || frame?.matches('[data-alert]');
  // A list or text that scrolls has just got the focus for a key, which would have no effect elsewhere.
  if (!isOnlyRead || !frame || canScroll(element)) return undefined;
  if (focused === element && frame.role === 'dialog') return [emptyPlace, appearance];
  // A busy screen reader may get here after half a second, and doesn't read what has lost the focus by then.
  return frame !== element && frame !== focused ? [frame, lull] : undefined;
}

function lead(element: HTMLElement): void {
  const [place, milliseconds] = stepTo(element) ?? [element, 0];
  if (place === emptyField || place === emptyPlace) {
    clearTimeout(removal);
    // The empty element must be in the same screen or dialog. Otherwise a screen reader would say that people have left
    // it.
    const ground = element.closest(frames) ?? document.body;
    if (!ground.contains(place)) ground.prepend(place);
  }
  moveTo(place);
  if (place === element) return;
  target = element;
  // If people have moved the focus meanwhile, it stays there.
  timer = setTimeout(() => document.activeElement === place && lead(element), milliseconds);
}

function moveTo(element: HTMLElement): void {
  stop();
  before = element;
  element.focus({ preventScroll: true });
  if (element === emptyField) return;
  // Removes the empty elements, because people who read through the page don't need them.
  clearTimeout(removal);
  removal = setTimeout(() => {
    emptyField.remove();
    emptyPlace.remove();
  }, memory);
}

function stop(): void {
  clearTimeout(timer);
  target = undefined;
}

/** Lets a screen reader say what a new field asks for. */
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

function takeKey(event: KeyboardEvent): void {
  hasTyped = true;
  const isText = isTyped(event);
  if (isSecret(document.activeElement)) lastOfSecret = isText ? performance.now() : Number.NEGATIVE_INFINITY;
  // These keys are the beginning of the next secret.
  if (!target || (isBusy(target) && isText)) return;
  // The rest of a secret must reach no other element.
  if (document.activeElement === emptyField && !isSecret(target) && (isText || event.key === 'Enter')) {
    event.preventDefault();
    event.stopImmediatePropagation();
    return;
  }
  const next = target;
  moveTo(next);
  // The space bar presses a button when the key comes up, but only if the button had the focus before.
  if (event.key === ' ') document.addEventListener('keyup', () => next.click(), { once: true });
}

/**
 * Call it when a press leads to a question for a secret. People may type it before the question appears, so the focus
 * leaves the pressed control while that is busy.
 */
export function awaitSecret(): void {
  const pressed = document.activeElement;
  // The control becomes busy when it is drawn again.
  if (emptyField && !wasByHand() && pressed instanceof HTMLElement) setTimeout(() => isBusy(pressed) && lead(pressed));
}

/** Starts to guide the focus. Call it only once. */
export function followReaders(): void {
  // Screen readers on phones work in another way, and the keyboard of the phone would open too late.
  if (matchMedia('(pointer: coarse)').matches) return;
  emptyField = Object.assign(document.createElement('input'), {
    type: 'password',
    inputMode: 'none',
    tabIndex: -1,
    autocomplete: 'one-time-code',
    // Without a name, a screen reader would use the text beside the field as its name, and that text may be a secret.
    ariaLabel: '…',
  });
  emptyPlace = Object.assign(document.createElement('div'), { tabIndex: -1 });
  for (const place of [emptyField, emptyPlace]) {
    place.style.cssText = 'position: fixed; width: 0; border: 0; padding: 0; outline: none';
    // Hides this step from all other listeners.
    place.addEventListener('focusin', (event) => event.stopPropagation());
  }
  emptyField.addEventListener('beforeinput', (event) => event.preventDefault());

  document.addEventListener('focusin', ({ target: element }) => {
    // An empty layer only has the focus until its content is drawn.
    if (!(element instanceof HTMLElement) || element === before || element.matches('div:empty')) return;
    // Other code may give the element the focus while the steps to it are still under way.
    const wasLost = target !== undefined || (before !== undefined && isGone(before));
    stop();
    before = element;
    // People who use the mouse may use a screen reader, too, so they hear dialogs. A keypad takes digits wherever the
    // focus is, so it is always reached in steps once somebody has typed.
    const isKeypad = element.matches('[type="password"][inputmode="none"]');
    const isLed = !wasByHand() || element.matches('[data-alert] button, [role="dialog"]') || (hasTyped && isKeypad);
    if (!isLed || !wasLost) return;
    // People may have begun to type here, with one or two keys at once, so the focus stays.
    if (isField(element) && !isSecret(element) && restOfSecret(element) <= 0) tellOf(element);
    else lead(element);
  });
  document.addEventListener('keydown', takeKey, { capture: true });
  // The second half of a double click doesn't get this far.
  document.addEventListener('pointerdown', stop);
}
