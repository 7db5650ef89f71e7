/**
 * The steps that are drawn when a flow has more of them than fit: the one before the current step comes first, and the
 * window stays as full as it can be.
 */
export function stepsInWindow(length: number, current: number, room: number): number[] {
  const first = Math.max(Math.min(current - 1, length - room), 0);
  return Array.from({ length: Math.min(room, length - first) }, (_, position) => first + position);
}
