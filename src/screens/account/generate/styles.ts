/*
 * Holds the centred, secondary-coloured text styles for the generate steps' advice and caption.
 */
import { AppSizes, StyleService } from '#/app/theme';

export const styles = StyleService.create({
  advice: { marginBottom: AppSizes.paddingSml, textAlign: 'center', color: '$textSecondary' },
  caption: { marginBottom: 5, textAlign: 'center', color: '$textSecondary' },
});
