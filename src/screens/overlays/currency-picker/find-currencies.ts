/**
 * The sections in which currencies are offered, and what is left of them by a search.
 */
import Fuse from 'fuse.js';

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

/** Of the letters typed, one in ten may be wrong. */
const search = { keys: ['name', 'code'], threshold: 0.1, ignoreLocation: true, shouldSort: false };

export function findCurrencies({ popular, all }: Currencies, text: string): Section[] {
  const isSearch = text !== '' && all.length > 0;
  const found = isSearch ? new Fuse(all, search).search(text).map(({ item }) => item) : all;
  const sections: Section[] = [
    { title: 'global.popular', data: isSearch ? [] : popular },
    { title: 'global.all', data: found },
  ];
  return sections.filter(({ data }) => data.length > 0);
}
