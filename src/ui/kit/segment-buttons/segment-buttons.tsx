/**
 * A row of choices of which one is active. The owner changes the active one.
 */
import { ScrollView, type StyleProp, type ViewStyle } from 'react-native';
import { memoThemed } from '#/ui/kit/memo-themed';
import { ButtonItem, type Segment } from './button-item';
import { styles } from './styles';

export interface SegmentButtonsProps {
  buttons: Segment[];
  /** The `value` of the active choice. */
  activeButton?: Segment['value'];
  onItemPress?: (segment: Segment) => void;
  containerStyle?: StyleProp<ViewStyle>;
}

export const SegmentButtons = memoThemed(
  ({ buttons, activeButton, onItemPress, containerStyle }: SegmentButtonsProps) => (
    <ScrollView
      accessibilityRole="tablist"
      contentContainerStyle={styles.content}
      horizontal
      showsHorizontalScrollIndicator={false}
      style={[styles.row, containerStyle]}
    >
      {buttons.map((item) => (
        <ButtonItem
          isActive={item.value === activeButton}
          item={item}
          key={String(item.value)}
          onItemPress={onItemPress}
        />
      ))}
    </ScrollView>
  ),
);
