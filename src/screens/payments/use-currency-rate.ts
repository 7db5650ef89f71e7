/**
 * The price of the native asset in the user's currency.
 */
import { useEffect, useState } from 'react';
import { Prompt } from '#/app/dialogs';
import { Localize } from '#/base/localize';
import { afterInteractions } from '#/platform/interactions';
import { BackendService, type CurrencyRate } from '#/services/backend-service';
import { CoreRepository } from '#/storage/repositories';

/** Nothing until it is known. Where it isn't wanted, nobody is asked. */
export function useCurrencyRate(isWanted: boolean): CurrencyRate | undefined {
  const [rate, setRate] = useState<CurrencyRate>();

  useEffect(() => {
    if (!isWanted) return;
    // Belongs to this run of the effect. An answer that arrives after the cleanup neither sets the
    // rate nor opens the warning.
    let isShown = true;
    const tellFailure = () => {
      const buttons = [{ text: Localize.t('global.ok') }];
      if (isShown) Prompt(Localize.t('global.warning'), Localize.t('global.unableToFetchCurrencyRate'), buttons);
    };
    // The currency is read when the request starts. A later change of the setting doesn't start a
    // new one, because the effect depends only on `isWanted`.
    const opening = afterInteractions(() => {
      const { currency } = CoreRepository.getSettings();
      BackendService.getCurrencyRate(currency).then((found) => isShown && setRate(found), tellFailure);
    });
    return () => {
      isShown = false;
      opening.cancel();
    };
  }, [isWanted]);

  // The state keeps an earlier rate when `isWanted` turns `false`, so it is hidden here.
  return isWanted ? rate : undefined;
}
