import { AppSizes, StyleService } from '#/app/theme';

export const styles = StyleService.create({
  container: { flex: 1, backgroundColor: '$background' },
  menu: { paddingHorizontal: AppSizes.paddingSml, paddingVertical: AppSizes.paddingExtraSml },
  rule: { marginVertical: 8 },
  section: { marginTop: 30 },
  note: { marginHorizontal: -AppSizes.paddingSml },
  /** For a row that belongs to the one below it. */
  unlined: { borderBottomWidth: 0 },
  // The space at the top is for the ring around the focused field.
  search: { paddingTop: 5, paddingHorizontal: AppSizes.paddingSml },
  list: { paddingHorizontal: AppSizes.paddingSml, paddingBottom: AppSizes.paddingSml },
  middle: { flexGrow: 1, alignSelf: 'stretch', justifyContent: 'center' },
  contact: { paddingVertical: 8 },
  hint: { alignItems: 'center', gap: 20, paddingVertical: 30 },
  hintText: { paddingVertical: 0 },
});
