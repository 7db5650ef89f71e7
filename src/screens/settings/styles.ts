import { AppSizes, StyleService } from '#/app/theme';

export const styles = StyleService.create({
  container: { flex: 1, backgroundColor: '$background' },
  menu: { paddingHorizontal: AppSizes.paddingSml, paddingVertical: AppSizes.paddingExtraSml },
  rule: { marginVertical: 8 },
  section: { marginTop: 30 },
  // It covers the line of the row above.
  note: { marginHorizontal: -AppSizes.paddingSml, marginTop: -1 },
  list: { paddingHorizontal: AppSizes.paddingSml, paddingBottom: AppSizes.paddingSml },
  middle: { flex: 1, alignSelf: 'stretch', justifyContent: 'center' },
  contact: { paddingVertical: 8 },
  hint: { alignItems: 'center', gap: 20, paddingVertical: 30 },
  hintText: { paddingVertical: 0 },
});
