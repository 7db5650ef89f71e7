/** Returns the first letters of the first two words. An emoji counts as one letter, and isn't cut in two. */
export function initials(name?: string): string {
  if (!name) return '?';
  const [first = '', second = ''] = name.toUpperCase().split(' ');
  return [first, second].map((word) => Array.from(word)[0] ?? '').join('');
}
