/*
 * Checks the way from what people type or paste to an account, and the warnings before it. The
 * derivations are compared with fixed addresses or error texts. The functions for words are tested
 * one by one: `wordsIn` splits a text, `doubtsAbout` finds mistakes, and `sentencesOf` decides
 * which spellings `accountsOfWords` derives from. The cases share a few constants and change them
 * only through copies, so their order doesn't matter.
 */
import { expect, test } from 'vitest';
import { AccountLib, type XRPL_Account } from '#/ledger/account';
import {
  accountOfRows,
  accountOfSeed,
  accountsOfWords,
  doubtsAbout,
  hasChoiceOfCurve,
  isSecretRow,
  sentencesOf,
  wordsIn,
} from './secret-forms';

/**
 * An older seed that doesn't name its curve. On secp256k1 it opens the same account as `key`.
 */
const seed = 'snoPBrXtMeMyMHUVTgbuqAfg1SUTb';
const address = 'rHb9CJAWyB4rj91VRWn96DkukG4bwdtyTh';
const edAddress = 'rG31cLyErnqeVj2eomEjBZtq7PYaupGYzL';
/**
 * Only the 64 digits. `accountOfSeed` wants 66 characters, so the cases put `00` in front.
 */
const key = '1ACAAEDECE405B2A958212629E16F2EB46B153EEE94CDD350FDEFF52795525B7';
const edSeed = 'sEdTM1uX8pu2do5XvTnutH6HsouMaM2';
/**
 * Derived from `edSeed`, so that the seed and the key must lead to the same `edAddress`.
 */
const edKey = `${AccountLib.derive.familySeed(edSeed).keypair.privateKey}`;
/** The ledger's alphabet with P and Q swapped. */
const otherLetters = 'rpshnaf39wBUDNEGHJKLM4QPRST7VWXYZ2bcdeCg65jkm8oFqi1tuvAxyz';
/**
 * The text of `account.invalidFamilySeed`, which `accountOfSeed` uses both for seeds it can't read
 * and for texts that are neither seed nor key.
 */
const notASecret = 'Invalid Family Seed / Private Key';

const about = [...Array(11).fill('abandon'), 'about'];
const accountOfWords = (words: string[], options?: object) => accountsOfWords(words, options)[0] as XRPL_Account;
/**
 * Five digits and a check digit in each row. The check digit is the number times (2 × position +
 * 1), modulo 9: in the second row, 47450 × 3 = 142350, which leaves 6.
 */
const numbers = ['399150', '474506', '009147', '088773', '432160', '282843', '253738', '605430'];

// `account` is a function, so that an error arises inside the test and not while the table is
// built. The key that ends in `G` still has 66 characters, passes the pattern and fails only in
// the derivation, hence its different text. The seed in capitals no longer starts with a small `s`
// and is treated as a malformed key. The path 2147483648 is 2^31, one more than the highest index.
// The rows made by hand open the same account as `numbers`, because the check digit is no part of
// the secret.
test.each<[form: string, result: string, account: () => XRPL_Account]>([
  ['a seed', address, () => accountOfSeed(seed)],
  ['a seed on the other curve', 'rGWrZyQqhTp9Xu7G5Pkayo7bXjH4k4QYpf', () => accountOfSeed(seed, 'ed25519')],
  ['a seed that names its curve', edAddress, () => accountOfSeed(edSeed)],
  ['a seed in other letters', address, () => accountOfSeed(seed.replace('P', 'Q'), 'secp256k1', otherLetters)],
  ['a key', address, () => accountOfSeed(`00${key}`)],
  ['a key with small digits', address, () => accountOfSeed(`00${key.toLowerCase()}`)],
  ['a key for ed25519', edAddress, () => accountOfSeed(edKey)],
  ['a key for ed25519 in small letters', edAddress, () => accountOfSeed(edKey.toLowerCase())],
  ['a key without its prefix', notASecret, () => accountOfSeed(key)],
  ['a key with another letter', 'Invalid HEX private key!', () => accountOfSeed(`00${key.slice(1)}G`)],
  ['a mistyped seed', notASecret, () => accountOfSeed(seed.replace('P', 'Q'))],
  ['a seed in capitals', notASecret, () => accountOfSeed(seed.toUpperCase())],
  ['an empty text', notASecret, () => accountOfSeed('')],
  ['words', 'rHsMGQEkVNJmpGWs8XUBoTBiAAbwxZN5v3', () => accountOfWords(about)],
  ['words with a capital', 'rHsMGQEkVNJmpGWs8XUBoTBiAAbwxZN5v3', () => accountOfWords(['Abandon', ...about.slice(1)])],
  ['words and a passphrase', 'rDht73KkSZyeAu5HF39VjPZPGjJfhM7bqE', () => accountOfWords(about, { passphrase: 'more' })],
  ['words and a path', 'rNAB7uPziNwZAkdzyeo6xRA9pKTsJxZ6td', () => accountOfWords(about, { accountPath: '1' })],
  ['a path that is too long', 'Invalid mnemonic!', () => accountOfWords(about, { accountPath: '2147483648' })],
  ['rows', 'rQKQsPeE3iTRyfUypLhuq74gZdcRdwWqDp', () => accountOfRows(numbers)],
  [
    'rows made by hand',
    'rQKQsPeE3iTRyfUypLhuq74gZdcRdwWqDp',
    () =>
      accountOfRows(
        numbers.map((row) => `${row.slice(0, 5)}0`),
        true,
      ),
  ],
  ['a wrong row', 'The numbers entered do not match', () => accountOfRows(numbers.with(2, '009148'))],
])('%s gives %s', (_, result, account) => {
  // Addresses start with a small `r`, and the error texts here with a capital. `toThrow` needs the
  // function itself to catch the error, and is content if the message contains the text.
  if (result.startsWith('r')) expect(account().address).toBe(result);
  else expect(account).toThrow(result);
});

