/*
 * Lays out buttons and their labels, icons and spinner, and leaves the colours to the rows in
 * `colors.ts`. The variants hold only what differs from `button` and `textButton`, so in a style
 * array they have to come after these, where later entries win.
 */
import { AppFonts, AppSizes, StyleService } from '#/app/theme';

/**
 * Half of a height as the radius gives fully round ends. A new height needs a new radius, too.
 */
const { scale } = AppSizes;
/**
 * Label sizes follow `base.size`: 15 would give 16.5, 15, 13.5 and 12.
 */
const { base } = AppFonts;

/**
 * If a label is 20 too wide, each `margin` gives up about 10, and `buttonWrapper` hardly shrinks.
 */
export const styles = StyleService.create({
  /** With the padding, 25 on each side. A long label takes this room before it becomes smaller. */
  margin: { width: 15, flexShrink: 1e6 },
  buttonWrapper: { flexDirection: 'row', alignItems: 'center', justifyContent: 'center', flexShrink: 1 },

  button: {
    height: scale(45),
    alignSelf: 'stretch',
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: 10,
    borderRadius: scale(75) / 5,
    borderWidth: 1,
    borderColor: '$transparent',
  },
  buttonRounded: { height: scale(42), alignSelf: 'center', paddingHorizontal: 30, borderRadius: scale(42) / 2 },
  buttonNonBlock: { height: scale(42), alignSelf: 'center', paddingHorizontal: 30 },
  buttonRoundedSmall: {
    height: scale(33),
    alignSelf: 'center',
    paddingHorizontal: 25,
    borderRadius: scale(33) / 2,
  },
  buttonRoundedSmallBlock: { height: scale(33), paddingHorizontal: 18, borderRadius: scale(33) / 2 },
  buttonRoundedMini: { height: scale(25), alignSelf: 'center', paddingHorizontal: 12, borderRadius: scale(25) / 3 },
  buttonDisabled: { opacity: 0.4 },

  textButton: {
    fontFamily: base.familyBold,
    fontSize: base.size * 1.1,
    textAlign: 'center',
    marginHorizontal: 5,
    flexShrink: 1,
  },
  textButtonRounded: { fontSize: base.size },
  textButtonNonBlock: { fontSize: base.size },
  textButtonRoundedSmall: { fontSize: base.size * 0.9 },
  textButtonRoundedSmallBlock: { fontSize: base.size * 0.9 },
  textButtonRoundedMini: { fontSize: base.size * 0.8 },

  iconLeft: { marginRight: 3 },
  iconRight: { marginLeft: 3 },

  spinner: { flex: 1, alignSelf: 'center' },
});
