/**
 * Finds secrets of accounts anywhere in a text. Whatever leaves the phone, or goes to a stranger's page, passes here.
 * A mistyped secret is nearly one: words count without their check sum.
 */
import { wordlist } from '@scure/bip39/wordlists/english.js';
import { Utils as secretNumbers } from '#/ledger/account/secret-numbers';
import { isValidSeed } from '#/ledger/codec/address';

const listedWords = new Set(wordlist);
const fewestWords = 12;

export function holdsSecret(text: string): boolean {
  return holdsSeed(text) || holdsPrivateKey(text) || holdsSecretNumbers(text) || holdsMnemonic(text);
}

/**
 * Also half of one: whoever has that soon guesses the rest. It stands in a field while a secret is typed, or pasted with a
 * letter missing.
 */
export const holdsHalfSecret = (text: string): boolean =>
  holdsSecret(text) ||
  halfSeed.test(text) ||
  halfNumber.test(text.replace(/\s/g, '')) ||
  countListedWords(text) >= fewestWords / 2;

/** Names begin like this too, but have no capitals or digits inside, or go on with "$" or a dot. */
const halfSeed = /(?<![A-Za-z\d])s(?=[a-z]*[A-Z\d])[1-9A-HJ-NP-Za-km-z]{11,}(?![\w$.@-])/;
/** Of a private key, or of the rows of digits. */
const halfNumber = /[\da-f]{24}/i;

/** What a seed of either kind looks like, wherever it begins. */
const seedAnywhere = /(?=(sEd[1-9A-HJ-NP-Za-km-z]{28}|s[pshna][1-9A-HJ-NP-Za-km-z]{27}))/g;

/** A seed may be broken into lines, or follow another text without a gap. */
function holdsSeed(text: string): boolean {
  const forms = [text, text.replace(/\s+/g, '')];
  // Each one once: a long text may well repeat itself.
  const candidates = new Set(forms.flatMap((form) => [...form.matchAll(seedAnywhere)].map(([, found = '']) => found)));
  return [...candidates].some((candidate) => isValidSeed(candidate));
}

/** With its prefix. 64 digits alone are the hash of a transaction. */
const holdsPrivateKey = (text: string): boolean => /(?<![0-9a-f])(ED|00)[0-9a-f]{64}(?![0-9a-f])/i.test(text);

/** Eight rows of six digits, also with labels, or with a gap in the middle of each row. */
function holdsSecretNumbers(text: string): boolean {
  const forms = [/\d/g, /(?<!\d)\d{6}(?!\d)/g, /(?<!\d)\d{3}(?!\d)/g];
  return forms.some((form) => {
    const digits = (text.match(form) ?? []).join('');
    for (let start = 0; start + 48 <= digits.length; start++) {
      const rows = digits.slice(start, start + 48).match(/\d{6}/g) ?? [];
      if (rows.every((row, position) => secretNumbers.checkChecksum(position, row))) return true;
    }
    return false;
  });
}

const holdsMnemonic = (text: string): boolean => countListedWords(text) >= fewestWords;

/** The most that follow one another. */
function countListedWords(text: string): number {
  let [inARow, most] = [0, 0];
  for (const word of text.toLowerCase().match(/[a-z]+/g) ?? []) {
    inARow = listedWords.has(word) ? inARow + 1 : 0;
    most = Math.max(most, inARow);
  }
  return most;
}
