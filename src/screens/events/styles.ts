import { AppFonts, AppSizes, StyleService } from '#/app/theme';
import { headingHeight } from './row-heights';

const { paddingSml, paddingExtraSml, scale } = AppSizes;

export const styles = StyleService.create({
  container: { flex: 1, backgroundColor: '$background' },
  filterIcon: { tintColor: '$blue' },
  // The space at the top is for the ring around the focused field.
  tools: { gap: 15, paddingTop: 5, paddingHorizontal: paddingSml, paddingBottom: paddingExtraSml },
  // The heading of the first day already has a distance from the tools.
  content: { marginTop: -paddingExtraSml, paddingHorizontal: paddingSml, paddingBottom: paddingSml },
  heading: { height: headingHeight },
  more: { paddingVertical: paddingSml },
  empty: { alignItems: 'center', gap: 20, paddingVertical: 30 },
  noAccount: { flex: 1, justifyContent: 'center' },

  chips: { flexDirection: 'row', flexWrap: 'wrap', columnGap: paddingExtraSml, rowGap: 14 },
  chip: { height: scale(30), borderRadius: 20, paddingHorizontal: 12, backgroundColor: '$blue' },
  chipLabel: { fontFamily: AppFonts.base.familyBold, fontSize: AppFonts.subtext.size * 0.9, color: '$white' },
  chipIcon: { tintColor: '$white' },
});
