/*
 * Lays out the message box and colours it by kind. The component finds a kind's entries by name,
 * the ground under `warning` and the icon's tint under `warningIcon`, so both must be renamed
 * together with the kind.
 */
import { AppFonts, AppSizes, StyleService } from '#/app/theme';

/**
 * `flex: 1` on the label's container gives the text the room beside the icon, so that a long label
 * wraps there.
 */
export const styles = StyleService.create({
  container: {
    alignSelf: 'stretch',
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: AppSizes.cardRadius,
    paddingHorizontal: 20,
    paddingVertical: 10,
  },
  containerFlat: { borderRadius: 0 },
  contentContainer: { flexDirection: 'row', alignItems: 'center' },
  iconContainer: { marginRight: 10 },
  labelContainer: { flex: 1 },
  label: { fontFamily: AppFonts.base.familyBold, fontSize: AppFonts.subtext.size, paddingVertical: 5 },
  moreInfoButton: { marginVertical: 8, backgroundColor: '$background' },

  info: { backgroundColor: '$lightBlue', borderColor: '$blue' },
  warning: { backgroundColor: '$lightOrange', borderColor: '$orange' },
  error: { backgroundColor: '$lightRed', borderColor: '$lightRed' },
  success: { backgroundColor: '$lightGreen', borderColor: '$lightGreen' },
  neutral: { backgroundColor: '$lightGrey', borderColor: '$lightGrey' },

  infoIcon: { tintColor: '$blue' },
  warningIcon: { tintColor: '$orange' },
  errorIcon: { tintColor: '$red' },
  successIcon: { tintColor: '$green' },
  neutralIcon: { tintColor: '$grey' },
});
