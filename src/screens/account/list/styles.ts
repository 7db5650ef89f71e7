import { AppSizes, StyleService } from '#/app/theme';

export const styles = StyleService.create({
  page: { flex: 1, backgroundColor: '$background' },
  content: { flex: 1, paddingHorizontal: AppSizes.paddingSml },
  // As wide as the screen: a row that is held has a shadow, and a list cuts off what reaches beyond it.
  list: { flex: 1, marginHorizontal: -AppSizes.paddingSml },
  rows: { width: AppSizes.screen.width - 2 * AppSizes.paddingSml, marginHorizontal: AppSizes.paddingSml },
  // Below the ring of its row's focus.
  account: { zIndex: -1 },
  empty: { flex: 1, justifyContent: 'center' },
  edit: { paddingHorizontal: 12 },
  add: { marginVertical: AppSizes.paddingMid },
  hint: { marginVertical: AppSizes.paddingMid, textAlign: 'center' },
  migration: { gap: 10, paddingVertical: AppSizes.paddingMid },
  explanation: { textAlign: 'center', color: '$textSecondary' },
});
