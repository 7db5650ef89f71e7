/**
 * Lists the changes of one network.
 */
import { Text, View } from 'react-native';
import { AppSizes, AppStyles, StyleService } from '#/app/theme';
import { NetworkRailsChangesType } from '#/base/enums';
import { Localize } from '#/base/localize';
import { NetworkDot } from '#/screens/components/network-dot/network-dot';
import type { NetworkChange } from '#/storage/repositories/network-repository';
import { Icon } from '#/ui/kit';

/**
 * `network` is missing if neither the backend's list nor the stored one knows the key.
 */
interface NetworkChangesBlockProps {
  network?: { name: string; color: string };
  changes: NetworkChange[];
}

/**
 * Taken out of the enum so that they can serve as computed keys in `looks` and in the comparison
 * in `ChangeRow`.
 */
const { RemovedNetwork, AddedNode, RemovedNode, ChangedProperty } = NetworkRailsChangesType;

/** There is no entry for a new network, because its name and its nodes are shown anyway. */
const looks = {
  [RemovedNetwork]: { text: 'settings.removeNetwork', color: 'Red', icon: 'IconX', size: 20 },
  [AddedNode]: { text: 'settings.addedNode', color: 'Green', icon: 'IconPlus', size: 20 },
  [RemovedNode]: { text: 'settings.removedNode', color: 'Red', icon: 'IconMinus', size: 20 },
  [ChangedProperty]: { text: 'settings.changedProperty', color: 'Orange', icon: 'IconEdit', size: 15 },
} as const;

/**
 * Type and value together form the key of a row, so the same change mustn't occur twice within one
 * network. Two nodes added to it differ in their value.
 */
export function NetworkChangesBlock({ network, changes }: NetworkChangesBlockProps) {
  const { name, color } = network ?? { name: 'UNKNOWN_NETWORK', color: '#000' };
  return (
    <View style={styles.block}>
      <View style={styles.header}>
        <NetworkDot color={color} size={AppSizes.scale(13)} />
        <Text numberOfLines={1} style={[AppStyles.pbold, AppStyles.flexShrink1]}>
          {name}
        </Text>
      </View>
      {changes.map((change) => (
        <ChangeRow {...change} key={`${change.type} ${change.value}`} />
      ))}
    </View>
  );
}

/**
 * A new network gets no row. The early return also narrows `type`, without which `looks[type]`
 * wouldn't compile, as `looks` has no such entry.
 */
function ChangeRow({ type, value }: NetworkChange) {
  if (type === NetworkRailsChangesType.AddedNetwork) return null;
  const { text, color, icon, size } = looks[type];
  // The colour's name is part of two style names: 'Red' selects `rowRed` here and `imgColorRed` in
  // the theme. Another colour in `looks` needs both. A removed network shows no value, since the
  // header already names it.
  return (
    <View style={[styles.row, styles[`row${color}`]]}>
      <Text style={[AppStyles.subtext, AppStyles.flex1]}>
        <Text style={AppStyles.bold}>{Localize.t(text)}</Text>
        {type === RemovedNetwork ? null : `: ${value}`}
      </Text>
      <Icon name={icon} size={size} style={AppStyles[`imgColor${color}`]} />
    </View>
  );
}

/**
 * The literal types and `as const` keep the theme's colour names exact instead of widening them to
 * `string`.
 */
const row = (
  borderColor: '$red' | '$green' | '$orange',
  backgroundColor: '$lightRed' | '$lightGreen' | '$lightOrange',
) => ({ borderColor, backgroundColor }) as const;

const styles = StyleService.create({
  block: { gap: 10 },
  header: { flexDirection: 'row', alignItems: 'center', gap: 10 },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    paddingHorizontal: 15,
    paddingVertical: 10,
    borderRadius: AppSizes.cardRadius,
    borderWidth: 1,
  },
  rowRed: row('$red', '$lightRed'),
  rowGreen: row('$green', '$lightGreen'),
  rowOrange: row('$orange', '$lightOrange'),
});
