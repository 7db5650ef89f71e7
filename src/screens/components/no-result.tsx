/**
 * In place of what a search doesn't find.
 */
import { Localize } from '#/base/localize';
import { EmptyState } from '#/ui/kit';
import { useSearchAnnouncement } from './use-search-announcement';

export function NoResult({ search }: { search: string }) {
  const text = Localize.t('global.noResultFound');
  useSearchAnnouncement(text, search);
  return <EmptyState text={text} />;
}
