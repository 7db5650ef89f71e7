/**
 * Shows the selected asset of an account. If there are others, a press opens their list.
 */
import type { StyleProp, ViewStyle } from 'react-native';
import { Navigator } from '#/app/navigation/navigator';
import { AppScreens } from '#/base/constants';
import { CurrencyItem, type HeldAsset } from '#/screens/components/currency-item/currency-item';
import { NothingToPick, PickerCard } from '#/screens/components/picker-card';
import type { Account } from '#/storage/models/account';

interface CurrencyPickerProps {
  account?: Account;
  currencies?: readonly HeldAsset[];
  selectedItem?: HeldAsset;
  onSelect?: (asset: HeldAsset) => void;
  /** The style of the message that there is no asset. */
  containerStyle?: StyleProp<ViewStyle>;
}

export function CurrencyPicker({
  account,
  currencies = [],
  selectedItem,
  onSelect,
  containerStyle,
}: CurrencyPickerProps) {
  if (currencies.length === 0 || !selectedItem)
    return <NothingToPick style={containerStyle} text="No Item available" />;
  const open = (onClose: () => void) =>
    void Navigator.showOverlay(AppScreens.Overlay.SelectCurrency, {
      account,
      currencies,
      selectedItem,
      onSelect,
      onClose,
    });
  // The account may have lost the selected asset, which is no longer in the list then.
  const hasOthers = currencies.some((currency) => currency !== selectedItem);
  return (
    <PickerCard onOpen={hasOthers ? open : undefined} testID="currency-picker">
      <CurrencyItem account={account} item={selectedItem} />
    </PickerCard>
  );
}
