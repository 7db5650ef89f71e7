/**
 * Below an amount that is about to be paid: what it is worth in the user's currency, and what the account could pay.
 */
import { useEffect, useState } from 'react';
import { Text, View } from 'react-native';
import { Prompt } from '#/app/dialogs';
import { Localize } from '#/base/localize';
import type { AmountValue } from '#/ledger/model/fields';
import { getNativeAsset } from '#/ledger/model/monetary';
import { CalculateAvailableBalance } from '#/ledger/network/reserve';
import { BigNumber, parseDecimal } from '#/platform/decimal';
import { afterInteractions } from '#/platform/interactions';
import { BackendService, type CurrencyRate } from '#/services/backend-service';
import type { Account } from '#/storage/models/account';
import { CoreRepository } from '#/storage/repositories';
import { findLine } from './find-line';
import { readable } from './rows';
import { TemplateStyles } from './styles';

export function AmountWorth({ account, amount }: { account: Account; amount: AmountValue }) {
  const isNative = amount.currency === getNativeAsset();
  const rate = useRate(isNative);
  const worth = rate && new BigNumber(parseDecimal(amount.value) ?? 0).times(rate.rate);
  return (
    <View style={TemplateStyles.rateContainer}>
      <Text style={TemplateStyles.rateText}>
        {rate === undefined ? `${Localize.t('global.loading')}...` : null}
        {worth?.isGreaterThan(0) ? `~${rate?.code} ${Localize.formatNumber(worth, 2)}` : null}
      </Text>
      <Text style={TemplateStyles.rateText}>
        {`${Localize.t('global.available')}: ${isNative ? nativeBalance(account) : tokenBalance(account, amount)}`}
      </Text>
    </View>
  );
}

/** Nothing as long as it is on its way. Tokens have none. */
function useRate(isNative: boolean): Pick<CurrencyRate, 'rate' | 'code'> | undefined {
  const [rate, setRate] = useState<Pick<CurrencyRate, 'rate' | 'code'>>();

  useEffect(() => {
    if (!isNative) return;
    let isWanted = true;
    const { currency: code } = CoreRepository.getSettings();
    const opening = afterInteractions(async () => {
      const found = await BackendService.getCurrencyRate(code).catch(() => undefined);
      if (!isWanted) return;
      setRate(found ?? { rate: 0, code });
      if (found) return;
      const buttons = [{ text: Localize.t('global.ok') }];
      Prompt(Localize.t('global.warning'), Localize.t('global.unableToFetchCurrencyRate'), buttons);
    });
    return () => {
      isWanted = false;
      opening.cancel();
    };
  }, [isNative]);

  return isNative ? rate : { rate: 0, code: '' };
}

const nativeBalance = (account: Account): string =>
  `${Localize.formatNumber(CalculateAvailableBalance(account))} ${getNativeAsset()}`;

function tokenBalance(account: Account, token: AmountValue): string {
  const line = findLine(account, token);
  return line ? `${Localize.formatNumber(line.balance)} ${readable(line.getFormattedCurrency())}` : '0';
}
