/**
 * A search that accepts typing errors.
 */
import Fuse, { type IFuseOptions } from 'fuse.js';
import { type Names, searchableForms } from './search';

export type Fuzziness = Pick<IFuseOptions<unknown>, 'threshold' | 'ignoreLocation' | 'minMatchCharLength'>;

/** For names that people remember or hear. Three in ten typed letters may be wrong, and the text may stand anywhere. */
const tolerant: Fuzziness = { threshold: 0.3, ignoreLocation: true };

/**
 * Returns the items whose names contain the text with no more wrong letters than allowed. Their order stays the same.
 */
export function findRoughly<Item>(
  items: readonly Item[],
  text: string,
  namesOf: (item: Item) => Names,
  fuzziness = tolerant,
): Item[] {
  const records = items.map((item) => ({
    item,
    names: namesOf(item).flatMap((name) => (name === undefined ? [] : [...searchableForms(String(name))])),
  }));
  const fuse = new Fuse(records, { keys: ['names'], shouldSort: false, ...fuzziness });
  const found = new Set([...searchableForms(text)].flatMap((form) => fuse.search(form).map(({ item }) => item)));
  return records.filter((record) => found.has(record)).map(({ item }) => item);
}
