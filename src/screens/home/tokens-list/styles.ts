import { AppFonts, AppSizes, StyleService } from '#/app/theme';

const { paddingSml, scale } = AppSizes;
const { base, p, h5, subtext } = AppFonts;

const amount = { fontFamily: base.familyMonoBold, color: '$textPrimary' } as const;

/** Uses whole pixels, because a small circle with a part of a pixel looks oval. */
function disc(size: number) {
  const edge = Math.round(scale(size));
  return { width: edge, height: edge, borderRadius: edge / 2 };
}

export const styles = StyleService.create({
  container: { flex: 1 },

  /** A long label takes two lines, so that the heading beside it stays readable. */
  addButton: { maxWidth: '60%', height: 'auto', minHeight: scale(33) },

  filterBox: { height: scale(41), marginTop: 10 },
  filter: { flexDirection: 'row', gap: 8 },
  search: { flex: 1, minWidth: 0 },
  filterButton: {
    width: scale(35),
    height: scale(35),
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: '$tint',
    borderRadius: scale(35) / 4,
  },
  favorites: { backgroundColor: '$orange' },
  zeros: { backgroundColor: '$red' },
  iconOff: { tintColor: '$textSecondary' },
  iconOn: { tintColor: '$black' },

  native: { marginVertical: 10, gap: 10 },
  nativeRow: { flexDirection: 'row', alignItems: 'center', gap: 10 },
  nativeAsset: { flexDirection: 'row', alignItems: 'center', flexGrow: 1, gap: 10 },
  nativeAmount: { flexShrink: 1, minWidth: 0 },
  explained: { alignItems: 'flex-end' },
  narrow: { maxWidth: '100%' },
  // Reaches to the edge of the card, so that it is high enough for a finger.
  explain: { marginTop: -15, paddingTop: 15 },
  explainLabel: { fontFamily: base.family, fontSize: subtext.size * 0.9, color: '$blue' },
  nativeBalance: { ...amount, fontSize: h5.size },
  reserveLabel: { flexGrow: 1, fontFamily: base.family, fontSize: subtext.size * 0.9, color: '$textSecondary' },
  reserve: { ...amount, fontSize: subtext.size * 0.9, color: '$textSecondary' },

  // As wide as the screen, because a list cuts off everything outside it, and a row that people hold has a shadow.
  list: { flex: 1, marginHorizontal: -paddingSml },
  token: { height: scale(55), paddingHorizontal: paddingSml, paddingVertical: 0 },
  avatar: { width: scale(35) },
  name: { flexShrink: 1, minWidth: 0 },
  balance: { ...amount, fontSize: p.size },
  iconBox: { marginRight: 5 },
  icon: disc(12),
  smallIcon: { ...disc(8), opacity: 0.5 },
  star: {
    padding: 2,
    backgroundColor: '$orange',
    borderColor: '$background',
    borderRadius: scale(20),
    borderWidth: 2,
  },
  // Stands left of the handle, which is as wide as its picture and two paddings.
  moveToTop: { position: 'absolute', top: scale(15), right: paddingSml + 15 + 2 * 13 + 10 },
  /** As high as the button beside it. */
  handle: {
    justifyContent: 'center',
    height: scale(25),
    paddingHorizontal: 13,
    borderRadius: scale(25) / 3,
    backgroundColor: '$tint',
    opacity: 0.4,
  },

  empty: { gap: 15, paddingHorizontal: paddingSml, paddingTop: 10 },
  explanation: { flexDirection: 'row', alignItems: 'center', justifyContent: 'center', gap: 5 },
});
