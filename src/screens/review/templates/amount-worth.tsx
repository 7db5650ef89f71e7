/**
 * Below an amount that is about to be paid: what it is worth in the user's currency, and what the account could pay.
 */
import { Text, View } from 'react-native';
import { readable } from '#/base/foreign-text';
import { Localize } from '#/base/localize';
import type { AmountValue } from '#/ledger/model/fields';
import { getNativeAsset } from '#/ledger/model/monetary';
import { CalculateAvailableBalance } from '#/ledger/network/reserve';
import { useCurrencyRate } from '#/screens/components/use-currency-rate';
import { findLine } from '#/services/payments/available-amount';
import { worthOf } from '#/services/payments/worth';
import type { Account } from '#/storage/models/account';
import { TemplateStyles } from './styles';

export function AmountWorth({ account, amount }: { account: Account; amount: AmountValue }) {
  const isNative = amount.currency === getNativeAsset();
  const rate = useCurrencyRate(isNative);
  const worth = worthOf(amount.value, rate?.rate);
  return (
    <View style={TemplateStyles.rateContainer}>
      <Text style={TemplateStyles.rateText}>
        {isNative && !rate ? `${Localize.t('global.loading')}...` : null}
        {Number(worth) > 0 ? `~${rate?.code} ${Localize.formatNumber(worth, 2)}` : null}
      </Text>
      <Text style={TemplateStyles.rateText}>
        {`${Localize.t('global.available')}: ${isNative ? nativeBalance(account) : tokenBalance(account, amount)}`}
      </Text>
    </View>
  );
}

const nativeBalance = (account: Account): string =>
  `${Localize.formatNumber(CalculateAvailableBalance(account))} ${getNativeAsset()}`;

function tokenBalance(account: Account, token: AmountValue): string {
  const line = findLine(account, token);
  return line ? `${Localize.formatNumber(line.balance)} ${readable(line.getFormattedCurrency())}` : '0';
}
