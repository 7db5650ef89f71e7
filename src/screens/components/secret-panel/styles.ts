/*
 * Centres the secret panel on a backdrop and derives its size from the screen.
 */
import { AppSizes, StyleService } from '#/app/theme';

/**
 * Read once, when the module loads: a width of 400 makes the panel 360 wide.
 */
const { width } = AppSizes.screen;

export const styles = StyleService.create({
  backdrop: { flex: 1, alignItems: 'center', justifyContent: 'center' },
  panel: {
    flexShrink: 1,
    width: 0.9 * width,
    padding: AppSizes.paddingSml,
    backgroundColor: '$background',
    borderColor: '$tint',
    borderRadius: 0.07 * width,
    borderWidth: 1,
    shadowColor: '$black',
    shadowOffset: { width: 0, height: 2 },
    shadowOpacity: 0.2,
    shadowRadius: 6,
  },
  purpose: { marginBottom: 5 },
});
