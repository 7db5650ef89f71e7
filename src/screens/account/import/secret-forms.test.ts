import { expect, test } from 'vitest';
import { AccountLib, type XRPL_Account } from '#/ledger/account';
import {
  accountOfRows,
  accountOfSeed,
  accountsOfWords,
  doubtAbout,
  hasChoiceOfCurve,
  isSecretRow,
  misspelledRows,
  sentencesOf,
  wordsIn,
} from './secret-forms';

const seed = 'snoPBrXtMeMyMHUVTgbuqAfg1SUTb';
const address = 'rHb9CJAWyB4rj91VRWn96DkukG4bwdtyTh';
const edAddress = 'rG31cLyErnqeVj2eomEjBZtq7PYaupGYzL';
const key = '1ACAAEDECE405B2A958212629E16F2EB46B153EEE94CDD350FDEFF52795525B7';
const edSeed = 'sEdTM1uX8pu2do5XvTnutH6HsouMaM2';
const edKey = `${AccountLib.derive.familySeed(edSeed).keypair.privateKey}`;
/** As the ledger's own, but for two letters. */
const otherLetters = 'rpshnaf39wBUDNEGHJKLM4QPRST7VWXYZ2bcdeCg65jkm8oFqi1tuvAxyz';
const notASecret = 'Invalid Family Seed / Private Key';

const about = [...Array(11).fill('abandon'), 'about'];
const accountOfWords = (words: string[], options?: object) => accountsOfWords(words, options)[0] as XRPL_Account;
const numbers = ['399150', '474506', '009147', '088773', '432160', '282843', '253738', '605430'];

test.each<[form: string, account: () => XRPL_Account, result: string]>([
  ['a seed', () => accountOfSeed(seed), address],
  ['a seed on the other curve', () => accountOfSeed(seed, 'ed25519'), 'rGWrZyQqhTp9Xu7G5Pkayo7bXjH4k4QYpf'],
  ['a seed that names its curve', () => accountOfSeed(edSeed), edAddress],
  ['a seed in other letters', () => accountOfSeed(seed.replace('P', 'Q'), 'secp256k1', otherLetters), address],
  ['a key', () => accountOfSeed(`00${key}`), address],
  ['a key with small digits', () => accountOfSeed(`00${key.toLowerCase()}`), address],
  ['a key for ed25519', () => accountOfSeed(edKey), edAddress],
  ['a key for ed25519 in small letters', () => accountOfSeed(edKey.toLowerCase()), notASecret],
  ['a key without its prefix', () => accountOfSeed(key), notASecret],
  ['a key with another letter', () => accountOfSeed(`00${key.slice(1)}G`), 'Invalid HEX private key!'],
  ['a mistyped seed', () => accountOfSeed(seed.replace('P', 'Q')), notASecret],
  ['a seed in capitals', () => accountOfSeed(seed.toUpperCase()), notASecret],
  ['nothing', () => accountOfSeed(''), notASecret],
  ['words', () => accountOfWords(about), 'rHsMGQEkVNJmpGWs8XUBoTBiAAbwxZN5v3'],
  ['words with a capital', () => accountOfWords(['Abandon', ...about.slice(1)]), 'rHsMGQEkVNJmpGWs8XUBoTBiAAbwxZN5v3'],
  ['words and a passphrase', () => accountOfWords(about, { passphrase: 'more' }), 'rDht73KkSZyeAu5HF39VjPZPGjJfhM7bqE'],
  ['words and a path', () => accountOfWords(about, { accountPath: '1' }), 'rNAB7uPziNwZAkdzyeo6xRA9pKTsJxZ6td'],
  ['a path that is too long', () => accountOfWords(about, { accountPath: '2147483648' }), 'Invalid mnemonic!'],
  ['rows', () => accountOfRows(numbers), 'rQKQsPeE3iTRyfUypLhuq74gZdcRdwWqDp'],
  [
    'rows made by hand',
    () =>
      accountOfRows(
        numbers.map((row) => `${row.slice(0, 5)}0`),
        true,
      ),
    'rQKQsPeE3iTRyfUypLhuq74gZdcRdwWqDp',
  ],
  ['a wrong row', () => accountOfRows(numbers.with(2, '009148')), 'The numbers entered do not match'],
])('%s', (_, account, result) => {
  if (result.startsWith('r')) expect(account().address).toBe(result);
  else expect(account).toThrow(result);
});

test('only the user knows the curve of an older seed', () => {
  const texts = [seed, edSeed, 'snoPBrX', seed.toUpperCase(), key];
  expect(texts.map(hasChoiceOfCurve)).toEqual([true, false, false, false, false]);
});

const rows = (words: string[], length: number) => [...words, ...Array(length - words.length).fill('')];

test.each([
  ['twelve right words', about, undefined],
  ['twelve right words in sixteen rows', rows(about, 16), undefined],
  ['a capital letter', ['Abandon', ...about.slice(1)], undefined],
  ['a word of another sentence', about.with(4, 'zoo'), 'account.mnemonicCheckFailed'],
  ['a misspelt word', about.with(4, 'abandom'), 'account.mnemonicCheckFailed'],
  ['a forgotten row', about.with(4, ''), 'account.mnemonicIncomplete'],
  ['sixteen words, which have no check sum', Array(16).fill('zoo'), undefined],
])('%s', (_, words, doubt) => expect(doubtAbout(words)).toBe(doubt));

test('where a word is misspelt is told', () => {
  expect(misspelledRows(about.with(2, '').with(4, 'abandom').with(7, 'Abandon'))).toEqual(['#5']);
});

const inCapitals = about.map((word) => word.toUpperCase());

test.each([
  ['a habit of the keyboard', ['Abandon', ...about.slice(1)], [about.join(' ')]],
  ['typed on purpose', inCapitals, [about.join(' '), inCapitals.join(' ')]],
  [
    'meant in words without a check sum',
    ['Zoo', ...Array(15).fill('zoo')],
    [`zoo${' zoo'.repeat(15)}`, `Zoo${' zoo'.repeat(15)}`],
  ],
  ['in words of another list', ['Abeille', '', 'abandon'], ['abeille abandon', 'Abeille abandon']],
])('capital letters may be %s', (_, words, sentences) => expect(sentencesOf(words)).toEqual(sentences));

test('words in capitals open the account that they have always opened, too', () => {
  const addresses = accountsOfWords(inCapitals).map(({ address }) => address);
  expect(addresses).toEqual([
    'rHsMGQEkVNJmpGWs8XUBoTBiAAbwxZN5v3',
    AccountLib.derive.mnemonic(inCapitals.join(' ')).address,
  ]);
});

test.each([
  ['abandon  zoo\nabout', ['abandon', 'zoo', 'about']],
  ['1. abandon 2. zoo 3. about', ['abandon', 'zoo', 'about']],
  ['1) Abandon, 2) zoo,\n3)about', ['Abandon', 'zoo', 'about']],
  ['xyzzy1 zoo, 2', ['xyzzy1', 'zoo,', '2']],
  // Of another language: whoever pastes them is told so, and sees them.
  ['слово дело zoo', ['слово', 'дело', 'zoo']],
  ['abandon', ['abandon']],
  ['', ['']],
])('the words in %j', (text, words) => expect(wordsIn(text)).toEqual(words));

test.each([
  ['399150', false, true],
  ['399151', false, false],
  ['399151', true, true],
  // More than two bytes hold.
  ['655367', true, false],
])('row A with %s, made by hand: %s', (row, isOffline, isRight) =>
  expect(isSecretRow(0, row, isOffline)).toBe(isRight),
);
