/**
 * The two forms of an amount in a field. People see it with their own decimal separator. The owner of the field gets it
 * with a point. Both are texts from the first key to the signature, so no digit is ever rounded.
 */
import { DROPS_PER_UNIT } from '#/base/drops';
import { Localize } from '#/base/localize';
import { splitLetters } from '#/base/strings';
import { inLatinNumerals, LONGEST_NUMBER, readingsOf } from '#/base/written-number';
import { Amount } from '#/ledger/codec/types/amount';
import { TOKEN_DIGITS } from '#/ledger/model/monetary';
import { BigNumber } from '#/platform/decimal';

export const AmountValueType = {
  /** The network's own asset. Its smallest part is a millionth. */
  Native: 'Native',
  /** A token of an issuer. */
  IOU: 'IOU',
} as const;
export type AmountValueType = (typeof AmountValueType)[keyof typeof AmountValueType];

/** The text that people are typing, and its meaning. */
export interface AmountDraft {
  shown: string;
  /**
   * The same text, with the separator that people have typed. It may differ from the one in `shown` while it may still
   * turn out to separate groups of digits.
   */
  typed: string;
  /** The amount for the owner. It is empty while the text isn't an amount, or may mean two amounts. */
  value: string;
  /** The reason why the text isn't an amount, written for the user. */
  refusal?: string;
}

const decimalsOf = (type?: AmountValueType): number => (type === AmountValueType.IOU ? 8 : 6);

const decimalSeparator = () => (Localize.getSettings()?.separator === ',' ? ',' : '.');

const withSeparator = (value: string): string => value.replace('.', decimalSeparator());

/**
 * Returns the amount as the field shows it, with all its digits, because nobody should sign a digit that they can't
 * see.
 */
export function format(value: string | undefined): string {
  const isShort = /^[+-]?\d+(\.\d*)?e[+-]?\d+$/i.test(value ?? '');
  return withSeparator(isShort ? new BigNumber(value ?? '').toFixed() : (value ?? ''));
}

/** A change of the field, as browsers describe it. Phones only give the text. */
export interface TextChange {
  text: string;
  inputType?: string;
  /** The text that was added. While people put characters together, it contains all characters so far. */
  data?: string | null;
}

/**
 * Returns `true` if the whole text came in at once, for example by a paste. Somebody else may have written it then,
 * with other separators.
 */
export function isGiven({ text, inputType, data }: TextChange, before: string): boolean {
  const isKnown = typeof data === 'string' && inputType !== 'insertCompositionText';
  if (isKnown) return data.trim() === text.trim();
  const standsAround = (_: string, caret: number) =>
    text.startsWith(before.slice(0, caret)) && text.endsWith(before.slice(caret));
  // The old text is still there, so something was only added to it.
  const isAddition = before !== '' && [...before, ''].some(standsAround);
  return text.length - before.length > 1 && !isAddition;
}

