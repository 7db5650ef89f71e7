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
    // Seen where the system forces its own colours.
    outlineColor: '$transparent',
    outlineOffset: 2,
    outlineStyle: 'solid',
    outlineWidth: 2,
  },
  wordFocused: { outlineColor: '$blueInk' },
  /** Over the field, so that a tap on it reaches the field. */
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
  /** The field keeps its caret and its selection, and the letters lie over it. */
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
  regularKeyTitle: { flexDirection: 'row', alignItems: 'center', gap: 10 },
  signedAccount: { alignSelf: 'stretch', padding: 15, borderRadius: AppSizes.cardRadius, backgroundColor: '$tint' },
  signedAddress: { fontFamily: base.familyMono, fontSize: subtext.size * 0.95, color: '$textSecondary' },
});
