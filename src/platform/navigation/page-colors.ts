/**
 * Gives the page around the app the colours of the screen in front. The browser's own bars, scroll bars and text
 * cursors follow them.
 */
import { useLayoutEffect } from 'react';
import { keepColor } from '#/platform/frame/last-color';
import { mergeOptions } from './options';
import { screensInView, state } from './state';

/** Returns `undefined` for colours that aren't written as `#rrggbb`. */
function isDark(color: string): boolean | undefined {
  const digits = /^#(..)(..)(..)$/.exec(color);
  if (!digits) return undefined;
  const [red = 0, green = 0, blue = 0] = digits.slice(1).map((two) => Number.parseInt(two, 16));
  return 0.3 * red + 0.6 * green + 0.1 * blue < 128;
}

export function usePageColors(): void {
  const [screen] = screensInView();
  const theme = state.defaultOptions.layout?.backgroundColor;
  const ground = mergeOptions(state.defaultOptions, screen?.options).layout?.componentBackgroundColor;

  useLayoutEffect(() => {
    const dark = theme && isDark(theme);
    if (dark !== undefined) document.documentElement.style.colorScheme = dark ? 'dark' : 'light';
    if (!ground) return;
    document.body.style.backgroundColor = ground;
    keepColor(ground);
    document.querySelector('meta[name="theme-color"]')?.setAttribute('content', ground);
  }, [theme, ground]);
}