test('lets the user choose the curve of older seeds only', () => {
  // In order: an older seed, one that names its curve with `sEd`, one that is too short because it
  // is still being typed, one whose capital `S` only the second condition rejects, and a key.
  const texts = [seed, edSeed, 'snoPBrX', seed.toUpperCase(), key];
  expect(texts.map(hasChoiceOfCurve)).toEqual([true, false, false, false, false]);
});

/**
 * Fills up with empty rows. `length` must not be less than the number of words, or `Array` throws.
 */
const rows = (words: string[], length: number) => [...words, ...Array(length - words.length).fill('')];
const sixteen = Array(16).fill('zoo');
/**
 * `doubtsAbout` returns translation keys, so these are keys and not the texts that people read.
 */
const incomplete = 'account.mnemonicIncomplete';
const wrong = 'account.mnemonicCheckFailed';

// A case without `doubts` expects no warning at all. `with` counts from 0 and the warnings from 1,
// so a mistake at 4 is reported as `#5`. A wrong word that is on the list has no row number,
// because only the checksum of the whole sentence shows it.
test.each<[string, string[], ...doubts: string[]]>([
  ['twelve right words', about],
  ['twelve right words in sixteen rows', rows(about, 16)],
  ['a capital letter', ['Abandon', ...about.slice(1)]],
  ['a word of another sentence', about.with(4, 'zoo'), wrong],
  ['a misspelt word', about.with(4, 'abandom'), `${wrong} #5`],
  ['a forgotten row', about.with(4, ''), `${incomplete} #5`],
  ['too few words', rows(about.slice(0, 10), 12), `${incomplete} #11 #12`],
  // Sixteen words have no checksum.
  ['sixteen words', sixteen],
  ['sixteen words, one of them misspelt', sixteen.with(4, 'zooo'), `${wrong} #5`],
  ['sixteen words of another language', [...Array(15).fill('слово'), 'zoo']],
  ['sixteen words with joined letters', sixteen.with(4, 'ﬁnger')],
  ['more words than a mnemonic can have', Array(26).fill('zoo'), wrong],
  // One in 32 sentences of fifteen words has a valid checksum.
  ['a forgotten row, and a checksum that fits by chance', sixteen.with(8, '').with(15, 'account'), `${incomplete} #9`],
  [
    'sixteen words, one misspelt and one forgotten',
    sixteen.with(4, 'zooo').with(8, ''),
    `${incomplete} #9`,
    `${wrong} #5`,
  ],
])('the warnings about %s', (_, words, ...doubts) =>
  expect(doubtsAbout(words).map(({ question, rows }) => [question, ...rows].join(' '))).toEqual(doubts),
);

const inCapitals = about.map((word) => word.toUpperCase());

