/**
 * Remembers the colour of the page until the next start. The browser draws the page before the app has loaded, and
 * people with a dark theme would see a white flash.
 */
const place = 'kelvo:page-color';

export function keepColor(color: string): void {
  try {
    localStorage.setItem(place, color);
  } catch {
    // Other pages of the same address may have filled this storage. The page then begins in another colour.
  }
}

function lastColor(): string | null {
  try {
    return localStorage.getItem(place);
  } catch {
    // If the site isn't allowed to store anything, even reading throws. The storage tells people about it.
    return null;
  }
}

export const hasRunBefore = (): boolean => lastColor() !== null;

export function showLastColor(): void {
  document.body.style.backgroundColor = lastColor() ?? '';
}
