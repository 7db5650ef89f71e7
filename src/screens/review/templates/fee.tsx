/**
 * What the ledger and the maker get for the transaction. Where the request leaves the fee open, the user chooses it.
 */
import { Text, View } from 'react-native';
import { AppStyles, StyleService } from '#/app/theme';
import { Localize, type TranslationKey } from '#/base/localize';
import { AmountParser } from '#/ledger/model/amount-parser';
import { getNativeAsset } from '#/ledger/model/monetary';
import { feeTypes } from '#/screens/components/fee-list/fee-types';
import { FeePicker } from '#/screens/components/fee-picker/fee-picker';
import { ServiceFee } from '#/screens/components/service-fee/service-fee';
import { Badge, Card, FormField } from '#/ui/kit';
import { isFeeHigh } from './high-fee';
import { useHold } from './holds';
import { currencyName } from './rows';
import { TemplateStyles } from './styles';
import type { TemplateProps } from './template-props';
import { useTelling } from './told';

/** A transaction that several sign has the fee that they have agreed on. */
export const isFeeOpen = ({ payload }: TemplateProps): boolean => !payload.isMultiSign() && payload.leavesOpen('Fee');

interface FeeChoiceProps extends TemplateProps {
  caption: TranslationKey;
  /** False where nobody is charged for it. */
  hasServiceFee?: boolean;
}

export function FeeChoice({ caption, hasServiceFee, ...props }: FeeChoiceProps) {
  const { source, transaction, payload, setServiceFee, forceRender } = props;
  useTelling(['Fee']);
  // Nobody accepts a fee that isn't there to be seen.
  useHold(!transaction.Fee);
  return (
    <FormField caption={Localize.t(caption)}>
      <FeePicker
        hasServiceFee={hasServiceFee}
        onSelect={(level, serviceFee) => {
          const value = new AmountParser(level.value).dropsToNative().toFixed();
          transaction.Fee = { currency: getNativeAsset(), value };
          setServiceFee(Number(serviceFee.value));
          forceRender();
        }}
        payload={payload}
        source={source}
        txJson={transaction.JsonForSigning}
      />
    </FormField>
  );
}

/** Side by side: on a short screen they leave room for the slide. */
export function FixedFee({ source, transaction, payload, setServiceFee }: TemplateProps) {
  if (!transaction.Fee) return null;
  return (
    <View style={TemplateStyles.fees}>
      <NetworkFee source={source} transaction={transaction} />
      <FormField caption={Localize.t('events.serviceFee')} style={TemplateStyles.fee}>
        <ServiceFee
          onSelect={({ value }) => setServiceFee(Number(value))}
          payload={payload}
          source={source}
          txJson={transaction.JsonForSigning}
        />
      </FormField>
    </View>
  );
}

/** The ledger keeps it, whatever the requester has written there: a high one must not look like any other. */
function NetworkFee({ source, transaction }: Pick<TemplateProps, 'source' | 'transaction'>) {
  const { Fee } = transaction;
  useTelling(['Fee']);
  if (!Fee) return null;
  const isHigh = isFeeHigh(Fee.value, source);
  return (
    <FormField caption={Localize.t('global.fee')} style={[TemplateStyles.fee, isHigh && TemplateStyles.wholeLine]}>
      <Card style={[TemplateStyles.feeCard, isHigh && TemplateStyles.highFee]} testID={isHigh ? 'high-fee' : undefined}>
        <Text
          style={[TemplateStyles.value, AppStyles.flexShrink1, isHigh && [TemplateStyles.large, TemplateStyles.danger]]}
        >
          {`${Localize.formatNumber(Fee.value, 0, false)} ${currencyName(Fee.currency)}`}
        </Text>
        {isHigh ? <Badge color={StyleService.value(feeTypes.HIGH.color)} label="HIGH" size="medium" /> : null}
      </Card>
    </FormField>
  );
}

/** For a transaction that is shown as it is written: among its digits, nobody reads a fee. */
export function HighFee({ source, transaction }: TemplateProps) {
  if (!transaction.Fee || !isFeeHigh(transaction.Fee.value, source)) return null;
  return (
    <View style={TemplateStyles.fees}>
      <NetworkFee source={source} transaction={transaction} />
    </View>
  );
}
