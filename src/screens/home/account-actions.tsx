/**
 * The large buttons below the account, with which people send, swap and ask for money.
 */
import { View } from 'react-native';
import { Navigator } from '#/app/navigation/navigator';
import { AppScreens } from '#/base/constants';
import { Localize } from '#/base/localize';
import type { Account } from '#/storage/models/account';
import { RaisedButton, type RaisedButtonProps } from '#/ui/kit';
import { openSwapKiplet } from './own-kiplets';
import { shareAccount } from './share-account';
import { styles } from './styles';

interface Props {
  account: Account;
  isSignable: boolean;
  isSpendable: boolean;
  /**
   * Has an effect only together with `isSpendable`: without that, no swap button appears, whatever
   * this says.
   */
  canSwap: boolean;
  experimentalUI?: boolean;
}

/**
 * Describes the buttons as data first and draws them afterwards. A spendable account gets send,
 * swap and request, or just two buttons without `canSwap`. Any other account gets a single button,
 * which shares the account.
 */
export function AccountActions({ account, isSignable, isSpendable, canSwap, experimentalUI }: Props) {
  const share = () => shareAccount(account, isSignable);
  // `canSwap && {…}` can leave `false` in the list, which the drawing step turns into nothing.
  // Each `testID` also serves as the React key, so it must be unique within the list.
  const actions: (RaisedButtonProps | false)[] = isSpendable
    ? [
        {
          label: Localize.t('global.send'),
          icon: 'IconV2Send',
          primary: true,
          onPress: () => Navigator.push(AppScreens.Transaction.Payment),
          testID: 'send-button',
        },
        canSwap && {
          label: Localize.t('global.swap'),
          icon: 'IconV2Swap',
          // The arrow function keeps whatever the button hands to its handler from reaching
          // `openSwapKiplet` as an argument.
          onPress: () => openSwapKiplet(),
          testID: 'swap-button',
        },
        {
          label: Localize.t('global.request'),
          icon: 'IconV2Request',
          containerStyle: experimentalUI && styles.plainAction,
          onPress: share,
          testID: 'request-button',
        },
      ]
    : [
        {
          label: Localize.t('account.showAccountQR'),
          icon: 'IconQR',
          onPress: share,
          testID: 'show-account-qr-button',
        },
      ];
  return (
    <View style={styles.actions}>
      {actions.map((action) =>
        action ? (
          <View key={action.testID} style={styles.action}>
            <RaisedButton {...action} small />
          </View>
        ) : null,
      )}
    </View>
  );
}
