/**
 * The two forms of an amount in a field: as it is shown, with the decimal separator of the user, and as its owner has it,
 * always with a point. Both stay texts from the first key to the signature, so no digit is ever rounded.
 */
import { DROPS_PER_UNIT } from '#/base/drops';
import { Localize } from '#/base/localize';
import { inLatinNumerals, LONGEST_NUMBER, readingsOf } from '#/base/written-number';
import { Amount } from '#/ledger/codec/types/amount';
import { TOKEN_DIGITS } from '#/ledger/model/monetary';
import { BigNumber } from '#/platform/decimal';

export const AmountValueType = {
  /** The network's own asset, counted in millionths. */
  Native: 'Native',
  /** A token of an issuer. */
  IOU: 'IOU',
} as const;
export type AmountValueType = (typeof AmountValueType)[keyof typeof AmountValueType];

/** What somebody is writing. */
export interface Draft {
  shown: string;
  /** The same with the sign that was typed in place of the separator, as long as that may turn out to group digits. */
  typed: string;
  /** For the owner: empty as long as the text is no amount, or may be two. */
  value: string;
  /** What is wrong with it. */
  refusal?: string;
}

const decimalsOf = (type?: AmountValueType): number => (type === AmountValueType.IOU ? 8 : 6);

const decimalSeparator = () => (Localize.getSettings()?.separator === ',' ? ',' : '.');

const withSeparator = (value: string): string => value.replace('.', decimalSeparator());

/** Everything that the owner has: nobody signs a digit that the field doesn't show. */
export function format(value: string | undefined): string {
  const isShort = /^[+-]?\d+(\.\d*)?e[+-]?\d+$/i.test(value ?? '');
  return withSeparator(isShort ? new BigNumber(value ?? '').toFixed() : (value ?? ''));
}

/** What browsers tell of a change. Phones tell only the text. */
export interface Change {
  text: string;
  inputType?: string;
  /** What came in. Of a composition it is all that has been put together so far. */
  data?: string | null;
}

/** Whether all of the text came in at once. From a paste, somebody else may have written it, in their format. */
export function isGiven({ text, inputType, data }: Change, before: string): boolean {
  const isKnown = typeof data === 'string' && inputType !== 'insertCompositionText';
  if (isKnown) return data.trim() === text.trim();
  const standsAround = (_: string, caret: number) =>
    text.startsWith(before.slice(0, caret)) && text.endsWith(before.slice(caret));
  // What was there before is still there: something has come in between.
  const isAddition = before !== '' && [...before, ''].some(standsAround);
  return text.length - before.length > 1 && !isAddition;
}

/** Reads the whole text anew after each change. One that came in at once has no draft before it. */
export function afterTyping(text: string, before?: Draft, type?: AmountValueType, fractional = true): Draft {
  if (text.length > LONGEST_NUMBER) return unreadable(text);
  const separator = decimalSeparator();
  const written = inLatinNumerals(withTypedSign(withoutGroups(text, before), before), separator).trimStart();
  // Of an amount whose first digit gives way to another, zeros may be left in front: they stay until that has come.
  const isChanged = before !== undefined && before.shown !== '' && before.shown !== '0';
  const typed = isChanged ? written : written.replace(/^0+(?=\d)/, '').replace(/^(?=[.,])/, '0');
  if (typed === '') return { shown: '', typed, value: '' };

  const refuse = (refusal: string): Draft => ({ shown: typed, typed, value: '', refusal });
  const [reading, other] = readingsOf(typed, separator, before !== undefined);
  if (reading === undefined) return unreadable(typed);
  if (other !== undefined) {
    const [first, second] = [reading, other].map(withSeparator);
    return refuse(Localize.t('global.amountCanBeReadInTwoWays', { amount: typed, first, second }));
  }
  if (!fractional && reading.includes('.')) return refuse(Localize.t('global.amountMustBeWhole'));
  const value = withinDecimals(reading, type);
  if (!fits(value, type, fractional)) return unreadable(typed);
  // As it stands there: a digit may be missing before the sign, and zeros may wait for one.
  const zeros = typed.slice(0, typed.search(/[^0]|$/));
  const sign = /^[.,]/.exec(typed)?.[0] ?? separator;
  const shown = value.replace(/^0*/, zeros).replace('.', sign);
  // Groups may go on, and a comma may turn out to begin one. Groups of another format would fit no key.
  if (!value.includes('.')) {
    const whole = typed.includes(separator) ? shown : typed;
    return { shown: whole, typed: whole, value };
  }
  return { shown, typed: /^\d{1,3}[.,]\d{0,2}$/.test(typed) ? typed : shown, value };
}

/** Letters by which people know a text again. All of a long one would be too small to be seen. */
const RECOGNISABLE = 30;

function unreadable(text: string): Draft {
  const shown = text.length > RECOGNISABLE ? `${text.slice(0, RECOGNISABLE)}…` : text;
  return { shown, typed: shown, value: '', refusal: Localize.t('global.amountCannotBeRead', { amount: shown }) };
}

/**
 * A whole number stays one, whatever is deleted or added inside its groups: the sign that is left over between two of them
 * would part decimals.
 */
function withoutGroups(text: string, before?: Draft): string {
  if (!before || before.value.includes('.') || !/\D\d{3}$/.test(before.shown)) return text;
  const signsIn = (written: string) => written.replace(/\d/g, '');
  const hasNoNewSign = before.value !== '' && signsIn(before.shown).startsWith(signsIn(text));
  return hasNoNewSign ? text.replace(/\D/g, '') : text;
}

/** The effect of a key on what is shown, brought to what was typed. Several letters at once are a new text. */
function withTypedSign(text: string, before?: Draft): string {
  const at = before?.shown.search(/[.,]/) ?? -1;
  if (!before || at < 0 || Math.abs(text.length - before.shown.length) !== 1) return text;
  if (text.slice(0, at + 1) !== before.shown.slice(0, at + 1)) return text;
  return `${text.slice(0, at)}${before.typed.charAt(at)}${text.slice(at + 1)}`;
}

/** Whether the ledger has room for so much. */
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

/** Decimals that the asset can't hold are refused as keys are: they don't appear. */
function withinDecimals(value: string, type?: AmountValueType): string {
  const [whole = '', fraction] = value.split('.');
  if (fraction === undefined) return value;
  let kept = `${whole}.${fraction.slice(0, decimalsOf(type))}`;
  while (type === AmountValueType.IOU && digitsOf(kept) > TOKEN_DIGITS && !kept.endsWith('.')) kept = kept.slice(0, -1);
  return kept;
}
