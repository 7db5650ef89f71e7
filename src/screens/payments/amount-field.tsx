/**
 * The field for an amount that people pay or ask for. For the native asset it also shows the worth in the user's
 * currency, which people can type instead.
 */
import { type ReactNode, useEffect, useRef, useState } from 'react';
import { Text, type TextInput, TouchableWithoutFeedback, View } from 'react-native';
import { AppFonts, StyleService } from '#/app/theme';
import { Localize } from '#/base/localize';
import { EditButton } from '#/screens/components/edit-button';
import { type Rate, useCurrencyRate } from '#/screens/components/use-currency-rate';
import { amountWorth, worthOf } from '#/services/payments/worth';
import { AmountInput, AmountRefusal, AmountValueType, Card, HorizontalLine } from '#/ui/kit';
import { focusRing } from '#/ui/kit/focus-ring';
import { amountRoom, fittingSize } from './fitting-size';

interface AmountFieldProps {
  /** A decimal text with a point. It is empty while there is no amount. */
  value: string;
  /** Gets the rate, too, if people have typed the worth and not the amount. */
  onChange: (value: string, typedAt?: Rate) => void;
  /** Decides how many digits are allowed. */
  valueType: AmountValueType;
  /** Gets the reason why the typed text isn't a valid amount, and `undefined` when it is valid again. */
  onRefusal?: (reason?: string) => void;
  /** `false` for a token, whose worth isn't known. */
  hasWorth: boolean;
  /** Shown at the end of the amount, such as the button that selects the asset. Without it, the amount is centred. */
  action?: ReactNode;
}

const { base, h1, p } = AppFonts;
/** The part of the card's width that the amount has: beside the edit button, and beside `action`. */
const shares = { edit: 0.7, action: 0.55 };

/** Returns the width for one letter more than the text has, so that the cursor stays visible. */
const widthOf = (text: string, fontSize: number) => ((Math.max(text.length, 1) + 1) * fontSize) / 2;

export function AmountField({ value, onChange, onRefusal, valueType, hasWorth, action }: AmountFieldProps) {
  const field = useRef<TextInput>(null);
  const focus = () => field.current?.focus();
  const styleOf = (shown: string) => {
    const fontSize = fittingSize(`${shown}|`, h1.size, shares[action ? 'action' : 'edit'] * amountRoom);
    return [styles.amount, { fontSize }, action ? styles.wide : [styles.middle, { width: widthOf(shown, fontSize) }]];
  };
  const [refusal, setRefusal] = useState<string>();
  const [worthRefusal, setWorthRefusal] = useState<string>();
  const reason = refusal ?? worthRefusal;
  useEffect(() => onRefusal?.(reason), [onRefusal, reason]);
  // One ring marks the focus of both fields, because there isn't enough room for a ring around each.
  const [isFocused, setIsFocused] = useState(false);
  return (
    <View onBlur={() => setIsFocused(false)} onFocus={() => setIsFocused(true)}>
      <Card style={[styles.card, isFocused && styles.focused]}>
        <TouchableWithoutFeedback accessible={false} focusable={false} onPress={focus}>
          <View style={[styles.line, !action && styles.centered]}>
            <AmountInput
              accessibilityLabel={Localize.t('global.amount')}
              onChange={onChange}
              onRefusal={setRefusal}
              placeholderTextColor={StyleService.ink('$textSecondary')}
              ref={field}
              style={styleOf}
              testID="amount-input"
              value={value}
              valueType={valueType}
            />
            {action ?? <EditButton onPress={focus} subject={Localize.t('global.amount')} />}
          </View>
        </TouchableWithoutFeedback>
        <AmountRefusal reason={refusal} />
        {hasWorth && action ? <HorizontalLine height={1} style={styles.rule} /> : null}
        {hasWorth ? (
          <Worth amount={value} isCentered={!action} onChange={onChange} onRefusal={setWorthRefusal} />
        ) : null}
        <AmountRefusal reason={worthRefusal} />
      </Card>
    </View>
  );
}

interface WorthProps extends Pick<AmountFieldProps, 'onChange'> {
  amount: string;
  onRefusal: (reason?: string) => void;
  isCentered: boolean;
}

function Worth({ amount, onChange, onRefusal, isCentered }: WorthProps) {
  const rate = useCurrencyRate(true);
  const price = rate?.rate ?? 0;
  // Keeps the worth exactly as people have typed it, until the amount or the price changes.
  const [typed, setTyped] = useState({ worth: '', amount: '', price });
  const isTyped = typed.amount === amount && typed.price === price;
  const change = (text: string) => {
    const bought = amountWorth(text, price);
    setTyped({ worth: text, amount: bought, price });
    onChange(bought, rate);
  };
  // Without a rate the worth is unknown, and 0 would be wrong.
  const isKnown = rate !== undefined && rate.rate > 0;
  return (
    <View style={[styles.worth, isCentered && styles.centered]}>
      {isKnown ? (
        <>
          <Text style={styles.worthText}>~ </Text>
          <AmountInput
            accessibilityLabel={rate.code}
            onChange={change}
            onRefusal={onRefusal}
            placeholderTextColor={StyleService.ink('$textSecondary')}
            style={(shown) => [
              styles.worthInput,
              isCentered ? [styles.middle, { width: widthOf(shown, p.size) }] : styles.wide,
            ]}
            testID="amount-rate-input"
            value={isTyped ? typed.worth : worthOf(amount, price)}
            valueType={AmountValueType.IOU}
          />
          <Text style={styles.worthText}>{rate.code}</Text>
        </>
      ) : null}
    </View>
  );
}

const styles = StyleService.create({
  card: { gap: 5 },
  focused: focusRing,
  line: { flexDirection: 'row', alignItems: 'center', gap: 10, minHeight: 1.5 * h1.size },
  centered: { justifyContent: 'center' },
  amount: { fontFamily: base.familyMonoBold, color: '$textPrimary', padding: 0, outlineWidth: 0 },
  middle: { textAlign: 'center' },
  wide: { flex: 1, minWidth: 0 },
  rule: { marginVertical: 5 },
  worth: { flexDirection: 'row', alignItems: 'center', minHeight: 1.5 * p.size },
  worthText: { fontFamily: base.family, fontSize: p.size, color: '$textSecondary' },
  worthInput: { fontFamily: base.familyMono, fontSize: p.size, color: '$textSecondary', padding: 0, outlineWidth: 0 },
});
