/**
 * What the ledger and the maker get for the transaction. Where the request leaves the fee open, the user chooses it.
 */
import { useEffect, useState } from 'react';
import { View } from 'react-native';
import { Localize, type TranslationKey } from '#/base/localize';
import { AmountParser } from '#/ledger/model/amount-parser';
import { getNativeAsset } from '#/ledger/model/monetary';
import { beyondTypeFee, isMainCost } from '#/screens/components/fee-list/high-fee';
import { FeePicker } from '#/screens/components/fee-picker/fee-picker';
import { FeeRow } from '#/screens/components/fee-picker/fee-row';
import { ServiceFee } from '#/screens/components/service-fee/service-fee';
import type { ServiceFee as Offer } from '#/services/backend-replies';
import { affordableServiceFee } from '#/services/signing/service-fee-payment';
import { FormField } from '#/ui/kit';
import { useHold } from './holds';
import { currencyName } from './rows';
import { TemplateStyles } from './styles';
import type { TemplateProps } from './template-props';
import { useTelling } from './told';

/** A transaction that several sign has the fee that they have agreed on. */
export const isFeeOpen = ({ payload }: TemplateProps): boolean => !payload.isMultiSign() && payload.leavesOpen('Fee');

/** Whether the offered fee can be paid beside the transaction as it stands. Not while that is being found out. */
function useAffordable({ source, transaction }: TemplateProps): boolean {
  const { ServiceFee: fee = 0, JsonForSigning: json } = transaction;
  const question = JSON.stringify([source.address, fee, json]);
  const [affordable, setAffordable] = useState<string>();
  // biome-ignore lint/correctness/useExhaustiveDependencies: the question tells when they have changed.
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

/** Nobody accepts a fee that was asked of another signer, or for an amount that had left more. */
function useServiceFee(props: TemplateProps): (offer: Offer) => void {
  const { source, transaction, setServiceFee, forceRender } = props;
  const [payer, setPayer] = useState<string>();
  useHold(!useAffordable(props) || (Boolean(transaction.ServiceFee) && payer !== source.address));
  return ({ value }) => {
    setServiceFee(Number(value));
    setPayer(source.address);
    forceRender();
  };
}

interface FeeChoiceProps extends TemplateProps {
  caption: TranslationKey;
  /** False where nobody is charged for it. */
  hasServiceFee?: boolean;
}

export function FeeChoice({ caption, hasServiceFee, ...props }: FeeChoiceProps) {
  const { source, transaction, payload } = props;
  const takeOffer = useServiceFee(props);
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
          takeOffer(serviceFee);
        }}
        payload={payload}
        source={source}
        txJson={transaction.JsonForSigning}
      />
    </FormField>
  );
}

/** Side by side: on a short screen they leave room for the slide. */
export function FixedFee(props: TemplateProps) {
  return props.transaction.Fee ? <Fees {...props} /> : null;
}

function Fees(props: TemplateProps) {
  const { source, transaction, payload } = props;
  const takeOffer = useServiceFee(props);
  return (
    <View style={TemplateStyles.fees}>
      <NetworkFee source={source} transaction={transaction} />
      <FormField caption={Localize.t('events.serviceFee')} style={TemplateStyles.fee}>
        <ServiceFee
          key={source.address}
          onSelect={takeOffer}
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
  const isHigh = isNetworkFeeHigh({ source, transaction });
  return (
    <FormField caption={Localize.t('global.fee')} style={[TemplateStyles.fee, isHigh && TemplateStyles.wholeLine]}>
      <FeeRow amount={`${Localize.formatNumber(Fee.value, 0, false)} ${currencyName(Fee.currency)}`} isHigh={isHigh} />
    </FormField>
  );
}

function isNetworkFeeHigh({ source, transaction }: Pick<TemplateProps, 'source' | 'transaction'>): boolean {
  const { _tx: json, ServiceFee = 0 } = transaction;
  return isMainCost(beyondTypeFee(Number(json.Fee), json), ServiceFee, source);
}

/** For a transaction that is shown as it is written: among its digits, nobody reads a fee. */
export function HighFee({ source, transaction }: TemplateProps) {
  if (!isNetworkFeeHigh({ source, transaction })) return null;
  return (
    <View style={TemplateStyles.fees}>
      <NetworkFee source={source} transaction={transaction} />
    </View>
  );
}
