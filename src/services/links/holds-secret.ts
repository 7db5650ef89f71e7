/**
 * Finds secrets of accounts in a text. Everything that leaves the phone or goes to a web page is checked here. Secrets
 * with a typing error count, too, so the checksum of a mnemonic isn't checked.
 */
import { wordlist } from '@scure/bip39/wordlists/english.js';
import { inLatinDigits } from '#/base/written-number';
import { Utils as secretNumbers } from '#/ledger/account/secret-numbers';
import { isValidSeed } from '#/ledger/codec/address';

const listedWords = new Set(wordlist);
const fewestWords = 12;

/**
 * Returns the text itself, its form in plain letters and digits, and that without invisible characters. People write secret
 * numbers in the digits of their own script, and some programs copy two letters as one, such as "ﬁ". Web pages have
 * invisible characters inside long words, but also between words.
 */
function spellingsOf(text: string): string[] {
  const plain = inLatinDigits(text.normalize('NFKC'));
  return [...new Set([text, plain, plain.replace(/\p{Cf}/gu, '')])];
}

export const holdsSecret = (text: string): boolean =>
  spellingsOf(text).some(
    (form) => holdsSeed(form) || holdsPrivateKey(form) || holdsSecretNumbers(form) || holdsMnemonic(form),
  );

/**
 * Also finds half of a secret, because the rest can soon be guessed. Fields contain one while people type a secret or
 * after they have pasted it incompletely.
 */
export const holdsHalfSecret = (text: string): boolean =>
  holdsSecret(text) ||
  spellingsOf(text).some(
    (form) =>
      halfSeed.test(form) || halfNumber.test(form.replace(/\s/g, '')) || countListedWords(form) >= fewestWords / 2,
  );

/** Names may begin like a seed, but they have no capitals or digits inside, or they continue with "$" or a dot. */
const halfSeed = /(?<![A-Za-z\d])s(?=[a-z]*[A-Z\d])[1-9A-HJ-NP-Za-km-z]{11,}(?![\w$.@-])/;
/** Half of a private key or of the secret numbers. */
const halfNumber = /[\da-f]{24}/i;

/** Finds seeds of both kinds, wherever they begin. */
const seedAnywhere = /(?=(sEd[1-9A-HJ-NP-Za-km-z]{28}|s[pshna][1-9A-HJ-NP-Za-km-z]{27}))/g;

/** A seed may be broken into lines, or follow another text without a space. */
function holdsSeed(text: string): boolean {
  const forms = [text, text.replace(/\s+/g, '')];
  // Each candidate is checked once, because a long text may repeat itself.
  const candidates = new Set(forms.flatMap((form) => [...form.matchAll(seedAnywhere)].map(([, found = '']) => found)));
  return [...candidates].some((candidate) => isValidSeed(candidate));
}

/** A private key has a prefix. 64 digits without it are the hash of a transaction. */
const holdsPrivateKey = (text: string): boolean => /(?<![0-9a-f])(ED|00)[0-9a-f]{64}(?![0-9a-f])/i.test(text);

/** Finds eight rows of six digits, even if they have labels or a space in the middle. */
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

/** Returns the largest number of words from the list in a row. */
function countListedWords(text: string): number {
  let [inARow, most] = [0, 0];
  for (const word of text.toLowerCase().match(/[a-z]+/g) ?? []) {
    inARow = listedWords.has(word) ? inARow + 1 : 0;
    most = Math.max(most, inARow);
  }
  return most;
}
