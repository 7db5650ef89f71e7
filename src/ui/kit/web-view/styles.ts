import type { ViewStyle } from 'react-native';
import { AppFonts, AppSizes, StyleService } from '#/app/theme';

export const styles = StyleService.create({
  container: {
    flex: 1,
    overflow: 'hidden',
    backgroundColor: '$background',
  },
  cover: {
    position: 'absolute',
    inset: 0,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: '$background',
  },
  /** A page that is late may still come. Until then nobody can reach it, also not by keys or a screen reader. */
  late: { position: 'absolute', inset: 0, visibility: 'hidden' } as ViewStyle,
  failure: {
    flex: 1,
    alignItems: 'center',
    justifyContent: 'center',
    padding: AppSizes.paddingExtraSml,
  },
  failureTitle: {
    textAlign: 'center',
    fontFamily: AppFonts.base.familyBold,
    fontSize: AppFonts.base.size,
    color: '$textPrimary',
  },
  failureDescription: {
    textAlign: 'center',
    fontFamily: AppFonts.base.familyBold,
    fontSize: AppFonts.small.size,
    color: '$textSecondary',
  },
});
