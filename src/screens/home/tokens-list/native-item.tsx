/**
 * What the account has of the network's own asset: the part that it can spend, and the part that the ledger holds back.
 * A press on an amount tells what both are worth.
 */

import { useState } from 'react';
import { type ImageStyle, type StyleProp, Text, View } from 'react-native';
import { Toast } from '#/app/dialogs';
import { AppStyles } from '#/app/theme';
import { Localize } from '#/base/localize';
import { NetworkService } from '#/ledger/network/network-service';
import { CalculateAvailableBalance, CalculateTotalReserve } from '#/ledger/network/reserve';
import { BigNumber } from '#/platform/decimal';
import { TokenAvatar, TokenIcon } from '#/screens/components/token-avatar/token-avatar';
import { useAnnouncement } from '#/screens/components/use-announcement';
import { useSetting } from '#/screens/components/use-setting';
import { BackendService, type CurrencyRate } from '#/services/backend-service';
import type { Account } from '#/storage/models/account';
import type { Network } from '#/storage/models/network';
import { CoreRepository } from '#/storage/repositories';
import { AmountText, Card, HorizontalLine, Icon, TouchableDebounce } from '#/ui/kit';
import { styles } from './styles';

interface NativeItemProps {
  account: Account;
  network: Network;
  discreetMode: boolean;
  /** Leaves out the reserve. */
  reorderEnabled: boolean;
  onPress: () => void;
}

export function NativeItem(props: NativeItemProps) {
  const fiatCurrency = useSetting(() => CoreRepository.getAppCurrency());
  const showReservePanel = useSetting((settings) => settings.showReservePanel);
  const shown = { fiatCurrency, showReservePanel };
  // Whatever changes here, people see the native amounts again.
  return <Amounts {...props} {...shown} key={`${props.network.key} ${Object.values(shown)}`} />;
}

interface AmountsProps extends NativeItemProps {
  fiatCurrency: string;
  showReservePanel: boolean;
}

function Amounts({ account, discreetMode, fiatCurrency, showReservePanel, ...props }: AmountsProps) {
  const { rate, isLoading, toggle } = useWorth(fiatCurrency);

  const spendable = CalculateAvailableBalance(account, true);
  const shownOf = (value: number) => (rate ? inCents(new BigNumber(value).times(rate.rate)) : value);
  const sign = rate && `${rate.symbol ?? rate.code} `;
  const isHeard = sign && !discreetMode;
  useAnnouncement(
    isHeard ? `${Localize.t('global.balance')} ${sign}${Localize.formatNumber(shownOf(spendable))}` : undefined,
  );

  const amount = (value: number) => ({
    discreet: discreetMode,
    discreetStyle: AppStyles.colorGrey,
    isLoading,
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

/** What isn't worth a cent is still worth something. */
function inCents(worth: BigNumber): string {
  const cents = worth.decimalPlaces(2);
  return (cents.isZero() ? worth.precision(2) : cents).toFixed();
}

/** The rate is there while amounts are to be shown in the currency. */
function useWorth(currency: string) {
  const [isWanted, setWanted] = useState(false);
  const [isLoading, setLoading] = useState(false);
  const [rate, setRate] = useState<CurrencyRate>();

  const fetchCurrencyRate = async () => {
    setLoading(true);
    const found = await BackendService.getCurrencyRate(currency).catch(() => undefined);
    // Without a price an account isn't worth 0.
    if (found?.rate) setRate(found);
    else Toast(Localize.t('global.unableToFetchCurrencyRate'));
    setLoading(false);
  };
  const toggle = () => {
    setWanted(!isWanted);
    if (!isWanted) fetchCurrencyRate();
  };
  return { rate: isWanted ? rate : undefined, isLoading, toggle };
}
