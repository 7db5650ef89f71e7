/**
 * Shows the network fee and the service fee. If the request leaves the network fee open, the user chooses it.
 */
import { useEffect, useState } from 'react';
import { View } from 'react-native';
import { Localize, type TranslationKey } from '#/base/localize';
import { AmountParser } from '#/ledger/model/amount-parser';
import { getNativeAsset } from '#/ledger/model/monetary';
import { findHighFees, payerOf } from '#/screens/components/fee-list/high-fee';
import { FeePicker } from '#/screens/components/fee-picker/fee-picker';
import { FeeRow } from '#/screens/components/fee-picker/fee-row';
import { ServiceFee } from '#/screens/components/service-fee/service-fee';
import type { ServiceFeeLevel } from '#/services/backend-replies';
import { affordableServiceFee } from '#/services/signing/service-fee-payment';
import { FormField } from '#/ui/kit';
import { useHold } from './holds';
import { currencyName } from './rows';
import { TemplateStyles } from './styles';
import type { TemplateProps } from './template-props';
import { useTelling } from './told';

/** If several people sign, they have agreed on the fee before, so it can't be changed here. */
export const isFeeOpen = ({ payload }: TemplateProps): boolean => !payload.isMultiSign() && payload.leavesOpen('Fee');

/**
 * Returns `true` if the account can pay the service fee in addition to the transaction. It is `false` while that is
 * being checked.
 */
function useAffordable({ source, transaction }: TemplateProps): boolean {
  const { ServiceFee: fee = 0, JsonForSigning: json } = transaction;
  const question = JSON.stringify([source.address, fee, json]);
  const [affordable, setAffordable] = useState<string>();
  // biome-ignore lint/correctness/useExhaustiveDependencies: `question` contains everything that matters.
  useEffect(() => {
    if (!fee) return;
    let isWanted = true;
    affordableServiceFee(source, json).then((drops) => isWanted && drops.gte(fee) && setAffordable(question));
    return () => {
      isWanted = false;
    };
  }, [question]);
  return !fee || affordable === question;
}

/**
 * Holds the slide until there is a service fee for this signer, and the account can pay it together with the
 * transaction.
 */
function useServiceFee(props: TemplateProps): (offer: ServiceFeeLevel) => void {
  const { source, transaction, setServiceFee, forceRender } = props;
  const [payer, setPayer] = useState<string>();
  useHold(!useAffordable(props) || (Boolean(transaction.ServiceFee) && payer !== source.address));
  return ({ value }) => {
    setServiceFee(Number(value));
    setPayer(source.address);
    forceRender();
  };
}

interface FeeProps extends TemplateProps {
  /** `false` if there is no service fee. */
  hasServiceFee?: boolean;
}

export function FeeChoice({ caption, hasServiceFee, ...props }: FeeProps & { caption: TranslationKey }) {
  const { source, transaction, payload } = props;
  const takeOffer = useServiceFee(props);
  useTelling(['Fee']);
  // People can't accept a fee that they don't see yet.
  useHold(!transaction.Fee);
  return (
    <FormField caption={Localize.t(caption)}>
      <FeePicker
        hasServiceFee={hasServiceFee}
        onSelect={(level, serviceFee) => {
          const value = new AmountParser(level.value).dropsToNative().toFixed();
          transaction.Fee = { currency: getNativeAsset(), value };
          takeOffer(serviceFee);
        }}
        payload={payload}
        source={source}
        txJson={transaction.JsonForSigning}
      />
    </FormField>
  );
}

/** Shows the two fees side by side, so that the slide still fits on a short screen. */
export function FixedFee({ hasServiceFee = true, ...props }: FeeProps) {
  const { source, transaction, payload } = props;
  const takeOffer = useServiceFee(props);
  return (
    <View style={TemplateStyles.columns}>
      <NetworkFee source={source} transaction={transaction} />
      {hasServiceFee ? (
        <FormField caption={Localize.t('events.serviceFee')} style={TemplateStyles.half}>
          <ServiceFee
            key={source.address}
            onSelect={takeOffer}
            payload={payload}
            source={source}
            txJson={transaction.JsonForSigning}
          />
        </FormField>
      ) : null}
    </View>
  );
}

/** Makes a high fee visible. The ledger keeps the fee, and the requester may have written any amount. */
function NetworkFee({ source, transaction }: Pick<TemplateProps, 'source' | 'transaction'>) {
  const { Fee, _tx: json } = transaction;
  useTelling(['Fee']);
  if (!Fee) return null;
  const payer = payerOf(transaction, source);
  const isHigh = findHighFees({ fee: Number(json.Fee), transaction: json, payer }).length > 0;
  return (
    <FormField caption={Localize.t('global.fee')} style={[TemplateStyles.half, isHigh && TemplateStyles.wholeLine]}>
      <FeeRow amount={`${Localize.formatNumber(Fee.value, 0, false)} ${currencyName(Fee.currency)}`} isHigh={isHigh} />
    </FormField>
  );
}
