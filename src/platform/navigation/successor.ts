/**
 * Finds the element that gets the focus when the element that had it has been removed, for example a button that
 * disappears by its own press.
 */
import { isField } from '#/platform/key-presses';

/** Matches everything that people can reach with the Tab key. Some elements are taken out of that order. */
export const focusable = 'button, input, a[href], [tabindex="0"]';

/** Phones open the keyboard for each field that gets the focus, so people must press the field themselves. */
const isOffered = (element: HTMLElement) =>
  element.tabIndex >= 0 &&
  element.checkVisibility({ visibilityProperty: true }) &&
  !element.closest('[inert]') &&
  !(isField(element) && matchMedia('(pointer: coarse)').matches);

/** Returns the place in the page from which the element was removed, and what is in front of it there. */
function gapOf(removed: Node, records: MutationRecord[]): { place: HTMLElement; before: Node | null } | undefined {
  const record = records.findLast(({ removedNodes }) => [...removedNodes].some((node) => node.contains(removed)));
  if (!(record?.target instanceof HTMLElement)) return undefined;
  const { target, previousSibling } = record;
  // The place may have been removed, too.
  return target.isConnected ? { place: target, before: previousSibling } : gapOf(target, records);
}

/**
 * Returns the control that has taken the place of the removed element or comes after it, or else the field before it, to
 * which a button may have belonged. Without these, returns the place itself: people who press the return key again must
 * not go back by accident. Returns `undefined` if the place isn't in the screen: a dialog that closes has no successor.
 */
export function successorOf(removed: Element, records: MutationRecord[], screen: Element): HTMLElement | undefined {
  const { place, before } = gapOf(removed, records) ?? {};
  if (!place || !screen.contains(place)) return undefined;
  const controls = [...place.querySelectorAll<HTMLElement>(focusable)].filter(isOffered);
  const isAfter = (control: HTMLElement) =>
    !before?.isConnected ||
    (!before.contains(control) && before.compareDocumentPosition(control) === Node.DOCUMENT_POSITION_FOLLOWING);
  return controls.find(isAfter) ?? controls.findLast(isField) ?? place;
}
