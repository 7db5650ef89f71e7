/**
 * One choice in a sheet, such as an account. After a press, its owner has to change `checked`.
 */
import type { ReactNode } from 'react';
import { type StyleProp, Text, View, type ViewStyle } from 'react-native';
import { AppSizes, AppStyles } from '#/app/theme';
import { shape } from '#/platform/shapes';
import { TouchableDebounce } from '#/ui/kit/touchable-debounce/touchable-debounce';
import { styles } from './styles';

export interface ChoiceRowProps {
  label?: string;
  /** The lines below the label, or the whole content if there is no label. */
  children?: ReactNode;
  checked?: boolean;
  /** Without it, people can't choose the row. */
  onPress?: () => void;
  style?: StyleProp<ViewStyle>;
  testID?: string;
}

export function ChoiceRow({ label, children, checked = false, onPress, style, testID }: ChoiceRowProps) {
  return (
    <TouchableDebounce
      activeOpacity={0.8}
      aria-checked={checked}
      onPress={onPress}
      role="radio"
      style={[styles.row, checked && styles.rowChecked, style]}
      testID={testID}
    >
      <View style={styles.content}>
        {label ? (
          <Text numberOfLines={1} style={AppStyles.pbold}>
            {label}
          </Text>
        ) : null}
        {children}
      </View>
      <View style={[styles.mark, checked && styles.markChecked]}>
        {checked ? <View {...shape.full} style={styles.disc} /> : null}
      </View>
    </TouchableDebounce>
  );
}

const rowHeight = AppSizes.scale(80);
const leastRows = 3;

/**
 * Returns the height of a sheet with a header and this many rows. `endRoom` is the space that its list needs below the
 * last row. Only a list that scrolls needs it.
 */
export function choicePanelSize(rows: number): { height: number; endRoom: number } {
  const height = Math.max(rows, leastRows) * (rowHeight + 10) + AppSizes.scale(33) + 90;
  const highest = 0.9 * AppSizes.screen.height;
  return height > highest ? { height: highest, endRoom: rowHeight } : { height, endRoom: 0 };
}
