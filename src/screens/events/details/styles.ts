/*
 * Holds the styles that the details page and its widgets share, built from the app's sizes and
 * fonts, so a change there reaches them too. Colours are given as names with a dollar sign and go
 * through `StyleService`. Some entries are looked up by a computed name, which a search for their
 * use won't find.
 */
import { AppFonts, AppSizes, StyleService } from '#/app/theme';

const { paddingSml, paddingMid, paddingExtraSml, cardRadius } = AppSizes;
const { base, h4, subtext } = AppFonts;

/**
 * The common frame of amount boxes and parties. Both spread it first, so keys added after it would
 * win over it.
 */
const outline = { borderWidth: 1, borderColor: '$transparentContrast', borderRadius: cardRadius } as const;

/**
 * `Amount` reads `sent`, `received`, `mayLeave` and `mayCome` by the kind of an amount, and adds
 * "Icon" to the first two for the arrow. These names must stay equal to the kinds.
 */
export const styles = StyleService.create({
  page: { flex: 1, backgroundColor: '$background' },
  content: { gap: paddingSml, paddingHorizontal: paddingSml, paddingVertical: paddingSml },

  heading: { alignItems: 'center', gap: paddingExtraSml },
  label: { fontFamily: base.family, fontSize: h4.size, textAlign: 'center', color: '$textPrimary' },
  badge: { marginLeft: 0, paddingHorizontal: 8, paddingVertical: 2 },
  date: { fontFamily: base.family, fontSize: 0.9 * subtext.size, textAlign: 'center', color: '$textSecondary' },

  amounts: { alignItems: 'center', gap: paddingExtraSml },
  wrapped: { flexWrap: 'wrap' },
  amountBox: {
    ...outline,
    alignSelf: 'stretch',
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: paddingExtraSml,
    padding: paddingSml,
  },
  amount: { fontFamily: base.familyMonoBold, fontSize: h4.size },
  assets: { alignSelf: 'stretch' },
  asset: { paddingHorizontal: paddingMid, backgroundColor: '$tint', borderRadius: cardRadius },
  sent: { color: '$red' },
  received: { color: '$blue' },
  mayLeave: { color: '$orange' },
  mayCome: { color: '$textSecondary' },
  sentIcon: { tintColor: '$red' },
  receivedIcon: { tintColor: '$blue' },
  icon: { tintColor: '$textSecondary' },

  centered: { alignItems: 'center', gap: 5 },
  reserveButton: { marginTop: 5 },
  sign: { flexDirection: 'row', alignItems: 'center', gap: 5 },
  memo: { fontFamily: base.family, fontSize: subtext.size, textAlign: 'center', color: '$textPrimary' },

  party: { ...outline, padding: paddingExtraSml },
  arrow: { alignSelf: 'center', marginVertical: paddingExtraSml, tintColor: '$textSecondary' },

  advisory: { alignItems: 'center', gap: 5, padding: paddingMid, backgroundColor: '$red' },
  advisoryText: { fontFamily: base.family, fontSize: subtext.size, textAlign: 'center', color: '$black' },
});
