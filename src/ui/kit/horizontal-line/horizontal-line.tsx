/*
 * Draws a rule as the bottom border of an otherwise empty view, so its thickness is a border
 * width.
 */
import { type ColorValue, type DimensionValue, type StyleProp, View, type ViewStyle } from 'react-native';
import { StyleService } from '#/app/theme';

export interface HorizontalLineProps {
  width?: DimensionValue;
  height?: number;
  color?: ColorValue;
  style?: StyleProp<ViewStyle>;
}

export function HorizontalLine({ width = '100%', height = 2, color, style }: HorizontalLineProps) {
  // Stands after `style`, so these three values win over the same keys there.
  const line = {
    width,
    borderBottomWidth: height,
    borderBottomColor: color ?? StyleService.value('$transparentContrast'),
  };
  return <View style={[style, line]} />;
}
