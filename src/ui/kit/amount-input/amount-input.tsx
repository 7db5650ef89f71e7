/**
 * The field for an amount. It shows the user's own decimal separator, but its owner gives and gets decimal texts with a
 * point. The owner stores the amount, and the field only stores the text that people are typing. If that text has no
 * clear meaning, it stays in the field, and the owner gets an empty amount.
 */
import { type Ref, useContext, useEffect, useRef, useState } from 'react';
import {
  type ReturnKeyTypeOptions,
  type StyleProp,
  TextInput,
  type TextInputProps,
  type TextStyle,
} from 'react-native';
import { AppSizes } from '#/app/theme';
import { FieldCaption } from '#/ui/kit/form-field/field-caption';
import { type AmountDraft, type AmountValueType, afterTyping, format, isGiven, type TextChange } from './amount-format';

export interface AmountInputProps extends Pick<TextInputProps, 'editable' | 'placeholderTextColor' | 'testID'> {
  value?: string;
  valueType?: AmountValueType;
  /** `false` only allows whole numbers. */
  fractional?: boolean;
  onChange?: (value: string) => void;
  /** Gets the reason why the typed text isn't an amount, and `undefined` as soon as it is one. */
  onRefusal?: (reason?: string) => void;
  returnKeyType?: ReturnKeyTypeOptions;
  accessibilityLabel?: string;
  /** A function gets the shown text, so that the style can depend on it, for example on its length. */
  style?: StyleProp<TextStyle> | ((shown: string) => StyleProp<TextStyle>);
  /** The ref of the text field itself. */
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
  const [draft, setDraft] = useState<AmountDraft>();
  const caption = useContext(FieldCaption);
  // If the owner has set another amount, or none, the typed text is dropped.
  const current = draft?.value === value ? draft : undefined;
  if (draft && !current) setDraft(undefined);
  const shown = current?.shown ?? format(value);
  const refusal = current?.refusal;
  useEffect(() => {
    onRefusal?.(refusal);
    return () => onRefusal?.(undefined);
  }, [onRefusal, refusal]);

  const before = current ?? { shown, typed: shown, value };
  const read = (text: string, before?: AmountDraft) => {
    const next = afterTyping(text, before, valueType, fractional);
    setDraft(next);
    onChange?.(next.value);
  };
  const change = (event: TextChange) => read(event.text, isGiven(event, shown) ? undefined : before);

  // People may choose the asset after the amount. The same text can be too high for another asset, or possible at last.
  // An amount that comes together with its asset stays as it is.
  const last = useRef({ valueType, value });
  useEffect(() => {
    const isOnlyAssetNew = valueType !== last.current.valueType && value === last.current.value;
    if (isOnlyAssetNew && shown) read(shown, before);
    last.current = { valueType, value };
  });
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
