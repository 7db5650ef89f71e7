/**
 * Tells the browser which language the app speaks: it picks the voice that reads the page aloud and, for Chinese and
 * Japanese, the forms of letters.
 */
import { addLetters } from '#/platform/fonts/letters';

export function setPageLanguage(language: string): void {
  // Unit tests have no page.
  if (typeof document === 'undefined') return;
  document.documentElement.lang = language.replace('_', '-');
  addLetters(language);
}
