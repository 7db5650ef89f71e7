/**
 * A search that forgives wrong letters.
 */
import Fuse, { type IFuseOptions } from 'fuse.js';
import { type Names, searchable } from './search';

export type Fuzziness = Pick<IFuseOptions<unknown>, 'threshold' | 'ignoreLocation' | 'minMatchCharLength'>;

/** The items, in their order, in whose names the text stands with no more wrong letters than allowed. */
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
