/*
 * Shows amounts in the forms that the props of `AmountText` give them: by size, unshortened,
 * hidden, loading, with long currency codes, with prefixes and in a narrow box. The examples hold
 * no state, so each looks the same every time it renders. Several repeat one value or code and
 * change a single prop, which makes the effect of that prop visible.
 */
import { View } from 'react-native';
import { AppStyles } from '#/app/theme';
import { AmountText, Icon } from '#/ui/kit';
import type { Examples } from '../show-examples';

/**
 * Both codes have 40 hex digits, the long form of a currency code on the ledger, as opposed to
 * three characters such as `USD`.
 */
const poolToken = '03930D02208264E2E40EC1B0C09E4DB96EE197B1';
const kelvins = '4B656C76696E7300000000000000000000000000';

export const examples: Examples = {
  // Ranges from zero, through less than one drop (0.000001 XRP), up to 16 digits. The values are
  // strings because a number would turn 9999999999999999 into 10000000000000000.
  Sizes: () => (
    <View style={AppStyles.gapExtraSml}>
      {['0', '0.000000005', '1234.56789', '123456.789', '9999999999999999'].map((value) => (
        <AmountText key={value} currency="XRP" style={[AppStyles.p, AppStyles.monoBold]} testID={value} value={value} />
      ))}
    </View>
  ),
  'As it is signed': () => (
    <AmountText currency="XRP" immutable style={[AppStyles.p, AppStyles.monoBold]} value="100000000000.123456" />
  ),
  'Hidden and loading': () => (
    <View style={AppStyles.gapExtraSml}>
      <AmountText
        currency="XRP"
        discreet
        discreetStyle={AppStyles.colorGrey}
        style={AppStyles.h3}
        testID="hidden"
        value="0.000000005"
      />
      <AmountText isLoading style={AppStyles.h3} />
    </View>
  ),
  'Long codes': () => (
    <View style={AppStyles.gapExtraSml}>
      <AmountText currency={kelvins} style={AppStyles.p} value="12.5" />
      <AmountText currency={kelvins} style={AppStyles.p} truncateCurrency value="12.5" />
      <AmountText currency={poolToken} style={AppStyles.p} truncateCurrency value="12.5" />
      <AmountText currency={poolToken} style={AppStyles.p} truncateLp value="12.5" />
    </View>
  ),
  'With a prefix': () => (
    <View style={AppStyles.gapExtraSml}>
      <AmountText currency="XRP" prefix="-" style={[AppStyles.p, AppStyles.colorRed]} value="12.5" />
      <AmountText currency="שקל" prefix="-" style={AppStyles.p} testID="shekels" value="12.5" />
      <AmountText
        prefix={() => <Icon name="IconCoins" style={AppStyles.imgColorPrimary} />}
        style={AppStyles.h3}
        value="12.5"
      />
    </View>
  ),
  'Too little room': () => (
    <View style={[AppStyles.gapExtraSml, { width: 160 }]}>
      <AmountText currency="XRP" style={AppStyles.h3} value="12345678901.123456" />
    </View>
  ),
};
