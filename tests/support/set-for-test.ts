/**
 * Changes the backend or the ledger for one test. The old values come back when the test ends, even if it fails.
 */
import { onTestFinished } from 'vitest';

export function setForTest<Thing extends object>(thing: Thing, changes: Partial<Thing>): void {
  const before = Object.fromEntries(Object.keys(changes).map((name) => [name, thing[name as keyof Thing]]));
  onTestFinished(() => void Object.assign(thing, before));
  Object.assign(thing, changes);
}
