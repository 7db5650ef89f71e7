/**
 * The price of the native asset in the user's currency.
 */
import { useEffect, useState } from 'react';
import { Prompt } from '#/app/dialogs';
import { Localize } from '#/base/localize';
import { afterInteractions } from '#/platform/interactions';
import { BackendService, type CurrencyRate } from '#/services/backend-service';
import { CoreRepository } from '#/storage/repositories';
import { useNetwork } from './use-network';

type Rate = Pick<CurrencyRate, 'rate' | 'code'>;

/** Nothing until the answer is there, and 0 when nobody knows. Where it isn't wanted, nobody is asked. */
export function useCurrencyRate(isWanted: boolean): Rate | undefined {
  const [rate, setRate] = useState<Rate>();
  const network = useNetwork();

  // biome-ignore lint/correctness/useExhaustiveDependencies: each network has an asset of its own.
  useEffect(() => {
    setRate(undefined);
    if (!isWanted) return;
    let isShown = true;
    const opening = afterInteractions(async () => {
      const { currency: code } = CoreRepository.getSettings();
      const found = await BackendService.getCurrencyRate(code).catch(() => undefined);
      if (!isShown) return;
      setRate(found ?? { rate: 0, code });
      if (found) return;
      const buttons = [{ text: Localize.t('global.ok') }];
      Prompt(Localize.t('global.warning'), Localize.t('global.unableToFetchCurrencyRate'), buttons);
    });
    return () => {
      isShown = false;
      opening.cancel();
    };
  }, [isWanted, network]);

  return isWanted ? rate : undefined;
}
