import { AppSizes, StyleService } from '#/app/theme';

export const styles = StyleService.create({
  backdrop: { flex: 1, alignItems: 'center', justifyContent: 'center' },
  card: {
    width: AppSizes.screen.width * 0.9,
    maxHeight: '90%',
    alignItems: 'center',
    padding: AppSizes.paddingSml,
    borderRadius: AppSizes.screen.width * 0.07,
    backgroundColor: '$background',
    // The border is necessary in dark themes, because the darkened screen has nearly the same colour as the card.
    borderWidth: 1,
    borderColor: StyleService.select({ light: '$background', dark: '$grey' }),
  },
  /** A long message shrinks and scrolls, so that the buttons stay visible. */
  message: { flexGrow: 0, flexShrink: 1, alignSelf: 'stretch' },
  row: { flexDirection: 'row', alignSelf: 'stretch', gap: AppSizes.paddingExtraSml, marginTop: 30 },
  column: { alignSelf: 'stretch', marginTop: 15 },
  stacked: { marginTop: 10 },
});
