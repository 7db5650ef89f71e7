/**
 * Shows the name and the address of the account in use. A press opens the list of accounts.
 */
import { useState } from 'react';
import { type StyleProp, Text, View, type ViewStyle } from 'react-native';
import { Navigator } from '#/app/navigation/navigator';
import { AppSizes, AppStyles, StyleService } from '#/app/theme';
import { AppScreens } from '#/base/constants';
import { Localize } from '#/base/localize';
import { shownAddress } from '#/screens/components/shown-address';
import type { Account } from '#/storage/models/account';
import { AddressText, Icon, TouchableDebounce } from '#/ui/kit';

interface AccountSwitchElementProps {
  /**
   * Without an account, or with one that isn't valid, the element shows only a message, and
   * nothing can be pressed.
   */
  account?: Account;
  /** Shows dots in place of the address. */
  discreet?: boolean;
  /** Shows a button for adding an account in the list of accounts. */
  showAddAccountButton?: boolean;
  /**
   * Drops the horizontal padding, from the message as well as from the account.
   */
  noPadding?: boolean;
  /**
   * Comes last in the list of styles, so it wins over the element's own row style and padding.
   */
  containerStyle?: StyleProp<ViewStyle>;
  /** Called after another account has become the default. */
  onAccountSwitch?: (account: Account) => void;
  onSwitcherClose?: () => void;
}

export function AccountSwitchElement({ account, discreet = false, noPadding, ...props }: AccountSwitchElementProps) {
  // Turns the arrow and tells screen readers whether the list is open. The hook stands above the
  // early return, because hooks must run in the same order in each render.
  const [isOpen, setIsOpen] = useState(false);
  const container = [styles.row, !noPadding && styles.rowPadded, props.containerStyle];

  // For an `undefined` account the optional call gives `undefined`, so this branch is taken too.
  // Below it, `account` is certain to exist.
  if (!account?.isValid()) {
    return (
      <View style={container}>
        <Text style={AppStyles.h5}>{Localize.t('global.noAccountConfigured')}</Text>
      </View>
    );
  }

  const open = () => {
    setIsOpen(true);
    Navigator.showOverlay(AppScreens.Overlay.SwitchAccount, {
      discreetMode: discreet,
      showAddAccountButton: Boolean(props.showAddAccountButton),
      onSwitch: props.onAccountSwitch,
      // Nothing else sets `isOpen` back to `false`. The overlay has to call this however it
      // closes, or the arrow would keep pointing up.
      onClose: () => {
        setIsOpen(false);
        props.onSwitcherClose?.();
      },
    });
  };

  return (
    <TouchableDebounce aria-expanded={isOpen} onPress={open} style={container}>
      <View style={styles.texts}>
        <Text numberOfLines={1} style={AppStyles.h5}>
          {account.label}
        </Text>
        <AddressText testID="account-address-text">{shownAddress(account.address, discreet)}</AddressText>
      </View>
      <Icon name={isOpen ? 'IconChevronUp' : 'IconChevronDown'} size={25} style={AppStyles.imgColorGrey} />
    </TouchableDebounce>
  );
}

/**
 * `minWidth: 0` lets a long name shrink and be cut off, so that it doesn't push the arrow out of
 * the row.
 */
const styles = StyleService.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: 10 },
  rowPadded: { paddingHorizontal: AppSizes.paddingSml },
  texts: { flex: 1, minWidth: 0 },
});
