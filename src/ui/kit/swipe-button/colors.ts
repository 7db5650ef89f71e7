import { ColorUtils, StyleService } from '#/app/theme';

/** What stands out from a ground that the caller chose. */
export function contrastingColors(ground?: string) {
  // A network's colour comes from the backend.
  if (!ground || !ColorUtils.IsHex(ground)) return {};
  const isDark = ColorUtils.TextContrast(ground) === 'light';
  return {
    track: { backgroundColor: ground, borderColor: ground },
    label: { color: StyleService.value(isDark ? '$white' : '$darkGrey') },
    thumb: { backgroundColor: StyleService.value(isDark ? '$transparentWhite' : '$darkGrey') },
    icon: { tintColor: StyleService.value('$white') },
  };
}
