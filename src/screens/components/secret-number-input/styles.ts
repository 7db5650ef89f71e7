import { AppFonts, AppSizes, StyleService } from '#/app/theme';

const tagSize = 36;

export const styles = StyleService.create({
  /** The keypad stays close to the dots that it fills. */
  keypad: { marginTop: 0 },
  list: { flexShrink: 1, alignSelf: 'stretch' },
  row: {
    width: '77%',
    // On a short screen, the other rows shrink, so that the row that people copy is complete.
    flexShrink: 1,
    flexBasis: AppSizes.verticalScale(42),
    alignItems: 'center',
    alignSelf: 'center',
    justifyContent: 'center',
    marginBottom: 10,
    backgroundColor: '$lightGrey',
    borderRadius: 11,
  },
  letter: { fontFamily: AppFonts.base.familyBold, fontSize: AppFonts.subtext.size, color: '$textSecondary' },

  rowActive: {
    flexDirection: 'row',
    alignSelf: 'stretch',
    flexShrink: 0,
    height: AppSizes.verticalScale(66),
    marginTop: tagSize / 2 + 5,
    marginBottom: 15,
    backgroundColor: '$lightOrange',
    borderColor: '$orange',
    borderRadius: AppSizes.cardRadius,
    borderWidth: 1,
  },
  box: { flex: 1, alignItems: 'center', justifyContent: 'center' },
  rule: {
    position: 'absolute',
    left: 0,
    top: '25%',
    bottom: '25%',
    width: 1,
    backgroundColor: '$orange',
    opacity: 0.5,
  },
  // People copy three digits at a time, so the line in the middle is longer.
  ruleMiddle: { top: 0, bottom: 0, opacity: 1 },
  digit: { fontFamily: AppFonts.base.familyMonoBold, fontSize: AppFonts.h1.size, color: '$orange' },
  tag: {
    position: 'absolute',
    top: -tagSize / 2,
    left: '50%',
    width: tagSize,
    height: tagSize,
    alignItems: 'center',
    justifyContent: 'center',
    marginLeft: -tagSize / 2,
    backgroundColor: '$orange',
    borderRadius: 9,
  },
  tagLetter: { fontFamily: AppFonts.base.familyBold, fontSize: AppFonts.h5.size, color: '$black' },
});
