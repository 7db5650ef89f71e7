import { AppSizes, StyleService } from '#/app/theme';

export const styles = StyleService.create({
  page: { flex: 1, backgroundColor: '$background' },
  // The space at the top is for the focus ring of the search field.
  search: { paddingTop: 5, paddingHorizontal: AppSizes.paddingSml },
  list: { paddingHorizontal: AppSizes.paddingSml, paddingBottom: AppSizes.paddingSml },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 15,
    minHeight: 56,
    borderBottomColor: '$transparentContrast',
    borderBottomWidth: 1,
  },
});
