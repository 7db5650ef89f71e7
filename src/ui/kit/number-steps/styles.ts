/*
 * Sizes and colours of the row of steps, measured by the screen width. `NumberSteps` also uses two
 * of the sizes to work out how many steps fit.
 */
import { AppFonts, AppSizes, StyleService } from '#/app/theme';

const edge = AppSizes.widthPercentageToDP(8);
export const activeEdge = AppSizes.widthPercentageToDP(10);
export const lineWidth = AppSizes.widthPercentageToDP(6);

/**
 * The past and active styles are laid over `box` and `label` in that order, so they hold only what
 * differs.
 */
export const styles = StyleService.create({
  row: { flexDirection: 'row', alignItems: 'center', justifyContent: 'center' },
  box: {
    width: edge,
    height: edge,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 10,
    backgroundColor: '$tint',
  },
  boxPast: { backgroundColor: '$blue' },
  boxActive: {
    width: activeEdge,
    height: activeEdge,
    borderRadius: 8,
    borderWidth: 3,
    borderColor: '$blue',
    backgroundColor: '$blue',
  },
  label: { fontFamily: AppFonts.base.familyExtraBold, fontSize: AppFonts.base.size, color: '$textPrimary' },
  labelPast: { color: '$white' },
  labelActive: { fontSize: AppFonts.h5.size, color: '$white' },
});
