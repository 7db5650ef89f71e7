/**
 * Loads the price of the native asset in the user's currency.
 */
import { useContext, useEffect, useState } from 'react';
import { Prompt, Toast } from '#/app/dialogs';
import { onReturn } from '#/app/state/on-return';
import { Localize } from '#/base/localize';
import { needed } from '#/base/within';
import { afterInteractions } from '#/platform/interactions';
import { OwnScreen } from '#/platform/navigation/screen-view';
import { topmost } from '#/platform/navigation/state';
import { BackendService, type CurrencyRate } from '#/services/backend-service';
import { CoreRepository } from '#/storage/repositories';
import { useNetwork } from './use-network';

export interface Rate extends Pick<CurrencyRate, 'rate' | 'code'> {
  /** Loads the newest rate, shows it and returns it. The rate is 0 if it can't be loaded. */
  renew: () => Promise<Rate>;
}

/**
 * Returns `undefined` while the rate loads, and a rate of 0 if it is unknown. If `isWanted` is `false`, nothing is
 * loaded.
 */
export function useCurrencyRate(isWanted: boolean): Rate | undefined {
  const [rate, setRate] = useState<Rate>();
  const network = useNetwork();
  const screen = useContext(OwnScreen);

  // biome-ignore lint/correctness/useExhaustiveDependencies: each network has its own native asset.
  useEffect(() => {
    setRate(undefined);
    if (!isWanted) return;
    let isShown = true;
    /** `true` after people have got the error message. They get it again only after a success. */
    let isTold = false;
    const complain = () => {
      if (isTold) return;
      isTold = true;
      const message = Localize.t('global.unableToFetchCurrencyRate');
      // A dialog would interrupt people who have opened something else meanwhile, such as the passcode.
      if (topmost() === screen) Prompt(Localize.t('global.warning'), message, [{ text: Localize.t('global.ok') }]);
      else Toast(message);
    };
    const load = async (isNewest: boolean, onFailure?: () => void): Promise<Rate> => {
      const { currency: code } = CoreRepository.getSettings();
      const answer = BackendService.getCurrencyRate(code, isNewest);
      const found = await needed(answer).catch(() => undefined);
      const told = { rate: found?.rate ?? 0, code, renew: () => load(true) };
      if (!isShown) return told;
      setRate(told);
      if (found) isTold = false;
      else onFailure?.();
      return told;
    };
    const opening = afterInteractions(() => void load(false, complain));
    const stopListening = onReturn(() => void load(true, complain));
    return () => {
      isShown = false;
      opening.cancel();
      stopListening();
    };
  }, [isWanted, network, screen]);

  return isWanted ? rate : undefined;
}
