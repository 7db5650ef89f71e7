/**
 * The size of the screen and the app's usual distances. They are measured once, and don't change when the screen is
 * turned or resized.
 */
import { Dimensions, PixelRatio, Platform } from 'react-native';
import { GetLayoutInsets } from '#/base/device';

const [{ width, height }, screen] = [Dimensions.get('window'), Dimensions.get('screen')];
const { top, bottom } = GetLayoutInsets();

/**
 * A screen that is nearly as wide as high is treated as if it were half as wide. On an upright phone, only the window can
 * be so low, beside another app. With half the size, nobody could read anything there.
 */
const widthDivisor = Math.min(width / height, screen.width / screen.height) > 0.85 ? 2 : 1;

const scale = (size: number) => ((width / 350) * size) / widthDivisor;

export const AppSizes = {
  screen: {
    height,
    width: width / widthDivisor,
    uncorrectedWidth: width,
    screenHeight: screen.height,
    heightHalf: height * 0.5,
    heightThird: height * 0.333,
    heightTwoThirds: height * 0.666,
    heightQuarter: height * 0.25,
    heightThreeQuarters: height * 0.75,
    widthHalf: width * 0.5,
    widthThird: width * 0.333,
    widthTwoThirds: width * 0.666,
    widthQuarter: width * 0.25,
    widthThreeQuarters: width * 0.75,
    isSmallDevice: width <= 375,
  },

  statusBarHeight: top,
  topInset: top,
  bottomInset: bottom,
  tabbarHeight: Platform.select({ ios: bottom + 50, android: 60, default: 0 }),
  safeAreaTopInset: Platform.select({ ios: top, default: 0 }),
  safeAreaBottomInset: Platform.select({
    ios: bottom,
    android: Math.max(Math.floor(top + bottom - Math.max(Math.floor(screen.height - height), 0)), 0),
    default: 0,
  }),

  padding: 30,
  paddingSml: 20,
  paddingMid: 15,
  paddingExtraSml: 10,
  paddingList: 20,
  borderRadius: 8,
  /** For cards, pickers and outlined boxes. */
  cardRadius: 15,
  extraKeyBoardPadding: 20,

  /** Grows with the width of the screen. */
  scale,
  /** Grows with the height of the screen. */
  verticalScale: (size: number) => (height / 680) * size,
  /** Also grows with the width, but only by a part of the difference. */
  moderateScale: (size: number, factor = 0.5) => size + (scale(size) - size) * factor,
  widthPercentageToDP: (percent: number) => PixelRatio.roundToNearestPixel((width * percent) / 100),
  heightPercentageToDP: (percent: number) => PixelRatio.roundToNearestPixel((height * percent) / 100),
};
