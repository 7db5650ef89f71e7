/**
 * What an event is about, as the ledger has it now: its price, its owner and its term may be others than they were.
 */
import { useCallback, useEffect, useState } from 'react';
import { LedgerObjectFactory } from '#/ledger/model/factory';
import { BaseLedgerObject } from '#/ledger/model/objects/ledger-object';
import { URITokenMint } from '#/ledger/model/transactions/uri-tokens';
import { NetworkService } from '#/ledger/network/network-service';
import { afterInteractions } from '#/platform/interactions';
import { findEntry } from '#/screens/components/use-ledger-entry';
import type { LedgerEvent } from '#/screens/events/view-event';

interface Present {
  /** As long as it isn't known, what it was. Nothing once it is gone. */
  item?: LedgerEvent;
  isKnown: boolean;
}

const isOnLedger = (item: LedgerEvent) => item instanceof BaseLedgerObject || item instanceof URITokenMint;

/** Rejects when the node doesn't tell. */
async function findPresentItem(item: LedgerEvent): Promise<LedgerEvent | undefined> {
  const isMint = item instanceof URITokenMint;
  // What has happened for good stays as it is.
  if (!isMint && !(item instanceof BaseLedgerObject)) return item;
  const { state, entry } = await (isMint ? findEntry('URIToken', item.URITokenID) : findEntry(item.Type, item.Index));
  if (state === 'failed') throw new Error('The node does not tell.');
  return entry && LedgerObjectFactory.fromLedger(entry);
}

/** Follows it from ledger to ledger. `look` gives the newest at once. */
export function usePresentItem(item: LedgerEvent): Present & { look: () => Promise<LedgerEvent | undefined> } {
  const [present, setPresent] = useState<Present>(() => ({ item, isKnown: !isOnLedger(item) }));
  const look = useCallback(async () => {
    const found = await findPresentItem(item);
    setPresent({ item: found, isKnown: true });
    return found;
  }, [item]);

  useEffect(() => {
    if (!isOnLedger(item)) return;
    // Without an answer, the next ledger is another chance.
    const follow = () => void look().catch(() => undefined);
    const opening = afterInteractions(() => {
      NetworkService.onEvent('ledger', follow);
      follow();
    });
    return () => {
      opening.cancel();
      NetworkService.offEvent('ledger', follow);
    };
  }, [item, look]);
  return { ...present, look };
}
