import { StyleService } from '#/app/theme';

export const styles = StyleService.create({
  row: { flexDirection: 'row', alignItems: 'center', alignSelf: 'stretch', minHeight: 56, gap: 15 },
  rowLined: { borderBottomWidth: 1, borderBottomColor: '$transparentContrast' },
  label: { flex: 1 },
  // However long the value is, half of the row is left for the label.
  value: { flexShrink: 1, maxWidth: '50%', color: '$textSecondary' },
  // Puts the tip of the chevron at the end of the line. Its picture ends with an empty part.
  chevron: { marginRight: -7 },
});
