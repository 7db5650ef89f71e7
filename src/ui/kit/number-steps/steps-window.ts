/**
 * Returns the steps that are drawn when there isn't enough room for all of them. The first one is the step before the
 * current one, or an earlier one if there would be free room at the end.
 */
export function stepsInWindow(length: number, current: number, room: number): number[] {
  const first = Math.max(Math.min(current - 1, length - room), 0);
  return Array.from({ length: Math.min(room, length - first) }, (_, position) => first + position);
}
