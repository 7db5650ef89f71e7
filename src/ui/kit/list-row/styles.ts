import { AppFonts, AppSizes, StyleService } from '#/app/theme';

export const styles = StyleService.create({
  row: { flexDirection: 'row', alignItems: 'center', alignSelf: 'stretch', gap: 10, paddingVertical: 10 },
  // The background is wider than the content, so that the picture stays in line with those of the other rows.
  rowChosen: {
    marginHorizontal: -10,
    paddingHorizontal: 10,
    backgroundColor: '$tint',
    borderRadius: AppSizes.cardRadius,
  },
  texts: { flex: 1, minWidth: 0 },
  line: { flexDirection: 'row', alignItems: 'center', gap: 5 },
  text: { flexShrink: 1 },
  subtitle: {
    fontFamily: AppFonts.base.family,
    fontSize: AppFonts.subtext.size * 0.9,
    color: '$textSecondary',
  },
  end: { flexShrink: 1, maxWidth: '55%', alignItems: 'flex-end' },
});
