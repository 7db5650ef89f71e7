import { StyleService } from '#/app/theme';

export const styles = StyleService.create({
  row: { flexDirection: 'row', alignItems: 'center', alignSelf: 'stretch', minHeight: 56, gap: 15 },
  rowLined: { borderBottomWidth: 1, borderBottomColor: '$transparentContrast' },
  label: { flex: 1 },
  // Half of the row stays with the label, however long the value is.
  value: { flexShrink: 1, maxWidth: '50%', color: '$textSecondary' },
  // The tip of the chevron ends on the line, not the empty part of its picture.
  chevron: { marginRight: -7 },
});
