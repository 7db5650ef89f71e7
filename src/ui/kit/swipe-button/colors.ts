import { ColorUtils, StyleService } from '#/app/theme';

/** Returns colours that can be seen on a background that the caller has chosen. */
export function contrastingColors(ground?: string) {
  // The colour of a network comes from the backend, and may be invalid.
  if (!ground || !ColorUtils.IsHex(ground)) return {};
  const isDark = ColorUtils.TextContrast(ground) === 'light';
  return {
    track: { backgroundColor: ground, borderColor: ground },
    label: { color: StyleService.value(isDark ? '$white' : '$darkGrey') },
    thumb: { backgroundColor: StyleService.value(isDark ? '$transparentWhite' : '$darkGrey') },
    icon: { tintColor: StyleService.value('$white') },
    spinner: isDark ? 'light' : 'dark',
  } as const;
}
