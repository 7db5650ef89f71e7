/*
 * Holds the styles that the wizard steps share, so that they look alike. Colors such as
 * `$textSecondary` are names that React Native doesn't know, so the table has to go through
 * `StyleService.create`, and sizes and fonts come from the theme. `StepFrame` lays out a page with
 * `page` and `body`, and adds `bodyFixed` after `body` when nothing scrolls, so that its values
 * win.
 */
import { AppFonts, AppSizes, StyleService } from '#/app/theme';

/**
 * `flexGrow` in `body` lets short content fill the scroll view and long content grow beyond it,
 * whereas `flex` in `bodyFixed` keeps the content to the height of the page. A `rowLetter` takes
 * 70 in height: 50 for itself and a margin of 10 above and below.
 */
export const styles = StyleService.create({
  page: { flex: 1, alignSelf: 'stretch' },
  body: { flexGrow: 1, padding: AppSizes.paddingSml },
  bodyFixed: { flex: 1, paddingBottom: 0 },
  choice: { marginBottom: 10 },
  question: { paddingBottom: AppSizes.paddingSml },
  explanation: { marginTop: 5, color: '$textSecondary', textAlign: 'center' },
  picture: {
    alignSelf: 'center',
    width: AppSizes.screen.widthHalf,
    height: AppSizes.screen.heightQuarter,
    marginBottom: AppSizes.paddingSml,
  },
  /** As high as two headings. It is a picture because not every device has a font for this emoji. */
  celebration: { width: AppFonts.h1.size * 2, height: AppFonts.h1.size * 2, marginBottom: AppSizes.paddingSml },
  paragraph: { marginBottom: AppSizes.paddingMid, textAlign: 'center' },
  label: { fontFamily: AppFonts.pb.family, fontSize: AppFonts.p.size, textAlign: 'center' },
  result: {
    flex: 1,
    alignSelf: 'stretch',
    justifyContent: 'center',
    alignItems: 'center',
    padding: AppSizes.paddingSml,
  },

  /** Takes the space that the keypad leaves, so that the keys don't move. */
  rowQuestion: { flex: 1, justifyContent: 'center', alignItems: 'center' },
  rowLetter: {
    justifyContent: 'center',
    alignItems: 'center',
    width: 50,
    height: 50,
    marginVertical: 10,
    borderRadius: 10,
    backgroundColor: '$orange',
  },
  rowLetterText: { fontFamily: AppFonts.h3.family, fontSize: AppFonts.h3.size, color: '$black' },

  addressBox: {
    alignItems: 'center',
    padding: AppSizes.paddingMid,
    borderRadius: AppSizes.cardRadius,
    backgroundColor: '$tint',
  },
  address: {
    fontFamily: AppFonts.base.familyMonoBold,
    fontSize: AppFonts.p.size,
    color: '$textPrimary',
    textAlign: 'center',
  },
  copy: { alignItems: 'center', paddingTop: AppSizes.paddingMid },
});
