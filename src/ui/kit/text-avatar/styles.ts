import { StyleSheet } from 'react-native';
import { AppColors, AppFonts, AppSizes, ColorUtils } from '#/app/theme';

const size = AppSizes.heightPercentageToDP(5);

export const styles = StyleSheet.create({
  container: {
    alignItems: 'center',
    justifyContent: 'center',
    width: size,
    height: size,
    backgroundColor: ColorUtils.ColorLuminance(AppColors.green, -0.4),
    borderRadius: size / 2,
  },
  initials: {
    fontFamily: AppFonts.base.familyMonoBold,
    fontSize: AppFonts.h5.size,
    color: AppColors.white,
  },
});
