/**
 * A list of ways to make a payment. If there is only one, it is selected at once.
 */
import { useState } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';
import { AppStyles } from '#/app/theme';
import { Localize } from '#/base/localize';
import { InfoMessage } from '#/ui/kit';
import { deeplyEqual } from '#/ui/kit/memo-themed';
import type { PaymentOption } from './find-payment-options';
import { PaymentOptionItem } from './payment-option-item';
import { type PaymentQuestion, usePaymentOptions } from './use-payment-options';

export type { PaymentOption };

/** Each question needs its own picker: make the `key` from all three values of the question. */
interface PaymentOptionsPickerProps extends PaymentQuestion {
  /** Called with `undefined` when no option is selected any more. */
  onSelect: (option?: PaymentOption) => void;
  containerStyle?: StyleProp<ViewStyle>;
}

/** The messages for an empty list. */
const reasons = {
  none: 'payload.noPaymentOptionsFound',
  refused: 'payload.nodeCannotTell',
  unreachable: 'account.unableGetAccountInfo',
} as const;

const places = [undefined, undefined, undefined];

export function PaymentOptionsPicker({ onSelect, containerStyle, ...question }: PaymentOptionsPickerProps) {
  const [selected, setSelected] = useState<PaymentOption>();
  const choose = (option?: PaymentOption) => {
    setSelected(option);
    onSelect(option);
  };
  const { options = places, isExpired, failure, findAgain } = usePaymentOptions(question, choose);

  if (options.length === 0) {
    return (
      <InfoMessage
        actionButtonIcon="IconRepeat"
        actionButtonLabel={Localize.t('payload.findNewPaymentOptions')}
        containerStyle={containerStyle}
        label={Localize.t(isExpired ? 'payload.paymentOptionsExpired' : reasons[failure ?? 'none'])}
        onActionButtonPress={findAgain}
        type="neutral"
      />
    );
  }
  return (
    <View role="radiogroup" style={[AppStyles.gapExtraSml, containerStyle]}>
      {options.map((option, index) => {
        const isSelected = option !== undefined && deeplyEqual(option, selected);
        return (
          <PaymentOptionItem
            isSelected={isSelected}
            item={option}
            // biome-ignore lint/suspicious/noArrayIndexKey: options have no id, only a place.
            key={index}
            onPress={() => choose(isSelected ? undefined : option)}
          />
        );
      })}
    </View>
  );
}
