import { splitLetters } from '#/base/strings';

/** Returns the first letters of the first two words. */
export function initials(name?: string): string {
  if (!name) return '?';
  const [first = '', second = ''] = name.toUpperCase().split(' ');
  return [first, second].map((word) => splitLetters(word)[0] ?? '').join('');
}
