import { StyleSheet, type ViewStyle } from 'react-native';
import { AppSizes } from '#/app/theme';

const MARGIN = 30;
export const CARD_WIDTH = AppSizes.screen.width - 2 * MARGIN;

export const styles = StyleSheet.create({
  // Makes a browser stop at a card. On phones, `snapToInterval` does that.
  container: { scrollSnapType: 'x mandatory' } as ViewStyle,
  cards: {
    paddingHorizontal: MARGIN,
  },
  card: { width: CARD_WIDTH, scrollSnapAlign: 'center' } as ViewStyle,
});
