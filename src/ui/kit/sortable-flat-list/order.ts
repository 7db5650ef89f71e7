/**
 * Calculates the places of the rows while people drag one of them.
 */

/**
 * Returns the place of a row whose upper edge is at `top`. Places are counted from 0. `pitch` is the distance from one
 * row to the next.
 */
export function placeAt(top: number, pitch: number, count: number): number {
  return Math.min(Math.max(Math.round(top / pitch), 0), count - 1);
}

/** Returns the place at which a row is shown while the row `from` is held above the place `to`. */
export function shiftedPlace(index: number, from: number, to: number): number {
  if (index === from) return to;
  if (from < index && index <= to) return index - 1;
  if (to <= index && index < from) return index + 1;
  return index;
}

export function reordered<Item>(items: ArrayLike<Item>, from: number, to: number): Item[] {
  const order = Array.from(items);
  order.splice(to, 0, ...order.splice(from, 1));
  return order;
}
