/**
 * In place of what a search doesn't find. Each letter has it said anew.
 */
import { Localize } from '#/base/localize';
import { EmptyState } from '#/ui/kit';
import { useAnnouncement } from './use-announcement';

export function NoResult({ search }: { search: string }) {
  const text = Localize.t('global.noResultFound');
  useAnnouncement(text, search);
  return <EmptyState text={text} />;
}
