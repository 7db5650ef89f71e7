/**
 * The app with its inside in reach, and a sandbox of its own, for one test file.
 */
import type { inside } from '../pages/inside';
import { serveApp } from './app';

declare global {
  interface Window {
    inside: typeof inside;
  }
}

/** Another script of `tests/pages` than the usual one puts other things into the window. */
export const serveInside = (script = 'inside.ts') => serveApp(`tests/pages/${script.replace(/\.tsx?$/, '.html')}`);
