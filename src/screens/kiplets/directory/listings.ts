/**
 * Sorts the Kiplets into the lists that the directory shows.
 */
import { findRoughly } from '#/base/fuzzy-search';
import { Localize } from '#/base/localize';
import { searchable } from '#/base/search';
import { byLetter } from '#/screens/components/by-letter';
import type { KipletListing, KipletStore } from '#/services/backend-replies';

/**
 * The type below has the same name, so `Sections` works both as a value and as a type, and plain
 * strings such as `'Alphabet'` are accepted, too.
 */
export const Sections = { Home: 'Home', Recent: 'Recent', Alphabet: 'Alphabet', Categories: 'Categories' } as const;
export type Sections = (typeof Sections)[keyof typeof Sections];

export type Categories = KipletStore['categories'];

export interface KipletSection {
  title?: string;
  data: KipletListing[];
}

export interface CategoryChip {
  value: string;
  count: number;
}

/**
 * Reads `category` only for the segment `Categories`. The order within a category is that of
 * `all`.
 */
export function sectionsOf(segment: Sections, lists: Categories, category?: string): KipletSection[] {
  const { featured, popular, recent, all } = lists;
  // Holds functions, so only the requested list is built. The `Record` type makes the compiler
  // demand an entry for each new segment.
  const sections: Record<Sections, () => KipletSection[]> = {
    Home: () => [
      { title: Localize.t('kiplet.ourSuggestions'), data: featured },
      { title: Localize.t('kiplet.popular'), data: popular },
    ],
    Recent: () => [{ title: Localize.t('kiplet.recentlyUsed'), data: recent }],
    Alphabet: () => byLetter(all, ({ title = '' }) => title),
    Categories: () => [{ data: all.filter((kiplet) => kiplet.category === category) }],
  };
  return sections[segment]();
}

/** Counts the Kiplets in each category. The largest category comes first. */
export function chipsOf({ all }: Categories): CategoryChip[] {
  // Kiplets without a category are not counted. A map keeps the order of insertion and the sort is
  // stable, so categories of equal size stay in the order in which `all` first names them.
  const counts = new Map<string, number>();
  for (const { category } of all) if (category) counts.set(category, (counts.get(category) ?? 0) + 1);
  return [...counts].map(([value, count]) => ({ value, count })).sort((one, other) => other.count - one.count);
}

/** Finds Kiplets by any part of their name or identifier, with up to one wrong letter in ten. */
export function search({ all }: Categories, text: string): KipletSection[] {
  if (!searchable(text)) return [];
  const fuzziness = { threshold: 0.1, minMatchCharLength: 2, ignoreLocation: true };
  const data = findRoughly(all, text, ({ title, identifier }) => [title, identifier], fuzziness);
  // Returns no section at all when nothing is found, so that the heading doesn't stand above an
  // empty list.
  return data.length > 0 ? [{ title: Localize.t('send.searchResults'), data }] : [];
}
