/**
 * Finds the newest version of an event's object on the ledger. Its price, owner and expiry may have changed.
 */
import { useCallback, useEffect, useState } from 'react';
import { listen } from '#/base/listen';
import { LedgerObjectFactory } from '#/ledger/model/factory';
import { BaseLedgerObject } from '#/ledger/model/objects/ledger-object';
import { URIToken } from '#/ledger/model/objects/uri-token';
import { URITokenMint } from '#/ledger/model/transactions/uri-tokens';
import { NetworkService } from '#/ledger/network/network-service';
import { afterInteractions } from '#/platform/interactions';
import { findEntry } from '#/screens/components/use-ledger-entry';
import type { LedgerEvent } from '#/screens/events/view-event';

export interface Present {
  /** The newest known version. If the object is gone, this is its last one. */
  item: LedgerEvent;
  /** `false` until the ledger has answered. */
  isKnown: boolean;
  /** `true` if the object no longer exists, or is no longer for sale. */
  isGone: boolean;
  /** Reads the ledger at once. Resolves to `undefined` if the object is gone, and rejects if the node can't be asked. */
  look: () => Promise<LedgerEvent | undefined>;
}

/** Returns `undefined` for finished transactions, because they never change. */
function placeOf(item: LedgerEvent): Parameters<typeof findEntry> | undefined {
  // The mint stays as it is, but people can buy its token at the present price.
  if (item instanceof URITokenMint) return ['URIToken', item.URITokenID];
  return item instanceof BaseLedgerObject && item.Index ? [item.Type, item.Index] : undefined;
}

async function findPresentItem(item: LedgerEvent): Promise<LedgerEvent | undefined> {
  const place = placeOf(item);
  if (!place) return item;
  const entry = await findEntry(...place);
  // This date comes from the backend, not from the ledger.
  const LedgerCloseTime = item instanceof BaseLedgerObject ? item._object.LedgerCloseTime : undefined;
  const found = LedgerObjectFactory.fromLedger(entry && { ...entry, LedgerCloseTime });
  // A URI token stays on the ledger after it is sold, but then has no price.
  return found instanceof URIToken && !found.Amount ? undefined : found;
}

/** Updates the item with each new ledger, as long as `isWanted` is `true`. */
export function usePresentItem(item: LedgerEvent, isWanted = true): Present {
  const [present, setPresent] = useState({ item, isKnown: !placeOf(item), isGone: false });
  const look = useCallback(async () => {
    const found = await findPresentItem(item);
    setPresent((last) => ({ item: found ?? last.item, isKnown: true, isGone: !found }));
    return found;
  }, [item]);

  useEffect(() => {
    if (!isWanted || !placeOf(item)) return;
    // After a failure, the next ledger starts another attempt.
    const follow = () => void look().catch(() => undefined);
    const followLedgers = () => {
      NetworkService.onEvent('ledger', follow);
      follow();
    };
    const opening = afterInteractions(followLedgers);
    const stop = listen(NetworkService, 'connect', followLedgers);
    return () => {
      opening.cancel();
      stop();
      NetworkService.offEvent('ledger', follow);
    };
  }, [item, look, isWanted]);
  return { ...present, look };
}
