/**
 * Tells how the event has changed the reserve, which is the part of the balance that people can't spend.
 */
import { Text, View } from 'react-native';
import { Navigator } from '#/app/navigation/navigator';
import { AppStyles } from '#/app/theme';
import { AppScreens } from '#/base/constants';
import { Localize } from '#/base/localize';
import { NetworkService } from '#/ledger/network/network-service';
import { reserveFor } from '#/screens/events/reserve';
import { Button, Icon } from '#/ui/kit';
import { styles } from './styles';
import type { WidgetProps } from './widget-props';

/**
 * Draws nothing unless the view has a reserve change. `Contents` removes that change for objects
 * that are gone, so this widget needn't check for them.
 */
export function ReserveChangeWidget({ view: { reserve }, account }: WidgetProps) {
  if (!reserve) return null;
  // Any action other than "INC" is described as a decrease, with the open lock and the matching
  // text.
  const locks = reserve.action === 'INC';
  // The view only carries a count. `reserveFor` turns it into the amount named in the text.
  const values = { ownerReserve: reserveFor(reserve.count), nativeAsset: NetworkService.getNativeAsset() };
  return (
    <View style={styles.centered}>
      <View style={styles.sign}>
        <Icon name={locks ? 'IconLock' : 'IconUnlock'} size={18} style={styles.icon} />
        <Text style={[AppStyles.subtext, AppStyles.bold]}>{Localize.t('global.reserve')}</Text>
      </View>
      <Text style={[AppStyles.subtext, AppStyles.textCenterAligned]}>
        {locks
          ? Localize.t('events.thisTransactionIncreaseAccountReserve', values)
          : Localize.t('events.thisTransactionDecreaseAccountReserve', values)}
      </Text>
      <Button
        label={Localize.t('events.myBalanceAndReserve')}
        light
        onPress={() => {
          // `account` is undefined once the account has been removed. In that case, or without a
          // balance, a tap does nothing.
          if (account?.balance) void Navigator.showOverlay(AppScreens.Overlay.ExplainBalance, { account });
        }}
        roundedSmall
        style={styles.reserveButton}
      />
    </View>
  );
}
