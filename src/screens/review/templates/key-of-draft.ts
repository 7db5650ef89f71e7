const keys = new WeakMap<object, number>();
let last = 0;

/** Another draft gets templates of its own: what was typed or found for one says nothing about the next. */
export function keyOfDraft(transaction: object): number {
  const key = keys.get(transaction) ?? ++last;
  keys.set(transaction, key);
  return key;
}
