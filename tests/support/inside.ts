/**
 * Serves the app to one test file, with its own sandbox. `window.inside` gives the tests access to the code behind the
 * screens.
 */
import type { inside } from '../pages/inside';
import { serveApp } from './app';

declare global {
  interface Window {
    inside: typeof inside;
  }
}

/**
 * `script` is the file of `tests/pages` that is loaded beside the app. Others than the usual one put other things on
 * `window`.
 */
export const serveInside = (script = 'inside.ts') => serveApp(`tests/pages/${script.replace(/\.tsx?$/, '.html')}`);
