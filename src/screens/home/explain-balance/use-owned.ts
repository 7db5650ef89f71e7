import { useEffect, useState } from 'react';
import { Toast } from '#/app/dialogs';
import { Localize } from '#/base/localize';
import { loadOwned } from '#/ledger/network/owned-objects';
import { afterInteractions } from '#/platform/interactions';
import { useAccountUpdates } from '#/screens/components/use-accounts';
import type { Account } from '#/storage/models/account';
import type { Owned } from './reserve-rows';

/** Asks the ledger for the account's objects, and asks again when their number changes. */
export function useOwned(account: Account): Owned & { isLoading: boolean } {
  const [owned, setOwned] = useState<Owned>({ objects: [], nfTokenPages: 0 });
  const [isLoading, setLoading] = useState(true);
  useAccountUpdates();
  const { address, ownerCount } = account;

  // biome-ignore lint/correctness/useExhaustiveDependencies: the count says that there is something new to ask for.
  useEffect(() => {
    let isCurrent = true;
    const load = async () => {
      try {
        const known = await loadOwned(address);
        if (isCurrent) setOwned(known);
      } catch {
        if (isCurrent) Toast(Localize.t('account.unableToCheckAccountObjects'));
      }
      if (isCurrent) setLoading(false);
    };
    const waiting = afterInteractions(load);
    return () => {
      isCurrent = false;
      waiting.cancel();
    };
  }, [address, ownerCount]);

  return { ...owned, isLoading };
}
