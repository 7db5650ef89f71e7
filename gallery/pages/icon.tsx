/*
 * Lists the icons by name and shows Icon in several tints, next to the loading indicators.
 */
import { Text, View } from 'react-native';
import { AppStyles, type ImageName, Images } from '#/app/theme';
import { Icon, LoadingIndicator } from '#/ui/kit';
import type { Examples } from '../show-examples';

/**
 * Object.keys yields plain strings, hence the cast. Pictures that are not icons drop out, as do
 * names ending in 'Light'. The caption cuts off the first four letters: 'IconPlus' reads "Plus".
 */
const names = (Object.keys(Images) as ImageName[]).filter((name) => name.startsWith('Icon') && !name.endsWith('Light'));
/**
 * Cells are 25% wide, four to a line; a column gap would push the fourth down.
 */
const grid = [AppStyles.row, { flexWrap: 'wrap' as const, rowGap: 16 }];

export const examples: Examples = {
  'All icons': () => (
    <View style={grid}>
      {names.map((name) => (
        <View key={name} style={[AppStyles.centerAligned, { width: '25%', gap: 4 }]}>
          <Icon name={name} style={AppStyles.imgColorPrimary} />
          <Text style={[AppStyles.smalltext, AppStyles.colorGrey, { fontSize: 9 }]}>{name.slice(4)}</Text>
        </View>
      ))}
    </View>
  ),
  // 'Blue' becomes the key imgColorBlue. With `as const` the compiler can check that each such
  // style exists.
  Colours: () => (
    <View style={[AppStyles.row, AppStyles.gapSml]}>
      {(['Blue', 'Green', 'Orange', 'Red', 'Grey', 'Silver'] as const).map((color) => (
        <Icon key={color} name="IconShield" style={AppStyles[`imgColor${color}`]} />
      ))}
    </View>
  ),
  Spinners: () => (
    <View style={[AppStyles.row, AppStyles.gapSml, AppStyles.leftAligned]}>
      <LoadingIndicator />
      <LoadingIndicator size="large" />
    </View>
  ),
};
