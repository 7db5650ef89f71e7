/**
 * Tells the browser the language of the app. Browsers use it to choose the voice that reads the page and, for Chinese
 * and Japanese, the shapes of letters.
 */
import { addLetters } from '#/platform/fonts/letters';

export function setPageLanguage(language: string): void {
  // Unit tests have no page.
  if (typeof document === 'undefined') return;
  document.documentElement.lang = language.replace('_', '-');
  addLetters(language);
}
