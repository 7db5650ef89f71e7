import { AppSizes, StyleService } from '#/app/theme';

const { width } = AppSizes.screen;

export const styles = StyleService.create({
  container: { flex: 1, alignItems: 'center', justifyContent: 'center' },
  backdrop: { position: 'absolute', inset: 0, backgroundColor: '$black' },
  card: {
    width: 0.9 * width,
    // The window becomes lower when the phone shows another app beside this one.
    maxHeight: '90%',
    padding: AppSizes.paddingSml,
    backgroundColor: '$background',
    // In dark themes, the darkened screen has nearly the same colour as the card, so the card needs a border.
    borderColor: StyleService.select({ light: '$background', dark: '$grey' }),
    borderRadius: 0.07 * width,
    borderWidth: 1,
  },
  // Larger than its content, because it cuts off everything outside it, such as the outline of a focused button.
  scroller: { flexGrow: 0, flexShrink: 1, margin: -5 },
  content: { alignItems: 'center', padding: 5 },
});
