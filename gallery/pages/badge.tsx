/*
 * Demonstrates Badge by its kinds, its sizes and a colour given by hand, all without state.
 */
import { View } from 'react-native';
import { AppStyles } from '#/app/theme';
import { Badge, BadgeType } from '#/ui/kit';
import type { Examples } from '../show-examples';

const row = [AppStyles.row, AppStyles.centerAligned, { flexWrap: 'wrap' as const, rowGap: 10 }];

export const examples: Examples = {
  // Reads the kinds from BadgeType itself, so a new one turns up here unasked. Just 'count' gets a
  // label, "12"; the others pass undefined.
  Kinds: () => (
    <View style={row}>
      {Object.values(BadgeType).map((type) => (
        <Badge key={type} label={type === 'count' ? '12' : undefined} size="medium" type={type} />
      ))}
    </View>
  ),
  Sizes: () => (
    <View style={row}>
      {(['small', 'medium', 'large'] as const).map((size) => (
        <Badge key={size} label={size} size={size} type={BadgeType.Open} />
      ))}
    </View>
  ),
  'In another colour': () => (
    <View style={row}>
      <Badge color="#b34040" label="Not issued" size="medium" />
    </View>
  ),
};
