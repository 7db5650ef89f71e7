/**
 * What a search has come to.
 */
import { Localize } from '#/base/localize';
import { EmptyState } from '#/ui/kit';
import { useSearchAnnouncement } from './use-search-announcement';

interface ResultCountProps {
  sections: readonly { data: readonly unknown[] }[];
  /** What is looked for; empty, if the sections hold all. */
  search: unknown;
  /** For a list that shows nothing instead of what isn't found. */
  ifNone?: string;
}

/** Only heard: everybody else sees the list. */
export function ResultCount({ sections, search, ifNone }: ResultCountProps) {
  const count = sections.reduce((sum, { data }) => sum + data.length, 0);
  const text = count > 0 ? `${Localize.t('send.searchResults')} (${count})` : ifNone;
  useSearchAnnouncement(search ? text : undefined, search);
  return null;
}

/** In place of what it doesn't find. */
export function NoResult({ search }: { search: string }) {
  const text = Localize.t('global.noResultFound');
  useSearchAnnouncement(text, search);
  return <EmptyState text={text} />;
}
