/**
 * The price of the native asset in the user's currency.
 */
import { useEffect, useState } from 'react';
import { Prompt } from '#/app/dialogs';
import { onReturn } from '#/app/state/on-return';
import { Localize } from '#/base/localize';
import { within } from '#/base/within';
import { afterInteractions } from '#/platform/interactions';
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

  // biome-ignore lint/correctness/useExhaustiveDependencies: each network has an asset of its own.
  useEffect(() => {
    setRate(undefined);
    if (!isWanted) return;
    let isShown = true;
    /** Once is enough until somebody knows it again. */
    let isTold = false;
    const complain = () => {
      const buttons = [{ text: Localize.t('global.ok') }];
      if (!isTold) Prompt(Localize.t('global.warning'), Localize.t('global.unableToFetchCurrencyRate'), buttons);
      isTold = true;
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
  }, [isWanted, network]);

  return isWanted ? rate : undefined;
}
