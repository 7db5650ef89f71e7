import { StyleSheet, type ViewStyle } from 'react-native';
import { AppSizes } from '#/app/theme';

const MARGIN = 30;
export const CARD_WIDTH = AppSizes.screen.width - 2 * MARGIN;

export const styles = StyleSheet.create({
  // The browser's own way to snap; phones do it by the list's interval.
  container: { scrollSnapType: 'x mandatory' } as ViewStyle,
  cards: {
    paddingHorizontal: MARGIN,
  },
  card: { width: CARD_WIDTH, scrollSnapAlign: 'center' } as ViewStyle,
});
