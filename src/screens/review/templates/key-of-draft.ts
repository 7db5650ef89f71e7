const keys = new WeakMap<object, number>();
let last = 0;

/**
 * Returns a React key for each draft. With it, each draft gets new templates, and nothing that was typed or loaded for
 * one is used for the next.
 */
export function keyOfDraft(transaction: object): number {
  const key = keys.get(transaction) ?? ++last;
  keys.set(transaction, key);
  return key;
}
