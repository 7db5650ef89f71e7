/**
 * Lets people choose the network fee of a transaction.
 */
import { type StyleProp, Text, View, type ViewStyle } from 'react-native';
import { AppStyles, StyleService } from '#/app/theme';
import { Localize } from '#/base/localize';
import type { FeeLevel } from '#/ledger/network/network-fee';
import { shape } from '#/platform/shapes';
import { nativeAmount } from '#/screens/components/native-amount';
import type { Account } from '#/storage/models/account';
import { TouchableDebounce } from '#/ui/kit';
import { feeTypes } from './fee-types';
import { findHighFees } from './high-fee';
import { styles } from './styles';

interface FeeListProps {
  items?: FeeLevel[];
  selectedItem?: FeeLevel;
  onItemPress?: (level: FeeLevel) => void;
  /** These two decide whether a fee is so high that it is red. */
  transaction: object;
  payer?: Account;
  containerStyle?: StyleProp<ViewStyle>;
}

export function FeeList(props: FeeListProps) {
  const { items = [], selectedItem, onItemPress, transaction, payer, containerStyle } = props;
  const least = items[0]?.value;
  return (
    <View role="radiogroup" style={[styles.list, containerStyle]}>
      {items.map((item) => (
        <FeeListItem
          isHigh={findHighFees({ fee: item.value, transaction, payer, least }).length > 0}
          item={item}
          key={item.type}
          onPress={onItemPress}
          selected={item.type === selectedItem?.type && item.value === selectedItem.value}
        />
      ))}
    </View>
  );
}

interface FeeListItemProps {
  item: FeeLevel;
  selected: boolean;
  isHigh: boolean;
  onPress?: (level: FeeLevel) => void;
}

function FeeListItem({ item, selected, isHigh, onPress }: FeeListItemProps) {
  const { label } = feeTypes[item.type];
  // A node may ask for so much that no level is low.
  const { color } = feeTypes[isHigh ? 'HIGH' : item.type];
  // The border and the mark are thin lines, so they need the same strong colour as the text.
  const ink = selected ? StyleService.ink(color) : undefined;
  return (
    <TouchableDebounce
      activeOpacity={0.8}
      aria-checked={selected}
      onPress={onPress && (() => onPress(item))}
      role="radio"
      style={[styles.row, selected && styles.rowSelected, ink && { borderColor: ink }]}
      testID={`fee-${item.type}`}
    >
      <View style={[styles.mark, ink && { borderColor: ink }]}>
        {selected ? <View {...shape.full} style={[styles.disc, { backgroundColor: ink }]} /> : null}
      </View>
      <Text numberOfLines={1} style={[AppStyles.pbold, styles.label, ink && { color: ink }]}>
        {Localize.t(label)}
      </Text>
      <Text style={[styles.value, ink && { color: ink }, isHigh && AppStyles.colorRed]}>
        {nativeAmount(item.value)}
      </Text>
    </TouchableDebounce>
  );
}
