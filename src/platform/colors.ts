/**
 * Gives the colours of the app's theme to what this floor draws. Style sheets and pictures use the same names as the
 * app: `$blue` is `var(--blue)`.
 */
let colors: Readonly<Record<string, string>> = {};

export const colorsOfTheme = () => colors;

export function handDownColors(given: Readonly<Record<string, string>>): void {
  colors = given;
  // Unit tests have no page.
  if (typeof document === 'undefined') return;
  const { style } = document.documentElement;
  for (const [name, color] of Object.entries(given)) style.setProperty(`--${name}`, color);
}
