/**
 * Changes of the backend and the ledger that end with the test, however it ends.
 */
import { onTestFinished } from 'vitest';

export function setForTest<Thing extends object>(thing: Thing, changes: Partial<Thing>): void {
  const before = Object.fromEntries(Object.keys(changes).map((name) => [name, thing[name as keyof Thing]]));
  onTestFinished(() => void Object.assign(thing, before));
  Object.assign(thing, changes);
}
