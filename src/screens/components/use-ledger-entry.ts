/**
 * Loads an entry of the ledger that a transaction only names.
 */
import { useEffect, useState } from 'react';
import { recordOf } from '#/base/unknown';
import { needed } from '#/base/within';
import type { Json } from '#/ledger/model/fields';
import type { LedgerEntryTypes } from '#/ledger/model/types';
import { LedgerService } from '#/ledger/network/ledger-service';
import { afterInteractions } from '#/platform/interactions';

interface Search {
  /** "missing" means that the ledger has no such entry, and "failed" that the node hasn't answered. */
  state: 'loading' | 'found' | 'missing' | 'failed';
  entry?: Json;
}

export function useLedgerEntry(type: LedgerEntryTypes, index: string | undefined): Search & { retry: () => void } {
  const [search, setSearch] = useState<Search>({ state: 'loading' });
  const [attempt, setAttempt] = useState(0);

  // biome-ignore lint/correctness/useExhaustiveDependencies: each attempt searches again.
  useEffect(() => {
    let isWanted = true;
    const show = (found: Search) => isWanted && setSearch(found);
    const opening = afterInteractions(() => {
      // A late answer is still shown.
      const shown = findEntry(type, index).then(show);
      needed(shown).catch(() => show({ state: 'failed' }));
    });
    return () => {
      isWanted = false;
      opening.cancel();
    };
  }, [type, index, attempt]);

  const retry = () => {
    setSearch({ state: 'loading' });
    setAttempt(attempt + 1);
  };
  return { ...search, retry };
}

export async function findEntry(type: LedgerEntryTypes, index: string | undefined): Promise<Search> {
  if (!index) return { state: 'missing' };
  try {
    const entry = recordOf((await LedgerService.getLedgerEntry({ index })).node);
    return entry.LedgerEntryType === type ? { state: 'found', entry } : { state: 'missing' };
  } catch {
    // The caller tells people about the failure.
    return { state: 'failed' };
  }
}
