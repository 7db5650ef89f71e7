/**
 * The price of the native asset in the user's currency.
 */
import { useContext, useEffect, useState } from 'react';
import { Prompt, Toast } from '#/app/dialogs';
import { onReturn } from '#/app/state/on-return';
import { Localize } from '#/base/localize';
import { within } from '#/base/within';
import { afterInteractions } from '#/platform/interactions';
import { OwnScreen } from '#/platform/navigation/screen-view';
import { topmost } from '#/platform/navigation/state';
import { BackendService, type CurrencyRate } from '#/services/backend-service';
import { CoreRepository } from '#/storage/repositories';
import { useNetwork } from './use-network';

export interface Rate extends Pick<CurrencyRate, 'rate' | 'code'> {
  /** Shows the newest one, and gives it: 0 when nobody tells. */
  renew: () => Promise<Rate>;
}

/** Seconds. */
const patience = 20;

/** Nothing until the answer is there, and 0 when nobody knows. Where it isn't wanted, nobody is asked. */
export function useCurrencyRate(isWanted: boolean): Rate | undefined {
  const [rate, setRate] = useState<Rate>();
  const network = useNetwork();
  const screen = useContext(OwnScreen);

  // biome-ignore lint/correctness/useExhaustiveDependencies: each network has an asset of its own.
  useEffect(() => {
    setRate(undefined);
    if (!isWanted) return;
    let isShown = true;
    /** Once is enough until somebody knows it again. */
    let isTold = false;
    const complain = () => {
      if (isTold) return;
      isTold = true;
      const message = Localize.t('global.unableToFetchCurrencyRate');
      // Nobody is interrupted who has gone on to something else, such as the passcode.
      if (topmost() === screen) Prompt(Localize.t('global.warning'), message, [{ text: Localize.t('global.ok') }]);
      else Toast(message);
    };
    const load = async (isNewest: boolean, onFailure?: () => void): Promise<Rate> => {
      const { currency: code } = CoreRepository.getSettings();
      const answer = BackendService.getCurrencyRate(code, isNewest);
      const found = await within(patience, answer, 'No rate').catch(() => undefined);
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
