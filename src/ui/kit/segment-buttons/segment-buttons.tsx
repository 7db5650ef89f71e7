/**
 * A row of buttons, of which one is active. After a press, its owner has to change `activeButton`.
 */
import type { ReactElement } from 'react';
import { ScrollView, type StyleProp, type ViewStyle } from 'react-native';
import { memoThemed } from '#/ui/kit/memo-themed';
import { ButtonItem, type Segment } from './button-item';
import { styles } from './styles';

export interface SegmentButtonsProps<Item extends Segment = Segment> {
  buttons: readonly Item[];
  /** The `value` of the active button. */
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

/** With this type, `onItemPress` takes an item of the same type as `buttons`. */
export const SegmentButtons = memoThemed(PlainSegmentButtons) as <Item extends Segment>(
  props: SegmentButtonsProps<Item>,
) => ReactElement;

export type { Segment };
