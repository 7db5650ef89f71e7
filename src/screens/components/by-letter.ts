/**
 * Groups the items of a list by the first letter of their names. Capital letters come before small ones.
 */
import { splitLetters } from '#/base/strings';

export interface LetterSection<Item> {
  title: string;
  data: Item[];
}

const compare = (one: string, other: string): number => (one < other ? -1 : Number(one > other));

/** Leaves out items without a name. */
export function byLetter<Item>(items: readonly Item[], nameOf: (item: Item) => string): LetterSection<Item>[] {
  const sections = new Map<string, Item[]>();
  for (const item of items.toSorted((one, other) => compare(nameOf(one), nameOf(other)))) {
    const [letter] = splitLetters(nameOf(item));
    if (!letter) continue;
    const title = letter.toUpperCase();
    const data = sections.get(title);
    if (data) data.push(item);
    else sections.set(title, [item]);
  }
  return [...sections].map(([title, data]) => ({ title, data })).sort((one, other) => compare(one.title, other.title));
}
