/**
 * What the ledger and the maker get for the transaction. Where the request leaves the fee open, the user chooses it.
 */
import { Text } from 'react-native';
import { Localize, type TranslationKey } from '#/base/localize';
import { AmountParser } from '#/ledger/model/amount-parser';
import { readAmount } from '#/ledger/model/fields/amount';
import { getNativeAsset } from '#/ledger/model/monetary';
import { FeePicker } from '#/screens/components/fee-picker/fee-picker';
import { ServiceFee } from '#/screens/components/service-fee/service-fee';
import { Card, FormField } from '#/ui/kit';
import { currencyName } from './rows';
import { TemplateStyles } from './styles';
import type { TemplateProps } from './template-props';

/** A transaction that several sign has the fee that they have agreed on. */
export const isFeeOpen = ({ payload }: TemplateProps): boolean =>
  !payload.isMultiSign() && !readAmount(payload.payload.request_json.Fee);

interface FeeChoiceProps extends TemplateProps {
  caption: TranslationKey;
  /** False where nobody is charged for it. */
  hasServiceFee?: boolean;
}

export function FeeChoice({ caption, hasServiceFee, ...props }: FeeChoiceProps) {
  const { source, transaction, payload, setServiceFee, forceRender } = props;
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

export function FixedFee({ source, transaction, payload, setServiceFee }: TemplateProps) {
  const { Fee } = transaction;
  if (!Fee) return null;
  return (
    <>
      <FormField caption={Localize.t('global.fee')}>
        <Card>
          <Text style={TemplateStyles.value}>
            {`${Localize.formatNumber(Fee.value, 0, false)} ${currencyName(Fee.currency)}`}
          </Text>
        </Card>
      </FormField>
      <FormField caption={Localize.t('events.serviceFee')}>
        <ServiceFee
          onSelect={({ value }) => setServiceFee(Number(value))}
          payload={payload}
          source={source}
          txJson={transaction.JsonForSigning}
        />
      </FormField>
    </>
  );
}
