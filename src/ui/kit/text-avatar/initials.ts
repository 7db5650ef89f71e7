/** First letters of the first two words. Letters are whole characters: an emoji isn't cut in two. */
export function initials(name?: string): string {
  if (!name) return '?';
  const [first = '', second = ''] = name.toUpperCase().split(' ');
  return [first, second].map((word) => Array.from(word)[0] ?? '').join('');
}
