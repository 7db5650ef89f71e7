import { AppFonts, AppSizes, StyleService } from '#/app/theme';

const { base, p, subtext } = AppFonts;

export const styles = StyleService.create({
  address: { fontFamily: base.familyMono, fontSize: subtext.size * 0.95 },
  secret: { fontFamily: base.familyMono, fontSize: p.size },
  hint: { marginTop: AppSizes.paddingSml },
  visibility: { alignItems: 'center', paddingVertical: AppSizes.paddingMid },

  lengths: { flexDirection: 'row', gap: 10, marginBottom: 10 },
  words: { gap: 10, paddingVertical: AppSizes.paddingSml },
  word: {
    flexDirection: 'row',
    alignItems: 'center',
    borderRadius: AppSizes.cardRadius,
    backgroundColor: '$tint',
    // Only visible on devices that replace all colours with their own. There it is the border of the field.
    outlineColor: '$transparent',
    outlineOffset: 2,
    outlineStyle: 'solid',
    outlineWidth: 2,
  },
  wordFocused: { outlineColor: '$blueInk' },
  /** Lies over the field, and lets taps through to it. */
  wordNumber: {
    position: 'absolute',
    left: 15,
    pointerEvents: 'none',
    fontFamily: base.familyMono,
    fontSize: subtext.size,
    color: '$textSecondary',
  },
  wordField: {
    flex: 1,
    height: 48,
    paddingLeft: 52,
    paddingRight: 15,
    outlineWidth: 0,
    fontFamily: base.familyMonoBold,
    fontSize: p.size,
    color: '$blue',
  },
  /**
   * Makes the dots of the password field invisible. `wordLetters` shows the word in their place, and the caret and the
   * selection are still those of the field.
   */
  wordFieldFocused: { fontFamily: `"Unseen Mono", ${base.familyMonoBold}` },
  wordLetters: {
    position: 'absolute',
    left: 52,
    right: 15,
    pointerEvents: 'none',
    fontFamily: base.familyMonoBold,
    fontSize: p.size,
    color: '$blue',
  },

  otherChain: { gap: 10, paddingBottom: 10 },
  otherAddress: { fontFamily: base.familyMono, fontSize: subtext.size, color: '$textSecondary', textAlign: 'center' },
  regularKeys: { alignItems: 'center', gap: 10, paddingTop: AppSizes.paddingSml },
  signedAccounts: { alignSelf: 'stretch', gap: 10 },
  regularKeyTitle: { flexDirection: 'row', alignItems: 'center', gap: 10 },
});
