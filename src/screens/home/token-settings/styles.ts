/*
 * Holds the look of the card for one token, shared by the card itself and the summary of balance,
 * name and issuer inside it. Strings that begin with `$` name colours of the theme, while
 * `AppColors.orange` is a fixed colour. The summary and the send button sit in the same `box`,
 * whose rounded corners and hidden overflow shape both.
 */
import { AppColors, AppFonts, AppSizes, StyleService } from '#/app/theme';

const { scale, cardRadius, paddingMid } = AppSizes;
const { base, subtext, h4 } = AppFonts;

/**
 * `flexShrink` and `minWidth: 0` let long names get narrower than their text, so that they are cut
 * short instead of pushing their neighbours out of the row.
 */
export const styles = StyleService.create({
  card: { backgroundColor: '$tint' },
  content: { alignSelf: 'stretch', gap: 10 },
  header: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between', gap: 10, marginBottom: 5 },
  favorite: { flexDirection: 'row', alignItems: 'center', flexShrink: 1, gap: 10 },
  star: { tintColor: '$silver' },
  starOn: { tintColor: AppColors.orange },
  favoriteLabel: { flexShrink: 1 },

  box: { backgroundColor: '$background', borderRadius: cardRadius, marginBottom: 5, overflow: 'hidden' },
  token: { height: scale(120), justifyContent: 'space-between', padding: paddingMid },
  balance: { fontFamily: base.familyMonoBold, fontSize: h4.size, color: '$textPrimary' },
  balanceIcon: { marginRight: 5 },
  names: { flexDirection: 'row', alignItems: 'center', gap: 10 },
  nameLines: { flex: 1, minWidth: 0 },
  issuer: { flexDirection: 'row', alignItems: 'center', gap: 5 },
  issuerName: { flexShrink: 1, fontFamily: base.family, fontSize: subtext.size * 0.9, color: '$textSecondary' },
  issuerIcon: { tintColor: '$textSecondary' },
  // The box cuts off everything outside it, so the outline of the focus is on the blue of the button.
  send: { borderTopLeftRadius: 0, borderTopRightRadius: 0, outlineColor: '$white', outlineOffset: -5 },

  // These two stay white in every theme.
  white: { backgroundColor: '$white' },
  onWhite: { color: '$black' },

  remove: { marginTop: 10, backgroundColor: '$lightRed' },
  removeText: { color: '$red' },
  removeIcon: { tintColor: '$red' },
});