// The first word wins alone only if the checksum fits. Sixteen words have none, so a single
// capital already leads to two sentences. The empty row in the last case must not leave a double
// space.
test.each([
  ['ignores a capital that the keyboard has added', ['Abandon', ...about.slice(1)], [about.join(' ')]],
  ['also tries whole words in capitals', inCapitals, [about.join(' '), inCapitals.join(' ')]],
  [
    'also tries a capital in words without a checksum',
    ['Zoo', ...Array(15).fill('zoo')],
    [`zoo${' zoo'.repeat(15)}`, `Zoo${' zoo'.repeat(15)}`],
  ],
  [
    'also tries a capital in words of another language',
    ['Abeille', '', 'abandon'],
    ['abeille abandon', 'Abeille abandon'],
  ],
])('%s', (_, words, sentences) => expect(sentencesOf(words)).toEqual(sentences));

// The order matters to callers that take only the first account. The second address is derived
// from the capitals directly, without `sentencesOf`.
test('offers two accounts for words in capitals, first that of the small letters', () => {
  const addresses = accountsOfWords(inCapitals).map(({ address }) => address);
  expect(addresses).toEqual([
    'rHsMGQEkVNJmpGWs8XUBoTBiAAbwxZN5v3',
    AccountLib.derive.mnemonic(inCapitals.join(' ')).address,
  ]);
});

// `%j` shows line breaks in the test names as `\n`. Digits are dropped only if more than half of
// the words have them: in `1abandon 2zoo 3 about` it is two of three, but with `0pen` and `z0o` it
// is two of four, so these stay. In `xyzzy1 zoo, 2` one of two words is unlisted, which counts as
// foreign, and the text is split at the spaces only.
test.each([
  ['abandon  zoo\nabout', ['abandon', 'zoo', 'about']],
  ['1. abandon 2. zoo 3. about', ['abandon', 'zoo', 'about']],
  ['1) Abandon, 2) zoo,\n3)about', ['Abandon', 'zoo', 'about']],
  ['xyzzy1 zoo, 2', ['xyzzy1', 'zoo,', '2']],
  ['1. abandon 2. zooo 3. about', ['abandon', 'zooo', 'about']],
  ['1. abandon 2. ﬁnger 3. about', ['abandon', 'ﬁnger', 'about']],
  ['1abandon 2zoo 3about', ['abandon', 'zoo', 'about']],
  ['["abandon","zoo","about"]', ['abandon', 'zoo', 'about']],
  ['1abandon 2zoo 3 about', ['abandon', 'zoo', 'about']],
  // People must see the mistake: "pen" is a mnemonic word, too.
  ['1. abandon 2. 0pen 3. z0o 4. about', ['abandon', '0pen', 'z0o', 'about']],
  [`Seed phrase: ${about.join(' ')}`, about],
  [`Seed phrase: ${about.map((word, row) => `${row + 1}${word}`).join('')}`, about],
  // The words of the caption would make a list without a checksum, and nobody would hear of a mistake.
  [`Seed: ${Array(15).fill('zoo').join(' ')}`, Array(15).fill('zoo')],
  // The second half alone is a valid mnemonic.
  [`1-12: ${Array(12).fill('zoo').join(' ')} 13-24: ${about.join(' ')}`, [...Array(12).fill('zoo'), ...about]],
  // Words of another language stay in the list, so that people see them and are told that they are wrong.
  ['слово дело zoo', ['слово', 'дело', 'zoo']],
  ['1. слово 2. дело 3. zoo', ['1.', 'слово', '2.', 'дело', '3.', 'zoo']],
  ['abandon', ['abandon']],
  ['0pen', ['0pen']],
  ['', ['']],
])('finds the words in %j', (text, words) => expect(wordsIn(text)).toEqual(words));

// 39915 × 1 leaves 0 modulo 9, so 0 is the right check digit in the first row and 1 is not. A row
// made by hand skips that check, but not the limit of 65535.
test.each([
  ['399150', false, true],
  ['399151', false, false],
  ['399151', true, true],
  // The first five digits don't fit in two bytes.
  ['655367', true, false],
])('the row %s (made by hand: %s) is accepted as row A: %s', (row, isOffline, isRight) =>
  expect(isSecretRow(0, row, isOffline)).toBe(isRight),
);
