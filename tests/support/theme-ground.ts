/**
 * The background of a theme, written as browsers write it.
 */
import { ColorsTheme, type ThemeName } from '#/app/theme/colors';

export function groundOf(theme: ThemeName): string {
  const { background } = ColorsTheme[theme];
  const channels = [1, 3, 5].map((start) => Number.parseInt(background.slice(start, start + 2), 16));
  return `rgb(${channels.join(', ')})`;
}
