import { AppFonts, AppSizes, StyleService } from '#/app/theme';

const { base, subtext } = AppFonts;
const { scale, cardRadius } = AppSizes;

export const styles = StyleService.create({
  // The row is wider than the content: the first and last icon end at its edges, but their titles need more room.
  places: { flexDirection: 'row', marginHorizontal: -scale(16), paddingTop: 15 },
  place: { flex: 1, alignItems: 'center', gap: 10 },
  title: {
    height: subtext.size * 2.6,
    paddingHorizontal: 2,
    fontFamily: base.family,
    fontSize: subtext.size * 0.9,
    textAlign: 'center',
    color: '$textPrimary',
  },
  none: {
    alignItems: 'center',
    justifyContent: 'center',
    width: scale(54),
    height: scale(54),
    borderRadius: cardRadius,
    backgroundColor: '$tint',
  },
  noneText: { fontFamily: base.family, fontSize: subtext.size * 0.9, color: '$textSecondary' },
  scan: { marginTop: 'auto', marginBottom: 20 },
});
