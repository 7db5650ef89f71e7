/*
 * Holds the fixed looks of the avatar; `TextAvatar` adds the measurements that depend on its
 * `size` inline.
 */
import { StyleSheet } from 'react-native';
import { AppColors, AppFonts, ColorUtils } from '#/app/theme';

export const styles = StyleSheet.create({
  container: {
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: ColorUtils.ColorLuminance(AppColors.green, -0.4),
  },
  initials: { fontFamily: AppFonts.base.familyMonoBold, color: AppColors.white },
});
