import { type StyleProp, StyleSheet, type TextStyle } from 'react-native';
import { AppFonts, StyleService } from '#/app/theme';

export const styles = StyleSheet.create({
  // Never wider than the column around it, wherever the row is in that column.
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    flexShrink: 1,
    maxWidth: '100%',
  },
  text: {
    flexShrink: 1,
    minWidth: 0,
  },
  // Otherwise a currency in letters that run from right to left would reverse the groups of digits before it.
  amount: { writingDirection: 'ltr' },
});

const { base, p, subtext } = AppFonts;

/**
 * Returns the style of the currency beside an amount. If the colour of the amount has a meaning, the currency has the
 * same colour.
 */
export function lighter(amount: StyleProp<TextStyle>): TextStyle {
  const { fontFamily, fontSize = base.size, color } = StyleSheet.flatten(amount) ?? {};
  return {
    fontFamily: fontFamily === base.familyMonoBold ? base.familyMono : fontFamily,
    fontSize: fontSize > p.size ? fontSize : Math.min(fontSize, subtext.size * 0.9),
    color: color === StyleService.ink('$textPrimary') ? StyleService.ink('$textSecondary') : color,
  };
}
