/**
 * Finds the newest version of an event's object on the ledger. Its price, owner and expiry may have changed.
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
  /** The known version until the ledger has answered. `undefined` if the object no longer exists. */
  item?: LedgerEvent;
  isKnown: boolean;
}

const isOnLedger = (item: LedgerEvent) => item instanceof BaseLedgerObject || item instanceof URITokenMint;

/** Rejects if the node can't be asked. */
async function findPresentItem(item: LedgerEvent): Promise<LedgerEvent | undefined> {
  const isMint = item instanceof URITokenMint;
  // A finished transaction never changes.
  if (!isMint && !(item instanceof BaseLedgerObject)) return item;
  const { state, entry } = await (isMint ? findEntry('URIToken', item.URITokenID) : findEntry(item.Type, item.Index));
  if (state === 'failed') throw new Error('The node does not tell.');
  return entry && LedgerObjectFactory.fromLedger(entry);
}

/** Updates the item with each new ledger. `look` reads it at once. */
export function usePresentItem(item: LedgerEvent): Present & { look: () => Promise<LedgerEvent | undefined> } {
  const [present, setPresent] = useState<Present>(() => ({ item, isKnown: !isOnLedger(item) }));
  const look = useCallback(async () => {
    const found = await findPresentItem(item);
    setPresent({ item: found, isKnown: true });
    return found;
  }, [item]);

  useEffect(() => {
    if (!isOnLedger(item)) return;
    // After a failure, the next ledger starts another attempt.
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
