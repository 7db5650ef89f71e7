/**
 * Finds currencies and groups them in sections.
 */
import { findRoughly } from '#/base/fuzzy-search';
import { searchable } from '#/base/search';

export interface DisplayCurrency {
  code: string;
  name?: string;
}

export interface Currencies {
  popular: DisplayCurrency[];
  all: DisplayCurrency[];
}

export interface CurrencySection {
  title: 'global.popular' | 'global.all';
  data: DisplayCurrency[];
}

/** One in ten typed letters may be wrong. */
const fuzziness = { threshold: 0.1, ignoreLocation: true };

export function findCurrencies({ popular, all }: Currencies, text: string): CurrencySection[] {
  // Without a full list there is nothing to search in, so the popular currencies stay visible
  // whatever the text is.
  const isSearch = searchable(text) !== '' && all.length > 0;
  const found = isSearch ? findRoughly(all, text, ({ name, code }) => [name, code], fuzziness) : all;
  // A search hides the popular section, or a currency that is in both lists would appear twice.
  const sections: CurrencySection[] = [
    { title: 'global.popular', data: isSearch ? [] : popular },
    { title: 'global.all', data: found },
  ];
  // Drops empty sections, so that no heading stands above nothing.
  return sections.filter(({ data }) => data.length > 0);
}
