/**
 * Rates a new passphrase from 0 to 100. Each character gives points, repeated parts cost points, and a mix of different
 * characters gives some more.
 */
const BONUSES: [points: number, applies: (text: string) => boolean][] = [
  [5, (text) => count(text, /\d/g) >= 3],
  [5, (text) => count(text, SYMBOL) >= 2],
  [10, (text) => /[a-z]/.test(text) && /[A-Z]/.test(text)],
  [15, (text) => /[a-z]/i.test(text) && /\d/.test(text)],
  [15, (text) => count(text, SYMBOL) > 0 && /\d/.test(text)],
  [15, (text) => count(text, SYMBOL) > 0 && /[a-z]/i.test(text)],
  [-10, (text) => /^\w+$/.test(text)],
];

const SYMBOL = /[!,@#$%^&*?_~]/g;

/** A passphrase with more points than this is good enough to protect an account. */
const SUFFICIENT = 70;

export function scorePassword(text: string, minLength: number): number {
  if (text === '') return 0;
  if (text.length < minLength) return 1;

  const repeated = [1, 2, 3, 4].reduce((sum, size) => sum + repetition(text, size), 0);
  const bonus = BONUSES.reduce((sum, [points, applies]) => (applies(text) ? sum + points : sum), 0);
  return Math.min(Math.max(4 * text.length - repeated + bonus, 0), 100);
}

export const isSufficient = (score: number): boolean => score > SUFFICIENT;

/** Returns the number of characters in blocks of this size that are followed by the same block. */
function repetition(text: string, size: number): number {
  let dropped = 0;
  for (let at = 0; at + 2 * size <= text.length; ) {
    const repeats = text.slice(at, at + size) === text.slice(at + size, at + 2 * size);
    if (repeats) dropped += size;
    at += repeats ? size : 1;
  }
  return dropped;
}

const count = (text: string, pattern: RegExp): number => text.match(pattern)?.length ?? 0;
