/**
 * Accounts from the forms in which people hold their secrets. What can't be read fails with a text for them.
 */
import { wordlist } from '@scure/bip39/wordlists/english.js';
import { Localize } from '#/base/localize';
import { AccountLib, type XRPL_Account } from '#/ledger/account';
import type { MnemonicOptions } from '#/ledger/account/derive';
import { Utils as secretNumbers } from '#/ledger/account/secret-numbers';
import { ConvertCodecAlphabet } from '#/ledger/model/identifiers';

export type Curve = 'secp256k1' | 'ed25519';

const { derive, utils } = AccountLib;

/** The reason of a failure may tell of the secret: it goes no further. */
function orRefuse(work: () => XRPL_Account, refusal: string): XRPL_Account {
  try {
    return work();
  } catch {
    throw new Error(Localize.t(refusal));
  }
}

/** Seeds may be written with the letters of another ledger. */
export function accountOfSeed(secret: string, curve: Curve = 'secp256k1', alphabet?: string): XRPL_Account {
  if (secret.startsWith('s')) {
    const seed = alphabet ? ConvertCodecAlphabet(secret, alphabet) : secret;
    // Without an order the seed itself says which curve it is for.
    const options = curve === 'ed25519' ? { algorithm: curve } : {};
    return orRefuse(() => derive.familySeed(seed, options), 'account.invalidFamilySeed');
  }
  if (!/^(00|ED).{64}$/.test(secret)) throw new Error(Localize.t('account.invalidFamilySeed'));
  return orRefuse(() => derive.privatekey(secret), 'account.invalidHexPrivateKey');
}

/** Seeds of which only the user knows the curve. */
export const hasChoiceOfCurve = (secret: string): boolean => /^s(?!ed).{15,}$/i.test(secret) && secret.startsWith('s');

const listedWords = new Set(wordlist);
/** Sentences of these lengths carry a check sum. */
const checkedLengths = [12, 15, 18, 21, 24];

/** From a list or a note, in which numbers and commas may stand beside the words. */
export function wordsIn(text: string): string[] {
  const words = text.trim().split(/\s+/);
  const bare = text.match(/\p{L}+/gu) ?? [];
  return words.length > 1 && bare.every((word) => listedWords.has(word.toLowerCase())) ? bare : words;
}

const joined = (words: string[]) => words.filter(Boolean).join(' ');

/**
 * What the words can mean, the likeliest first: capital letters open another account. Keyboards like to begin with one, and
 * where a check sum says so, it is only that.
 */
export function sentencesOf(words: string[]): string[] {
  const typed = joined(words);
  const small = typed.toLowerCase();
  const isHabit = utils.isValidMnemnic(small) && !/\p{Lu}{2}/u.test(typed);
  return isHabit || small === typed ? [small] : [small, typed];
}

export const accountsOfWords = (words: string[], options?: MnemonicOptions): XRPL_Account[] =>
  sentencesOf(words).map((words) => orRefuse(() => derive.mnemonic(words, options), 'account.invalidMnemonic'));

/** What makes it likely that the words, as they are, open another account than the user means. */
export function doubtAbout(words: string[]): string | undefined {
  const count = words.filter(Boolean).length;
  if (checkedLengths.includes(count)) {
    return utils.isValidMnemnic(joined(words).toLowerCase()) ? undefined : 'account.mnemonicCheckFailed';
  }
  return count < words.length ? 'account.mnemonicIncomplete' : undefined;
}

/** The numbers of the rows whose word is in no list: the mistake is there. */
export const misspelledRows = (words: string[]): string[] =>
  words.flatMap((word, row) => (word && !listedWords.has(word.toLowerCase()) ? `#${row + 1}` : []));

/** Whether a row of secret numbers can be right. Rows made by hand have no digit that checks them. */
export function isSecretRow(position: number, row: string, isOffline: boolean): boolean {
  const isInRange = Number(row.slice(0, 5)) <= 0xffff;
  return isInRange && (isOffline || secretNumbers.checkChecksum(position, row));
}

export const accountOfRows = (rows: string[], isOffline = false): XRPL_Account =>
  orRefuse(() => derive.secretNumbers(rows, isOffline), 'account.invalidSecretNumber');
