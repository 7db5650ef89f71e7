/**
 * Lets screen readers tell how many results a search has. Other people see the list.
 */
import { Localize } from '#/base/localize';
import { useSearchAnnouncement } from './use-announcement';

interface ResultCountProps {
  sections: readonly { data: readonly unknown[] }[];
  /** What people search for. Empty if the sections contain everything. */
  search: unknown;
  /** The text if there are no results. Empty for lists that say it themselves. */
  ifNone?: string;
}

export function ResultCount({ sections, search, ifNone = Localize.t('global.noResultFound') }: ResultCountProps) {
  const count = sections.reduce((sum, { data }) => sum + data.length, 0);
  const text = count > 0 ? `${Localize.t('send.searchResults')} (${count})` : ifNone;
  useSearchAnnouncement(search ? text : undefined, search);
  return null;
}
