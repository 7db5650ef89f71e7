/**
 * Shows the selected account. If there are others, a press opens their list.
 */
import { type StyleProp, Text, type ViewStyle } from 'react-native';
import { Navigator } from '#/app/navigation/navigator';
import { AppStyles } from '#/app/theme';
import { AppScreens } from '#/base/constants';
import { NothingToPick, PickerCard } from '#/screens/components/picker-card';
import type { Account } from '#/storage/models/account';
import { AddressText } from '#/ui/kit';

interface AccountPickerProps {
  accounts?: readonly Account[];
  selectedItem?: Account;
  onSelect?: (account: Account) => void;
  /** The style of the message that there is no account. */
  containerStyle?: StyleProp<ViewStyle>;
}

export function AccountPicker({ accounts = [], selectedItem, onSelect, containerStyle }: AccountPickerProps) {
  if (accounts.length === 0 || !selectedItem) return <NothingToPick style={containerStyle} text="No item available" />;
  const open = (onClose: () => void) =>
    void Navigator.showOverlay(AppScreens.Overlay.SelectAccount, {
      accounts,
      selected: selectedItem,
      onSelect,
      onClose,
    });
  // The selected account may no longer be among those that people can select.
  const hasOthers = accounts.some(({ address }) => address !== selectedItem.address);
  return (
    <PickerCard onOpen={hasOthers ? open : undefined} testID="account-picker">
      <Text numberOfLines={1} style={AppStyles.pbold}>
        {selectedItem.label}
      </Text>
      <AddressText>{selectedItem.address}</AddressText>
    </PickerCard>
  );
}
