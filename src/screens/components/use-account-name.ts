/**
 * Looks up the name that belongs to an address.
 */
import { useEffect, useRef, useState } from 'react';
import { afterInteractions } from '#/platform/interactions';
import { type AccountName, ResolverService } from '#/services/resolver-service';
import { useStandstill } from './standstill';
import { followReturns, useCount } from './use-returns';

/**
 * Returns `undefined` while the name is unknown. A new address or tag is looked up again. If `known` is given, nothing
 * is looked up. `onFound` gets the result of the look-up.
 */
export function useAccountName(
  address?: string,
  tag?: number,
  known?: AccountName,
  onFound?: (info: AccountName) => void,
  isSender = false,
): AccountName | undefined {
  const [found, setFound] = useState<AccountName>();
  const tell = useRef(onFound);
  tell.current = onFound;
  const isKnown = known !== undefined;
  const standstill = useStandstill();
  const returns = useCount(followReturns);

  // biome-ignore lint/correctness/useExhaustiveDependencies: after each return of what was away, the name may be known.
  useEffect(() => {
    if (isKnown || !address) return;
    let isWanted = true;
    const lookUp = afterInteractions(async () => {
      const info = isSender
        ? await ResolverService.getSenderName(address, tag, setFound)
        : await ResolverService.getAccountName(address, tag);
      await standstill.whenOver();
      if (!isWanted) return;
      setFound(info);
      tell.current?.(info);
    });
    return () => {
      isWanted = false;
      lookUp.cancel();
    };
  }, [address, tag, isSender, isKnown, standstill, returns]);

  if (known) return known;
  return found?.address === address && Object.is(found?.tag, tag) ? found : undefined;
}
