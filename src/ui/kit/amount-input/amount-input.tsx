/**
 * The field in which an amount is typed. It shows the user's decimal separator; its owner gives and gets decimal texts
 * with a point, and keeps them: the field itself holds only what is being typed. What can't be read for certain stays in
 * the field, while the owner has no amount.
 */
import { type Ref, useContext, useEffect, useState } from 'react';
import {
  type ReturnKeyTypeOptions,
  type StyleProp,
  TextInput,
  type TextInputProps,
  type TextStyle,
} from 'react-native';
import { AppSizes } from '#/app/theme';
import { FieldCaption } from '#/ui/kit/form-field/field-caption';
import { type AmountValueType, afterTyping, type Change, type Draft, format, isGiven } from './amount-format';

export interface AmountInputProps extends Pick<TextInputProps, 'editable' | 'placeholderTextColor' | 'testID'> {
  value?: string;
  valueType?: AmountValueType;
  /** False allows whole numbers only. */
  fractional?: boolean;
  onChange?: (value: string) => void;
  /** Gets the reason why what was typed is no amount, and nothing once it is one. */
  onRefusal?: (reason?: string) => void;
  returnKeyType?: ReturnKeyTypeOptions;
  accessibilityLabel?: string;
  /** May depend on the text that is shown, such as its width. */
  style?: StyleProp<TextStyle> | ((shown: string) => StyleProp<TextStyle>);
  /** Reaches the text field itself. */
  ref?: Ref<TextInput>;
}

export function AmountInput({
  value = '',
  valueType,
  fractional,
  onChange,
  onRefusal,
  returnKeyType,
  style,
  ...field
}: AmountInputProps) {
  const [draft, setDraft] = useState<Draft>();
  const caption = useContext(FieldCaption);
  // The owner has taken another amount, or none.
  const current = draft?.value === value ? draft : undefined;
  if (draft && !current) setDraft(undefined);
  const shown = current?.shown ?? format(value);
  const refusal = current?.refusal;
  useEffect(() => {
    onRefusal?.(refusal);
    return () => onRefusal?.(undefined);
  }, [onRefusal, refusal]);

  const change = (event: Change) => {
    const before = isGiven(event, shown) ? undefined : (current ?? { shown, typed: shown, value });
    const next = afterTyping(event.text, before, valueType, fractional);
    setDraft(next);
    onChange?.(next.value);
  };
  return (
    <TextInput
      accessibilityLabel={caption}
      autoComplete="off"
      keyboardType="decimal-pad"
      onBlur={() => setDraft(refusal ? draft : undefined)}
      onChange={({ nativeEvent }) => change(nativeEvent)}
      placeholder="0"
      returnKeyType={returnKeyType || 'done'}
      {...field}
      style={[{ borderRadius: AppSizes.borderRadius }, typeof style === 'function' ? style(shown) : style]}
      value={shown}
    />
  );
}
