/**
 * Derives accounts from all forms in which people have their secrets. If a secret can't be read, the error has a text
 * for the user.
 */
import { wordlist } from '@scure/bip39/wordlists/english.js';
import { Localize, type TranslationKey } from '#/base/localize';
import { AccountLib, type XRPL_Account } from '#/ledger/account';
import type { MnemonicOptions } from '#/ledger/account/derive';
import { Utils as secretNumbers } from '#/ledger/account/secret-numbers';
import { ConvertCodecAlphabet } from '#/ledger/model/identifiers';
import { withoutCaption } from '#/services/links/read-text';

export type Curve = 'secp256k1' | 'ed25519';

const { derive, utils } = AccountLib;

/** Throws an error with the text `refusal` when `work` fails. The original error may contain a part of the secret. */
function orRefuse(work: () => XRPL_Account, refusal: TranslationKey): XRPL_Account {
  try {
    return work();
  } catch {
    throw new Error(Localize.t(refusal));
  }
}

/** `alphabet` is needed for seeds that are written with the letters of another ledger. */
export function accountOfSeed(secret: string, curve: Curve = 'secp256k1', alphabet?: string): XRPL_Account {
  if (secret.startsWith('s')) {
    const seed = alphabet ? ConvertCodecAlphabet(secret, alphabet) : secret;
    // Without `algorithm`, the seed itself tells which curve it is for.
    const options = curve === 'ed25519' ? { algorithm: curve } : {};
    return orRefuse(() => derive.familySeed(seed, options), 'account.invalidFamilySeed');
  }
  if (!/^(00|ED).{64}$/i.test(secret)) throw new Error(Localize.t('account.invalidFamilySeed'));
  return orRefuse(() => derive.privatekey(secret.toUpperCase()), 'account.invalidHexPrivateKey');
}

/** Returns `true` for seeds that don't tell their curve, so that only the user knows it. */
export const hasChoiceOfCurve = (secret: string): boolean => /^s(?!ed).{15,}$/i.test(secret) && secret.startsWith('s');

const listedWords = new Set(wordlist);
/** Some programs copy two letters as one, such as "ﬁ". The key comes from the separate letters. */
const isListed = (word: string): boolean => listedWords.has(word.normalize('NFKC').toLowerCase());
/** `true` if at least half of the words aren't on the list. A mnemonic in another language shares some of its words. */
const isForeign = (words: string[]): boolean => {
  const unlisted = words.filter((word) => !isListed(word)).length;
  return unlisted > 0 && unlisted >= words.length / 2;
};

const joined = (words: string[]) => words.filter(Boolean).join(' ');

/** The numbers of words with which a mnemonic contains a checksum. */
const checkedLengths = [12, 15, 18, 21, 24];
const mostWords = 24;

/**
 * Returns the words of a text as people copy it. If most of them are mnemonic words, it leaves out the numbers and signs
 * of a list or a note, which would open another account.
 */
export function wordsIn(copied: string): string[] {
  const text = withoutCaption(copied);
  const pieces = text.trim().split(/\s+/);
  const bare = text.match(/\p{L}+/gu) ?? [];
  if (bare.length < 2 || isForeign(bare)) return pieces;
  const words = (text.match(/[\p{L}\p{Nd}][\p{L}\p{M}\p{Nd}]*/gu) ?? []).filter((word) => /\p{L}/u.test(word));
  // If most words have digits, as in "1apple 2pear", these number them. Otherwise a digit is a mistake that people must
  // see, as in "0pen".
  return words.filter((word) => /\p{Nd}/u.test(word)).length > words.length / 2 ? bare : words;
}

/**
 * Returns the sentences that the words may mean, the likeliest first. Words in capitals open another account than words
 * in small letters. A keyboard adds a capital at the start of a word, though: if the checksum fits and no two capitals
 * stand side by side, only the small letters are meant.
 */
export function sentencesOf(words: string[]): string[] {
  const typed = joined(words);
  const small = typed.toLowerCase();
  const isHabit = utils.isValidMnemnic(small) && !/\p{Lu}{2}/u.test(typed);
  return isHabit || small === typed ? [small] : [small, typed];
}

export const accountsOfWords = (words: string[], options?: MnemonicOptions): XRPL_Account[] =>
  sentencesOf(words).map((words) => orRefuse(() => derive.mnemonic(words, options), 'account.invalidMnemonic'));

/** A reason why the words probably open another account than the user means. */
export interface Doubt {
  question: TranslationKey;
  /** The rows with the mistake, such as "#5". Empty if it can't be said where it is. */
  rows: string[];
}

export function doubtsAbout(words: string[]): Doubt[] {
  const rowsOf = (isWrong: (word: string, row: number) => boolean) =>
    words.flatMap((word, row) => (isWrong(word, row) ? `#${row + 1}` : []));
  const typed = words.filter(Boolean);
  const count = typed.length;
  const isUsual = checkedLengths.includes(count);
  // A mnemonic of a usual length may end before the last row.
  const end = isUsual ? words.findLastIndex(Boolean) : words.length;
  const empty = rowsOf((word, row) => !word && row < end);
  const unlisted = rowsOf((word) => word !== '' && !isListed(word));
  // Without a checksum, words that aren't on the list are only a mistake among others that are.
  const isWrong =
    isUsual && empty.length === 0
      ? !utils.isValidMnemnic(joined(words).toLowerCase())
      : count > mostWords || (unlisted.length > 0 && !isForeign(typed));
  return [
    ...(empty.length > 0 ? [{ question: 'account.mnemonicIncomplete', rows: empty } as const] : []),
    ...(isWrong ? [{ question: 'account.mnemonicCheckFailed', rows: unlisted } as const] : []),
  ];
}

/** Returns `true` when a row of secret numbers can be correct. Rows that were made by hand have no check digit. */
export function isSecretRow(position: number, row: string, isOffline: boolean): boolean {
  const isInRange = Number(row.slice(0, 5)) <= 0xffff;
  return isInRange && (isOffline || secretNumbers.checkChecksum(position, row));
}

export const accountOfRows = (rows: string[], isOffline = false): XRPL_Account =>
  orRefuse(() => derive.secretNumbers(rows, isOffline), 'account.invalidSecretNumber');
