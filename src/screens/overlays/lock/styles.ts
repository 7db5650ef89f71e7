import { AppFonts, AppSizes, StyleService } from '#/app/theme';

export const styles = StyleService.create({
  blur: { position: 'absolute', top: 0, right: 0, bottom: 0, left: 0, zIndex: 1 },
  container: {
    flex: 1,
    alignItems: 'center',
    marginBottom: AppSizes.safeAreaBottomInset,
    paddingBottom: AppSizes.padding,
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
