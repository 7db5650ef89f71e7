/**
 * Lets people choose how to make a payment. The slide is held until they have chosen. The choice only counts for this
 * payer, recipient and amount.
 */
import { useLayoutEffect, useState } from 'react';
import { Localize } from '#/base/localize';
import type { AmountValue } from '#/ledger/model/fields';
import { getNativeAsset } from '#/ledger/model/monetary';
import type { Payment } from '#/ledger/model/transactions/payment';
import { type PaymentOption, PaymentOptionsPicker } from '#/screens/review/payment-options/payment-options-picker';
import { FormField } from '#/ui/kit';
import { useHold } from './holds';
import type { PropsFor } from './template-props';
import { useTelling } from './told';

export function PayWith(props: PropsFor<Payment>) {
  const { Account: payer = props.source.address, Amount, Destination } = props.transaction;
  // When one of these changes, the component starts again, so that nothing is left of earlier options.
  const question = JSON.stringify([payer, Destination, Amount]);
  useHold(!Amount || !Destination);
  if (!Amount || !Destination) return null;
  return <Ways {...props} amount={Amount} destination={Destination} key={question} payer={payer} />;
}

function Ways(props: PropsFor<Payment> & { amount: AmountValue; destination: string; payer: string }) {
  const { transaction, amount, destination, payer, forceRender } = props;
  const [option, setOption] = useState<PaymentOption>();
  useHold(!option);
  useTelling(['SendMax', 'Paths']);

  const choose = (chosen?: PaymentOption) => {
    pay(transaction, chosen);
    setOption(chosen);
    forceRender();
  };
  useLayoutEffect(() => () => pay(transaction), [transaction]);

  return (
    <FormField caption={Localize.t('global.payWith')}>
      <PaymentOptionsPicker amount={amount} destination={destination} onSelect={choose} source={payer} />
    </FormField>
  );
}

function pay(transaction: Payment, option?: PaymentOption): void {
  const spent = option?.source_amount;
  const maximum = typeof spent === 'string' ? { currency: getNativeAsset(), value: spent } : spent;
  // The ledger refuses `SendMax` if the native asset is paid with the native asset.
  const isNative = maximum?.currency === getNativeAsset() && transaction.Amount?.currency === getNativeAsset();
  transaction.SendMax = isNative ? undefined : maximum;
  transaction.Paths = option?.paths_computed.length ? option.paths_computed : undefined;
}
