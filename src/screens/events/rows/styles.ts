/*
 * Holds the look of the event rows, with sizes derived from the theme's fonts and scale. The
 * heights are taken from `row-heights` instead of being written here, and the vertical padding
 * beside them is zero so that it takes no space from the content. Colours are given as names such
 * as `$red`.
 */
import { AppFonts, AppSizes, StyleService } from '#/app/theme';
import { rowHeight, serviceFeeHeight } from '#/screens/events/row-heights';

const { base, small, subtext } = AppFonts;

/**
 * `colorOf` picks one of `received`, `sent`, `mayLeave` and `mayCome`. It is laid over `amount`,
 * so these four only set the colour.
 */
export const styles = StyleService.create({
  row: { height: rowHeight, paddingVertical: 0 },
  serviceFee: { height: serviceFeeHeight, paddingVertical: 0 },
  flagged: { opacity: 0.3 },
  identifier: { flexShrink: 1 },
  action: { fontFamily: base.familyBold },
  rejected: { color: '$red' },
  rejectedIcon: { tintColor: '$red' },
  icon: { tintColor: '$textSecondary' },
  kiplet: { width: AppSizes.scale(35), height: AppSizes.scale(15), marginLeft: 3, tintColor: '$textSecondary' },

  amount: { fontFamily: base.familyMonoBold, fontSize: base.size, textAlign: 'right' },
  received: { color: '$textPrimary' },
  sent: { color: '$red' },
  mayLeave: { color: '$orange' },
  mayCome: { color: '$textSecondary' },

  heart: { width: AppSizes.scale(40), textAlign: 'center', fontSize: base.size },
  feeLabel: { fontFamily: base.family, fontSize: subtext.size * 0.9, opacity: 0.5, color: '$textPrimary' },
  feeAmount: { fontFamily: base.familyMono, fontSize: subtext.size * 0.9, color: '$textSecondary' },

  requestLine: { flexShrink: 1, fontFamily: base.familyBold, fontSize: subtext.size * 0.9, color: '$textSecondary' },
  request: { color: '$blue' },
  time: { fontFamily: small.family, fontSize: small.size, color: '$textSecondary' },
});
