/**
 * A search that accepts typing errors.
 */
import Fuse, { type IFuseOptions } from 'fuse.js';
import { type Names, searchable } from './search';

export type Fuzziness = Pick<IFuseOptions<unknown>, 'threshold' | 'ignoreLocation' | 'minMatchCharLength'>;

/**
 * Returns the items whose names contain the text with no more wrong letters than allowed. Their order stays the same.
 */
export function findRoughly<Item>(
  items: readonly Item[],
  text: string,
  namesOf: (item: Item) => Names,
  fuzziness: Fuzziness = {},
): Item[] {
  const records = items.map((item) => ({
    item,
    names: namesOf(item).flatMap((name) => (name === undefined ? [] : searchable(String(name)))),
  }));
  const fuse = new Fuse(records, { keys: ['names'], shouldSort: false, ...fuzziness });
  return fuse.search(searchable(text)).map((found) => found.item.item);
}