/** Reads the whole text again after each change. `before` is `undefined` if the whole text came in at once. */
export function afterTyping(
  text: string,
  before?: AmountDraft,
  type?: AmountValueType,
  fractional = true,
): AmountDraft {
  if (text.length > LONGEST_NUMBER) return unreadable(text);
  const separator = decimalSeparator();
  const written = inLatinNumerals(withTypedSign(withoutGroups(text, before), before), separator).trimStart();
  // When people replace the first digit of 1005, the field shows 005 for a moment. These zeros stay until the new digit
  // is there.
  const isChanged = before !== undefined && before.shown !== '' && before.shown !== '0';
  const typed = isChanged ? written : written.replace(/^0+(?=\d)/, '').replace(/^(?=[.,])/, '0');
  if (typed === '') return { shown: '', typed, value: '' };

  const refuse = (refusal: string): AmountDraft => ({ shown: typed, typed, value: '', refusal });
  const [reading, other] = readingsOf(typed, separator, before !== undefined);
  if (reading === undefined) return unreadable(typed);
  if (other !== undefined) {
    const [first, second] = [reading, other].map(withSeparator);
    return refuse(Localize.t('global.amountCanBeReadInTwoWays', { amount: typed, first, second }));
  }
  if (!fractional && reading.includes('.')) return refuse(Localize.t('global.amountMustBeWhole'));
  const value = withinDecimals(reading, type);
  if (!fits(value, type, fractional)) return unreadable(typed);
  // Keeps the text as people see it: the digit before the separator may be missing, and zeros may stand in front.
  const zeros = typed.slice(0, typed.search(/[^0]|$/));
  const sign = /^[.,]/.exec(typed)?.[0] ?? separator;
  const shown = value.replace(/^0*/, zeros).replace('.', sign);
  // A whole number keeps its groups, because people may add more of them. Groups of another format are removed, because
  // no further key would fit them.
  if (!value.includes('.')) {
    const whole = typed.includes(separator) ? shown : typed;
    return { shown: whole, typed: whole, value };
  }
  // The typed separator stays known while it may still turn out to begin a group, as in "1,50" and then "1,500".
  return { shown, typed: /^\d{1,3}[.,]\d{0,2}$/.test(typed) ? typed : shown, value };
}

/** The number of characters by which people recognise their text. A long text would be too small to read. */
const RECOGNISABLE = 30;

function unreadable(text: string): AmountDraft {
  const letters = splitLetters(text);
  const shown = letters.length > RECOGNISABLE ? `${letters.slice(0, RECOGNISABLE).join('')}…` : text;
  return { shown, typed: shown, value: '', refusal: Localize.t('global.amountCannotBeRead', { amount: shown }) };
}

/**
 * Removes the separators of a whole number after people have deleted or added digits in its groups. Otherwise, the last
 * separator could look like a decimal one.
 */
function withoutGroups(text: string, before?: AmountDraft): string {
  if (!before || before.value.includes('.') || !/\D\d{3}$/.test(before.shown)) return text;
  const signsIn = (written: string) => written.replace(/\d/g, '');
  const hasNoNewSign = before.value !== '' && signsIn(before.shown).startsWith(signsIn(text));
  return hasNoNewSign ? text.replace(/\D/g, '') : text;
}

/**
 * Returns the text after a key, with the separator that people have typed and not the one that is shown. If several
 * characters have changed at once, it is a new text and stays as it is.
 */
function withTypedSign(text: string, before?: AmountDraft): string {
  const at = before?.shown.search(/[.,]/) ?? -1;
  if (!before || at < 0 || Math.abs(text.length - before.shown.length) !== 1) return text;
  if (text.slice(0, at + 1) !== before.shown.slice(0, at + 1)) return text;
  return `${text.slice(0, at)}${before.typed.charAt(at)}${text.slice(at + 1)}`;
}

/** Returns `true` if the ledger can store such an amount. */
function fits(value: string, type?: AmountValueType, fractional = true): boolean {
  const amount = new BigNumber(value);
  try {
    if (!fractional) Amount.assertMptIsValid(amount.toFixed());
    else if (type === AmountValueType.IOU) Amount.assertIouIsValid(amount);
    else Amount.assertNativeAssetIsValid(amount.times(DROPS_PER_UNIT).toFixed());
    return true;
  } catch {
    return false;
  }
}

const digitsOf = (value: string): number => value.replace('.', '').replace(/0+$/, '').length;

/** Removes decimals that are too small for the asset. They don't appear in the field, like a key that is refused. */
function withinDecimals(value: string, type?: AmountValueType): string {
  const [whole = '', fraction] = value.split('.');
  if (fraction === undefined) return value;
  let kept = `${whole}.${fraction.slice(0, decimalsOf(type))}`;
  while (type === AmountValueType.IOU && digitsOf(kept) > TOKEN_DIGITS && !kept.endsWith('.')) kept = kept.slice(0, -1);
  return kept;
}
