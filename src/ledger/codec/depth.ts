/**
 * How deep objects may lie in each other. Ledgers take 10 levels: more than this is no transaction but an attempt to
 * exhaust the stack.
 */
const maxDepth = 32;

export function checkDepth(depth: number): void {
  if (depth > maxDepth) throw new Error('The object is nested too deeply.');
}
