/**
 * Finds currencies and groups them in sections.
 */
import { findRoughly } from '#/base/fuzzy-search';
import { searchable } from '#/base/search';

export interface Currency {
  code: string;
  name?: string;
}

export interface Currencies {
  popular: Currency[];
  all: Currency[];
}

export interface Section {
  title: 'global.popular' | 'global.all';
  data: Currency[];
}

/** One in ten typed letters may be wrong. */
const fuzziness = { threshold: 0.1, ignoreLocation: true };

export function findCurrencies({ popular, all }: Currencies, text: string): Section[] {
  const isSearch = searchable(text) !== '' && all.length > 0;
  const found = isSearch ? findRoughly(all, text, ({ name, code }) => [name, code], fuzziness) : all;
  const sections: Section[] = [
    { title: 'global.popular', data: isSearch ? [] : popular },
    { title: 'global.all', data: found },
  ];
  return sections.filter(({ data }) => data.length > 0);
}
