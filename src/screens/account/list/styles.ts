import { AppSizes, StyleService } from '#/app/theme';

export const styles = StyleService.create({
  content: { flex: 1, paddingHorizontal: AppSizes.paddingSml },
  // As wide as the screen, because a list cuts off everything outside it, and a row that people hold has a shadow.
  list: { flex: 1, marginHorizontal: -AppSizes.paddingSml },
  rows: { width: AppSizes.screen.width - 2 * AppSizes.paddingSml, marginHorizontal: AppSizes.paddingSml },
  // Keeps the card below the ring that marks a row with the focus.
  account: { zIndex: -1 },
  empty: { flex: 1, justifyContent: 'center' },
  edit: { paddingHorizontal: 12 },
  add: { marginVertical: AppSizes.paddingMid },
  hint: { marginVertical: AppSizes.paddingMid, textAlign: 'center' },
  migration: { gap: 10, paddingVertical: AppSizes.paddingMid },
  explanation: { textAlign: 'center', color: '$textSecondary' },
});
