/**
 * Loads an entry of the ledger that a transaction only names.
 */
import { recordOf } from '#/base/unknown';
import type { Json } from '#/ledger/model/fields';
import type { LedgerEntryTypes } from '#/ledger/model/types';
import { LedgerService } from '#/ledger/network/ledger-service';
import { useAnswer } from './use-answer';

/** "missing" means that the ledger has no such entry, and "failed" that the node hasn't answered. */
export function useLedgerEntry(type: LedgerEntryTypes, index = '') {
  const { state, answer: entry, load } = useAnswer(index, () => findEntry(type, index));
  const missing = state === 'complete' ? 'missing' : state;
  return { state: entry ? 'found' : missing, entry, retry: load } as const;
}

/** Resolves to `undefined` if the ledger has no such entry, and rejects if the node can't be asked. */
export async function findEntry(type: LedgerEntryTypes, index: string | undefined): Promise<Json | undefined> {
  if (!index) return undefined;
  const entry = recordOf((await LedgerService.getLedgerEntry({ index })).node);
  return entry.LedgerEntryType === type ? entry : undefined;
}
