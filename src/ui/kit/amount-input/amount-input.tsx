/**
 * The field in which an amount is typed. It shows the device's decimal separator; its owner gives and gets decimal
 * texts with a point, and keeps them: the field holds nothing of its own.
 */
import { type Ref, useContext } from 'react';
import { type ReturnKeyTypeOptions, TextInput, type TextInputProps } from 'react-native';
import { AppSizes } from '#/app/theme';
import { FieldCaption } from '#/ui/kit/form-field/field-caption';
import { type AmountValueType, afterTyping, format, normalize } from './amount-format';

export interface AmountInputProps
  extends Pick<TextInputProps, 'editable' | 'placeholderTextColor' | 'style' | 'testID'> {
  value?: string;
  valueType?: AmountValueType;
  /** False allows whole numbers only. */
  fractional?: boolean;
  onChange?: (value: string) => void;
  returnKeyType?: ReturnKeyTypeOptions;
  accessibilityLabel?: string;
  /** Reaches the text field itself. */
  ref?: Ref<TextInput>;
}

export function AmountInput({
  value,
  valueType,
  fractional,
  onChange,
  returnKeyType,
  style,
  ...field
}: AmountInputProps) {
  const shown = format(value, valueType, fractional);
  const caption = useContext(FieldCaption);
  return (
    <TextInput
      accessibilityLabel={caption}
      autoComplete="off"
      keyboardType="decimal-pad"
      onChangeText={(text) => onChange?.(normalize(afterTyping(text, shown, valueType, fractional)))}
      placeholder="0"
      returnKeyType={returnKeyType || 'done'}
      {...field}
      style={[{ borderRadius: AppSizes.borderRadius }, style]}
      value={shown}
    />
  );
}

AmountInput.format = format;
AmountInput.normalize = normalize;
