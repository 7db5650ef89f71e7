import { Platform } from 'react-native';
import { AppFonts, AppSizes, StyleService } from '#/app/theme';
import { focusRing } from '#/ui/kit/focus-ring';

const { scale, heightPercentageToDP } = AppSizes;
const ios = Platform.OS === 'ios';

const fieldHeight = heightPercentageToDP(7);
const scanButtonEdge = Math.max(heightPercentageToDP(6), 45);

/** The room at the end of the text that the scan button needs. */
export const scanButtonRoom = heightPercentageToDP(5.5) < 45 ? 38 : heightPercentageToDP(5.5);

export const styles = StyleService.create({
  row: { flexDirection: 'row', alignSelf: 'stretch' },
  wrapper: {
    flexDirection: 'row',
    alignItems: 'stretch',
    width: '100%',
    minHeight: 55,
    paddingHorizontal: 15,
    backgroundColor: '$tint',
    borderColor: '$tint',
    borderWidth: 2,
    borderRadius: scale(75) / 5.5,
  },
  wrapperFocused: focusRing,
  nonMultilineContainer: { height: fieldHeight },
  multiline: { paddingVertical: ios ? 10 : 0 },
  /** Hides the text below the spinner. Otherwise people could read neither of them. */
  hidden: { opacity: 0 },
  covered: { opacity: 0.3 },
  input: {
    flex: 1,
    fontFamily: AppFonts.base.family,
    fontSize: AppFonts.base.size,
    color: '$blue',
    // The box around the field shows that it has the focus.
    outlineWidth: 0,
  },
  /** On Android, the field itself has this distance, so that people can also press near the edge of its box. */
  multilineInput: { paddingVertical: ios ? 0 : 10 },
  nonMultilineSecureInput: {
    height: fieldHeight,
    marginVertical: ios ? 2 : 0,
    borderWidth: 1,
    borderColor: '$transparent',
  },
  scanButton: {
    position: 'absolute',
    right: 5,
    alignSelf: 'center',
    alignItems: 'center',
    justifyContent: 'center',
    width: scanButtonEdge,
    height: scanButtonEdge,
    borderRadius: 12,
    backgroundColor: '$black',
  },
  scanIcon: { tintColor: '$white' },
  loadingOverlay: {
    position: 'absolute',
    top: 0,
    bottom: 0,
    left: 0,
    right: 0,
    borderRadius: 14,
    backgroundColor: '$lightGrey',
  },
  loadingIndicator: { position: 'absolute', left: '45%', top: '35%' },
});
