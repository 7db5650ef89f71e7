/*
 * Lays out a centred column whose upper part takes the free height and centres the logo. The error
 * text reserves two base line heights, so a short message doesn't move the parts around it.
 */
import { AppFonts, AppSizes, StyleService } from '#/app/theme';

export const styles = StyleService.create({
  container: {
    flex: 1,
    alignItems: 'center',
    paddingBottom: AppSizes.padding + AppSizes.safeAreaBottomInset,
    backgroundColor: '$background',
  },
  top: { flex: 1, alignItems: 'center', justifyContent: 'center', gap: AppSizes.paddingSml },
  logo: { width: AppSizes.scale(120), height: AppSizes.scale(55), resizeMode: 'contain' },
  error: {
    minHeight: AppFonts.base.lineHeight * 2,
    paddingHorizontal: AppSizes.padding,
    fontFamily: AppFonts.pb.family,
    fontSize: AppFonts.pb.size,
    textAlign: 'center',
    color: '$red',
  },
});
