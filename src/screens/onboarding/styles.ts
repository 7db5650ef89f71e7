import { AppSizes, StyleService } from '#/app/theme';

/** Styles for the screens of the first run and for the home screen. */
export const OnboardingStyles = StyleService.create({
  container: { flex: 1, alignSelf: 'stretch', justifyContent: 'flex-end' },
  backgroundImageStyle: { position: 'absolute', top: 0, right: 0, bottom: 0, left: 0, resizeMode: 'cover' },
  logo: { width: AppSizes.screen.widthHalf, height: AppSizes.screen.height / 5, resizeMode: 'contain' },
  explanation: { marginTop: AppSizes.paddingExtraSml, color: '$textSecondary', textAlign: 'center' },
  picture: { flex: 1, paddingVertical: AppSizes.paddingSml },
});
