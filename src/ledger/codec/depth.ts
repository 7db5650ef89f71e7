/**
 * Limits how deeply objects may be nested. Ledgers accept 10 levels; anything deeper than this limit is an attempt to
 * exhaust the stack.
 */
const maxDepth = 32;

export function checkDepth(depth: number): void {
  if (depth > maxDepth) throw new Error('The object is nested too deeply.');
}
