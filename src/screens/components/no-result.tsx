/**
 * Tells people how many results a search has.
 */
import { Localize } from '#/base/localize';
import { EmptyState } from '#/ui/kit';
import { useSearchAnnouncement } from './use-announcement';

interface ResultCountProps {
  sections: readonly { data: readonly unknown[] }[];
  /** What people search for. Empty if the sections contain everything. */
  search: unknown;
  /** The text if there are no results, for lists that don't show `NoResult`. */
  ifNone?: string;
}

/** Only screen readers use this. Other people see the list. */
export function ResultCount({ sections, search, ifNone }: ResultCountProps) {
  const count = sections.reduce((sum, { data }) => sum + data.length, 0);
  const text = count > 0 ? `${Localize.t('send.searchResults')} (${count})` : ifNone;
  useSearchAnnouncement(search ? text : undefined, search);
  return null;
}

/** Shown in place of a list without results. */
export function NoResult({ search }: { search: string }) {
  const text = Localize.t('global.noResultFound');
  useSearchAnnouncement(text, search);
  return <EmptyState text={text} />;
}
