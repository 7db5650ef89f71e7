/**
 * Shows below an amount what it is worth in the user's currency, and how much the payer could spend.
 */
import { Text, View } from 'react-native';
import { Localize } from '#/base/localize';
import type { AmountValue } from '#/ledger/model/fields';
import { getNativeAsset } from '#/ledger/model/monetary';
import { useAnswer } from '#/screens/components/use-answer';
import { useCurrencyRate } from '#/screens/components/use-currency-rate';
import { getAvailableAmountOf, storedAmount } from '#/services/payments/available-amount';
import { worthText } from '#/services/payments/worth';
import { AccountRepository } from '#/storage/repositories';
import { currencyName } from './rows';
import { TemplateStyles } from './styles';

type Asset = Omit<AmountValue, 'value'>;

interface AmountWorthProps {
  amount: AmountValue;
  /** The account that pays. If several people sign, it is none of them. */
  payer: string;
  /** The asset with which the account pays. */
  spent: Asset;
}

export function AmountWorth({ amount, payer, spent }: AmountWorthProps) {
  const isNative = amount.currency === getNativeAsset();
  const rate = useCurrencyRate(isNative);
  const available = useAvailable(payer, spent);
  return (
    <View style={TemplateStyles.rateContainer}>
      <Text style={TemplateStyles.rateText}>
        {isNative && !rate ? `${Localize.t('global.loading')}...` : worthText(amount.value, rate)}
      </Text>
      <Text style={TemplateStyles.rateText}>
        {available
          ? `${Localize.t('global.available')}: ${Localize.formatNumber(available)} ${currencyName(spent.currency)}`
          : // Keeps the line free, so that nothing below it moves later.
            '\u00a0'}
      </Text>
    </View>
  );
}

/**
 * Returns `undefined` while the balance is unknown, and for assets without one, such as tokens that the payer issues.
 */
function useAvailable(payer: string, { currency, issuer }: Asset): string | undefined {
  const token = issuer ? { currency, issuer } : undefined;
  const account = AccountRepository.findOne({ address: payer });
  // A new stored amount says that there is something new to ask for.
  const stored = account && storedAmount(account, token);
  const hasBalance = token ? issuer !== payer : currency === getNativeAsset();
  const question = hasBalance ? [payer, currency, issuer, stored].join() : undefined;
  const { answer } = useAnswer(question, () => getAvailableAmountOf(payer, token));
  return hasBalance ? answer : undefined;
}
