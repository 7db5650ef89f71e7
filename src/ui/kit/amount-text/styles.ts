import { type StyleProp, StyleSheet, type TextStyle } from 'react-native';
import { AppFonts, StyleService } from '#/app/theme';

export const styles = StyleSheet.create({
  // Never wider than the column it stands in, wherever that puts it.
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
  // A currency whose letters run from right to left would turn the groups of digits before it around.
  amount: { writingDirection: 'ltr' },
});

const { base, p, subtext } = AppFonts;

/** The look of the currency beside an amount. A colour that says something holds for both. */
export function lighter(amount: StyleProp<TextStyle>): TextStyle {
  const { fontFamily, fontSize = base.size, color } = StyleSheet.flatten(amount) ?? {};
  return {
    fontFamily: fontFamily === base.familyMonoBold ? base.familyMono : fontFamily,
    fontSize: fontSize > p.size ? fontSize : Math.min(fontSize, subtext.size * 0.9),
    color: color === StyleService.ink('$textPrimary') ? StyleService.ink('$textSecondary') : color,
  };
}
