/*
 * Holds the styles that the parts of the directory share: the frame and its tools, the rows of the
 * lists, the category buttons and the message. Sizes come from the theme or are derived from it,
 * and most colours are given by theme names such as `$textPrimary`, which `StyleService` takes
 * instead of fixed values.
 */
import { AppFonts, AppSizes, StyleService } from '#/app/theme';

const { paddingSml, paddingExtraSml } = AppSizes;
const { base, subtext } = AppFonts;

/**
 * The radius of `chipCount` is half its least width, so a short number sits in a nearly round spot
 * and a longer one in a pill. Rows of `app` have a least height only and grow with their text.
 */
export const styles = StyleService.create({
  container: { flex: 1, backgroundColor: '$background' },
  searchIcon: { tintColor: '$contrast' },
  tools: { gap: 15, paddingHorizontal: paddingSml, paddingBottom: 5 },
  // Leaves room for the ring around the focused field.
  search: { paddingTop: 5 },
  content: { paddingHorizontal: paddingSml, paddingBottom: paddingSml },
  sectionTitle: {
    paddingTop: 15,
    paddingBottom: 5,
    fontFamily: base.familyExtraBold,
    fontSize: base.size,
    color: '$textPrimary',
    backgroundColor: '$background',
  },
  sectionEnd: { marginTop: 10 },
  app: { minHeight: AppSizes.heightPercentageToDP(7.5), paddingVertical: 5 },
  description: { fontFamily: base.family, fontSize: subtext.size * 0.9, color: '$textSecondary' },
  action: { paddingHorizontal: 14 },
  placeholder: { fontFamily: base.family, fontSize: subtext.size * 0.9 },

  chips: { flexDirection: 'row', flexWrap: 'wrap', gap: paddingExtraSml },
  chip: { gap: 8, paddingHorizontal: 15 },
  chipLabel: { fontFamily: base.familyBold, fontSize: subtext.size, color: '$textPrimary' },
  chipCount: {
    minWidth: 20,
    paddingHorizontal: 5,
    paddingVertical: 2,
    borderRadius: 10,
    fontFamily: base.family,
    fontSize: AppSizes.scale(10),
    textAlign: 'center',
    color: '$textSecondary',
    backgroundColor: StyleService.select({ light: '$white', dark: '$black' }),
  },

  message: { gap: 5, paddingBottom: 10, backgroundColor: '$lightBlue' },
  messageHeader: { flexDirection: 'row', alignItems: 'center', gap: paddingExtraSml },
  messageText: { paddingVertical: 10 },
  closeIcon: { tintColor: '$contrast' },
});
