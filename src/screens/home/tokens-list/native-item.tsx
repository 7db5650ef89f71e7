/**
 * Shows how much of the network's own asset the account can spend, and how much the ledger reserves. People press an
 * amount to see both in their own currency.
 */

import { useEffect, useRef, useState } from 'react';
import { type ImageStyle, type StyleProp, Text, View } from 'react-native';
import { Toast } from '#/app/dialogs';
import { AppStyles } from '#/app/theme';
import { Localize } from '#/base/localize';
import { needed } from '#/base/within';
import { NetworkService } from '#/ledger/network/network-service';
import { CalculateAvailableBalance, CalculateTotalReserve } from '#/ledger/network/reserve';
import { TokenAvatar, TokenIcon } from '#/screens/components/token-avatar/token-avatar';
import { useAnnounce } from '#/screens/components/use-announcement';
import { useSetting } from '#/screens/components/use-setting';
import { BackendService, type CurrencyRate } from '#/services/backend-service';
import { worthOf } from '#/services/payments/worth';
import type { Account } from '#/storage/models/account';
import type { Network } from '#/storage/models/network';
import { CoreRepository } from '#/storage/repositories';
import { AmountText, Card, HorizontalLine, Icon, TouchableDebounce } from '#/ui/kit';
import { styles } from './styles';

interface NativeItemProps {
  account: Account;
  network: Network;
  discreetMode: boolean;
  /** `true` while people sort the list. The reserve is hidden then. */
  reorderEnabled: boolean;
  onPress: () => void;
}

export function NativeItem(props: NativeItemProps) {
  const fiatCurrency = useSetting(() => CoreRepository.getAppCurrency());
  const showReservePanel = useSetting((settings) => settings.showReservePanel);
  const shown = { fiatCurrency, showReservePanel };
  // After a change of any of these values, the amounts appear in the native asset again.
  return <Amounts {...props} {...shown} key={`${props.network.key} ${Object.values(shown)}`} />;
}

interface AmountsProps extends NativeItemProps {
  fiatCurrency: string;
  showReservePanel: boolean;
}

function Amounts({ account, discreetMode, fiatCurrency, showReservePanel, ...props }: AmountsProps) {
  const { rate, toggle } = useWorth(fiatCurrency);

  const spendable = CalculateAvailableBalance(account, true);
  const shownOf = (value: number) => (rate ? worthOf(String(value), rate.rate) : value);
  const sign = rate && `${rate.symbol ?? rate.code} `;

  const announce = useAnnounce();
  const lastRate = useRef(rate);
  useEffect(() => {
    // Only a press changes the rate. The balance also changes when a payment arrives.
    if (rate === lastRate.current) return;
    lastRate.current = rate;
    const unit = sign ?? `${NetworkService.getNativeAsset()} `;
    if (!discreetMode) announce(`${Localize.t('global.balance')} ${unit}${Localize.formatNumber(shownOf(spendable))}`);
  });

  const amount = (value: number) => ({
    discreet: discreetMode,
    discreetStyle: AppStyles.colorGrey,
    toggleDisabled: true,
    value: shownOf(value),
  });
  const prefix = (icon: StyleProp<ImageStyle>, meaning: string) =>
    sign ?? (
      <View accessibilityLabel={`${meaning} ${NetworkService.getNativeAsset()}`} role="img">
        <TokenIcon containerStyle={styles.iconBox} style={icon} token="Native" />
      </View>
    );

  return (
    <Card isPassedOver onPress={props.onPress} style={styles.native} testID="native-currency">
      <View style={styles.nativeRow}>
        <TouchableDebounce onPress={props.onPress} style={styles.nativeAsset}>
          <TokenAvatar size={35} token="Native" />
          <Text style={AppStyles.pbold}>{NetworkService.getNativeAsset()}</Text>
        </TouchableDebounce>
        <View style={[styles.nativeAmount, styles.explained]}>
          <TouchableDebounce
            onPress={props.onPress}
            style={[styles.narrow, styles.explain]}
            testID="explain-balance-button"
          >
            <Text numberOfLines={1} style={styles.explainLabel}>
              {Localize.t('home.explainMyBalance')}
            </Text>
          </TouchableDebounce>
          <TouchableDebounce onPress={toggle} style={styles.narrow}>
            {sign ? <View accessibilityLabel={Localize.t('global.balance')} role="img" /> : null}
            <AmountText
              {...amount(spendable)}
              prefix={prefix([styles.icon, discreetMode && AppStyles.imgColorGrey], Localize.t('global.balance'))}
              style={styles.nativeBalance}
              testID="account-native-balance"
            />
          </TouchableDebounce>
        </View>
      </View>
      {showReservePanel && !props.reorderEnabled ? (
        <>
          <HorizontalLine height={1} />
          <View style={styles.nativeRow}>
            <Icon name="IconInfo" size={15} style={AppStyles.imgColorGrey} />
            <Text style={styles.reserveLabel}>{Localize.t('global.reserved')}</Text>
            <TouchableDebounce onPress={toggle} style={styles.nativeAmount}>
              {sign ? <View accessibilityLabel={Localize.t('global.reserved')} role="img" /> : null}
              <AmountText
                {...amount(CalculateTotalReserve(account))}
                prefix={prefix([styles.smallIcon, AppStyles.imgColorGrey], Localize.t('global.reserved'))}
                style={styles.reserve}
              />
            </TouchableDebounce>
          </View>
        </>
      ) : null}
    </Card>
  );
}

/**
 * `rate` is `undefined` while the amounts appear in the native asset. They do so until a rate has loaded, because people
 * want to see their balance meanwhile.
 */
function useWorth(currency: string) {
  const [isWanted, setWanted] = useState(false);
  const [isLoading, setLoading] = useState(false);
  const [rate, setRate] = useState<CurrencyRate>();
  const shown = isWanted && !isLoading ? rate : undefined;

  const fetchCurrencyRate = async () => {
    setLoading(true);
    const answer = BackendService.getCurrencyRate(currency);
    const found = await needed(answer).catch(() => undefined);
    // A rate of 0 means that there is no price. The account must not look as if it were worth nothing.
    if (found?.rate) setRate(found);
    else Toast(Localize.t('global.unableToFetchCurrencyRate'));
    setLoading(false);
  };
  const toggle = () => {
    setWanted(!shown);
    if (!shown && !isLoading) fetchCurrencyRate();
  };
  return { rate: shown, toggle };
}
