import { AppFonts, AppSizes, StyleService } from '#/app/theme';

export const styles = StyleService.create({
  header: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    paddingHorizontal: AppSizes.paddingSml,
    paddingTop: 30,
    paddingBottom: 10,
  },
  // The background of a marked row is wider than its text, so that all texts begin on the same line.
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    height: 50,
    marginHorizontal: 10,
    paddingHorizontal: 10,
    borderRadius: AppSizes.cardRadius,
  },
  rowMarked: { backgroundColor: '$lightBlue' },
  endpoint: {
    flex: 1,
    fontFamily: AppFonts.base.familyMono,
    fontSize: AppFonts.subtext.size,
    color: '$textPrimary',
  },
  endpointMarked: { color: StyleService.select({ light: '$blue', dark: '$light' }) },
  ring: { width: 22, height: 22, borderColor: '$greyInk', borderRadius: 11, borderWidth: 2 },
  ringMarked: { borderColor: '$blueInk', borderWidth: 6 },
});
