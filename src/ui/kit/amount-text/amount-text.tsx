/**
 * An amount with its currency, as short as possible. If something was left out, people can press it to see the rest.
 */
import { type ReactNode, useState } from 'react';
import { Alert, type StyleProp, Text, type TextStyle, View, type ViewStyle } from 'react-native';
import { Localize } from '#/base/localize';
import { NormalizeCurrencyCode } from '#/ledger/model/monetary';
import { TextPlaceholder } from '#/ui/kit/text-placeholder/text-placeholder';
import { TouchableDebounce } from '#/ui/kit/touchable-debounce/touchable-debounce';
import { unheard } from '#/ui/kit/unheard';
import { describeAmount, shortenCurrency } from './amount';
import { lighter, styles } from './styles';

export interface AmountTextProps {
  /** Use a decimal text for long amounts, because a number would lose digits. */
  value?: string | number;
  /** The currency code of the ledger. */
  currency?: string;
  /** Drawn before the amount. */
  prefix?: ReactNode | (() => ReactNode);
  /** Shows dots instead of the amount. */
  discreet?: boolean;
  discreetStyle?: StyleProp<TextStyle>;
  /** Shows the full amount as plain text. Use it for everything that people are about to sign. */
  immutable?: boolean;
  isLoading?: boolean;
  /** Leaves presses to the element around the amount. */
  toggleDisabled?: boolean;
  truncateCurrency?: boolean;
  truncateLp?: boolean;
  style?: StyleProp<TextStyle>;
  /** Wins over the usual style of the currency, which is a lighter form of the amount's style. */
  currencyStyle?: StyleProp<TextStyle>;
  /** The style of the row that contains the prefix and the text. */
  valueContainerStyle?: StyleProp<ViewStyle>;
  numberOfLines?: number;
  testID?: string;
}

export function AmountText({ value, prefix, numberOfLines, style, ...props }: AmountTextProps) {
  const [isFull, setIsFull] = useState(false);
  if (props.isLoading) {
    return (
      <View style={styles.row}>
        <TextPlaceholder isLoading length={11} numberOfLines={1} style={style} />
      </View>
    );
  }

  const { text, truncated, exact } = describeAmount(value, props.immutable);
  const currency = NormalizeCurrencyCode(props.currency);
  const prefixText = typeof prefix === 'string' ? prefix : '';

  if (props.immutable) {
    return (
      <Text numberOfLines={numberOfLines} style={[style, styles.amount]} testID={props.testID}>
        {`${prefixText}${text} ${currency}`.trimEnd()}
      </Text>
    );
  }

  const digits = isFull && truncated === 'HIGH' ? Localize.formatNumber(exact) : text;
  const shown = props.discreet ? '••••••••' : digits;
  const content = (
    <>
      {typeof prefix === 'function' ? prefix() : typeof prefix === 'string' ? null : prefix}
      <Text
        adjustsFontSizeToFit
        minimumFontScale={0.3}
        numberOfLines={numberOfLines ?? 1}
        style={[style, styles.text, styles.amount, props.discreet && props.discreetStyle]}
      >
        {/* This must be a single text. Of two, neither could change after the browser has translated the page. */}
        <Text {...(props.discreet && unheard())} testID={props.testID}>
          {`${prefixText}${shown}`}
        </Text>
        {currency ? (
          <Text style={[lighter(style), props.currencyStyle]}>
            {`\u00a0${shortenCurrency(currency, props.truncateCurrency, props.truncateLp)}`}
          </Text>
        ) : null}
      </Text>
    </>
  );
  const row = [styles.row, props.valueContainerStyle];

  // A hidden amount also stays hidden after a press, because somebody may be looking over the user's shoulder.
  if (!truncated || props.toggleDisabled || props.discreet) return <View style={row}>{content}</View>;

  const showRest = () => {
    if (truncated === 'HIGH') setIsFull(!isFull);
    else {
      Alert.alert(
        Localize.t('global.reallySmallAmount'),
        Localize.t('global.theAmountIsTooSmallToDisplay', { amount: Localize.formatNumber(exact, 0, false) }),
      );
    }
  };
  return (
    <TouchableDebounce onPress={showRest} style={row}>
      {content}
    </TouchableDebounce>
  );
}
