import { AppSizes, StyleService } from '#/app/theme';

const { width } = AppSizes.screen;

export const styles = StyleService.create({
  container: { flex: 1, justifyContent: 'center', alignItems: 'center' },
  backdrop: { position: 'absolute', inset: 0, backgroundColor: '$darkGrey' },
  visibleContent: {
    width: 0.9 * width,
    alignItems: 'center',
    backgroundColor: '$background',
    // In some dark themes, the dimmed page has the same colour as the dialog, so the dialog needs a border.
    borderColor: StyleService.select({ light: '$tint', dark: '$transparentContrast' }),
    borderWidth: 1,
    borderRadius: 0.07 * width,
    shadowColor: '$grey',
    shadowOffset: { width: 0, height: 0 },
    shadowRadius: 1,
    shadowOpacity: 0.4,
  },
});
