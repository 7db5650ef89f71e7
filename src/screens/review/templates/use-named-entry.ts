/**
 * Loads a ledger entry that the transaction only names. The transaction gets it, too, so that the question for the
 * passcode can say what is paid, and to whom.
 */
import { useLayoutEffect } from 'react';
import type { LedgerEntryTypes } from '#/ledger/model/types';
import { useLedgerEntry } from '#/screens/components/use-ledger-entry';
import type { TemplateProps } from './template-props';

export function useNamedEntry({ transaction, forceRender }: TemplateProps, type: LedgerEntryTypes, index = '') {
  const search = useLedgerEntry(type, index);
  const { entry } = search;

  // biome-ignore lint/correctness/useExhaustiveDependencies: runs only when an entry has arrived.
  useLayoutEffect(() => {
    if (!entry) return;
    transaction.NamedEntries.set(index, entry);
    forceRender();
  }, [entry]);

  return search;
}
