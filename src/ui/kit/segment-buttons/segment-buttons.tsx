/**
 * A row of choices of which one is active. The owner changes the active one.
 */
import type { ReactElement } from 'react';
import { ScrollView, type StyleProp, type ViewStyle } from 'react-native';
import { memoThemed } from '#/ui/kit/memo-themed';
import { ButtonItem, type Segment } from './button-item';
import { styles } from './styles';

export interface SegmentButtonsProps<Item extends Segment = Segment> {
  buttons: readonly Item[];
  /** The `value` of the active choice. */
  activeButton?: Item['value'];
  onItemPress?: (item: Item) => void;
  containerStyle?: StyleProp<ViewStyle>;
}

function PlainSegmentButtons({ buttons, activeButton, onItemPress, containerStyle }: SegmentButtonsProps) {
  return (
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
  );
}

/** The type says that `onItemPress` takes one of the `buttons`. */
export const SegmentButtons = memoThemed(PlainSegmentButtons) as <Item extends Segment>(
  props: SegmentButtonsProps<Item>,
) => ReactElement;

export type { Segment };
