/**
 * The colours of the app's theme, for what the phone draws by itself. Style sheets and pictures name them as the app does:
 * its `$blue` is `var(--blue)`.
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
