import { AppSizes, StyleService } from '#/app/theme';

export const styles = StyleService.create({
  row: {
    width: '100%',
    flexDirection: 'row',
    alignItems: 'center',
    padding: AppSizes.paddingSml,
    marginBottom: 20,
    borderRadius: 20,
    borderWidth: 3,
    // The half-transparent background continues under the border. A border of the same colour would look twice as dark.
    borderColor: '$transparent',
    backgroundColor: '$lightGrey',
  },
  rowChecked: { backgroundColor: '$tint', borderColor: '$blueInk' },
  rowDisabled: { opacity: 0.6 },
  rowCheckedDisabled: { borderColor: '$lightBlue' },
  rowDanger: { borderColor: '$red' },
  rowLow: { paddingVertical: AppSizes.paddingExtraSml * 1.2 },

  /** At least as wide as the dot and the distance to the label. */
  mark: { flex: 1, minWidth: 36 },
  dot: {
    width: 26,
    height: 26,
    marginTop: 4,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 13,
    borderWidth: 2,
    borderColor: '$greyInk',
  },
  dotChecked: { borderColor: '$blueInk' },
  dotDanger: { borderColor: '$red' },
  disc: { width: 15, height: 15, borderRadius: 7.5, backgroundColor: '$blueInk' },
  discDanger: { backgroundColor: '$red' },
  description: { marginTop: 4 },
});
