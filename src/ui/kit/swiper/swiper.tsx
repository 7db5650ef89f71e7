/**
 * A row of cards. It always stops with one of them in the middle.
 */
import { type ReactNode, useEffect, useRef } from 'react';
import { type NativeScrollEvent, type NativeSyntheticEvent, ScrollView, View } from 'react-native';
import { CARD_WIDTH, styles } from './styles';

export interface SwiperProps<Item> {
  items: readonly Item[];
  renderItem: (item: Item) => ReactNode;
  /** Called with the card at which the row has stopped. */
  onChange?: (item: Item) => void;
}

const REST_MS = 150;

export function Swiper<Item>({ items, renderItem, onChange }: SwiperProps<Item>) {
  const resting = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => clearTimeout(resting.current), []);

  const tellWhenAtRest = ({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) => {
    const item = items[Math.round(nativeEvent.contentOffset.x / CARD_WIDTH)];
    clearTimeout(resting.current);
    resting.current = setTimeout(() => item !== undefined && onChange?.(item), REST_MS);
  };

  return (
    <ScrollView
      contentContainerStyle={styles.cards}
      horizontal
      onScroll={tellWhenAtRest}
      scrollEventThrottle={16}
      showsHorizontalScrollIndicator={false}
      snapToInterval={CARD_WIDTH}
      style={styles.container}
    >
      {items.map((item, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: cards have no id, only a position.
        <View key={index} style={styles.card}>
          {renderItem(item)}
        </View>
      ))}
    </ScrollView>
  );
}
