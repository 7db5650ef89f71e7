/**
 * The page's colour from one start to the next. The app has yet to load when the browser draws for the first time, and
 * a dark theme would begin with a white flash.
 */
const place = 'kelvo:page-color';

export const keepColor = (color: string): void => localStorage.setItem(place, color);

function lastColor(): string | null {
  try {
    return localStorage.getItem(place);
  } catch {
    // Where the site may keep nothing, a mere look is an error. The storage tells the user of it.
    return null;
  }
}

export const hasRunBefore = (): boolean => lastColor() !== null;

export function showLastColor(): void {
  document.body.style.backgroundColor = lastColor() ?? '';
}
