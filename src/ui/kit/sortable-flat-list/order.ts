/**
 * Where rows stand while one of them is being dragged.
 */

/** The place, counted from 0, that a row belongs to when its upper edge is at `top`. */
export function placeAt(top: number, pitch: number, count: number): number {
  return Math.min(Math.max(Math.round(top / pitch), 0), count - 1);
}

/** The place of any row while the row `from` is held over the place `to`. */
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
