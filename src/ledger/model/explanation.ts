/**
 * Puts a transaction or ledger object into words, as the account that views it sees it.
 */
import { quoteAlways, readable } from '#/base/foreign-text';
import { Localize, type TranslationKey } from '#/base/localize';
import { longDate } from '#/base/localize/dates';
import type { AmountValue } from './fields';
import { NormalizeCurrencyCode } from './monetary';
import type { BalanceChanges } from './transaction';
import type { AssetTypes, MonetaryStatus, OperationActions } from './types';

export interface Participant {
  /** Callers ignore a participant without an address. */
  address?: string;
  tag?: number;
}

/** An amount that moves or may move, in addition to the balance changes in the metadata. */
export interface Factor extends AmountValue {
  effect: MonetaryStatus;
  /** The direction as the viewer sees it. `undefined` for an amount without a direction. */
  action?: OperationActions;
}

export type AssetDetails =
  | { type: typeof AssetTypes.NFToken; nfTokenId: string }
  | { type: typeof AssetTypes.URIToken; uriTokenId: string; owner: string };

/** Declared as a method, because only then does the explanation of one type also fit where any type is allowed. */
type TextOf<Item> = { text(item: Item, viewer: string): string }['text'];

/**
 * The facts that are special about one type. Only the label is required. `viewer` is the address of the account that
 * views the item.
 */
export interface Explanation<Item> {
  /** A key of the catalogue, or a function that returns the text. */
  label: TranslationKey | TextOf<Item>;
  /** The sentences of the description. `undefined` ones are left out. The default is "This is an X transaction". */
  lines?(item: Item, viewer: string): (string | undefined)[];
  /** The default is `Account` with `SourceTag`. */
  start?(item: Item, viewer: string): Participant | undefined;
  end?(item: Item, viewer: string): Participant | undefined;
  through?(item: Item, viewer: string): Participant | undefined;
  /** Shown while the viewer's balance hasn't changed. The amounts of a failed transaction lose their direction. */
  factor?(item: Item, viewer: string): (Factor | undefined)[];
  assets?(item: Item, viewer: string): AssetDetails[];
}

/** The members that every transaction and ledger object has. */
export interface Explainable {
  readonly Type: string;
  readonly Account?: string;
  readonly SourceTag?: number;
  /** Ledger objects don't have this function, because they change no balance. */
  BalanceChange?(address: string): BalanceChanges;
  readonly TransactionResult?: { success: boolean; code?: string };
}

/** `true` if the ledger only took the fee. `false` for ledger objects, and for a transaction without a result. */
export const hasFailed = ({ TransactionResult }: Pick<Explainable, 'TransactionResult'>): boolean =>
  TransactionResult?.code !== undefined && !TransactionResult.success;

export class Explainer<Item extends Explainable = Explainable> {
  constructor(
    readonly item: Item,
    readonly account: { address: string },
    private readonly explanation: Explanation<Item>,
  ) {}

  getEventsLabel(): string {
    const { label } = this.explanation;
    return typeof label === 'function' ? label(this.item, this.account.address) : Localize.t(label);
  }

  generateDescription(): string {
    const lines = this.explanation.lines?.(this.item, this.account.address);
    return (lines ?? [`This is an ${this.item.Type} transaction`]).filter(Boolean).join('\n');
  }

  getParticipants(): { start?: Participant; through?: Participant; end?: Participant } {
    const { item, explanation } = this;
    const { address } = this.account;
    return {
      start: explanation.start ? explanation.start(item, address) : { address: item.Account, tag: item.SourceTag },
      through: explanation.through?.(item, address),
      end: explanation.end?.(item, address),
    };
  }

  getMonetaryDetails(): { mutate: BalanceChanges; factor?: Factor[] } {
    const { item } = this;
    const { address } = this.account;
    const factors = this.explanation.factor?.(item, address).filter((factor) => factor !== undefined);
    return {
      mutate: item.BalanceChange?.(address) ?? { DEC: [], INC: [] },
      // After a failure, nobody has received or paid anything.
      factor: hasFailed(item) ? factors?.map(({ action, ...amount }) => amount) : factors,
    };
  }

  getAssetDetails(): AssetDetails[] {
    return this.explanation.assets?.(this.item, this.account.address) ?? [];
  }
}

/** A text that is ready to stand in a sentence, so it gets no quotation marks. */
export interface Words {
  words: string;
}

/** The values for the places of a sentence. */
export type Values = Record<string, string | number | Words | undefined>;

/** The longest name of a token, in letters: a code of 20, which may stand in quotation marks. */
const LONGEST_NAME = 22;

/**
 * Matches a blank, or a letter of another script, because many scripts need no blanks. The app itself has added the "LP "
 * before the name of a pool share.
 */
const mayBeWords = /(?<!^LP)\s|(?![A-Za-z])\p{L}/u;

/**
 * Prepares a text by strangers for a sentence. Only names of tokens contain blanks or letters of other scripts. They
 * get quotation marks, because they could look like a part of the sentence otherwise.
 */
function withinSentence(text: string): string {
  const shown = readable(text);
  if (!mayBeWords.test(shown)) return shown;
  return (text.length <= LONGEST_NAME && quoteAlways(text)) || '…';
}

/** Prepares an amount or a rate, which gets the user's own separators and keeps all decimals. Tags and ids don't. */
export const quantity = (value: string | number | undefined): Words | undefined =>
  value === undefined ? undefined : { words: Localize.formatNumber(value, 0, false) };

/** Prepares an amount with its currency. Some sentences call the number "amount", others "value". */
export function amountWords(amount: AmountValue | undefined) {
  const value = quantity(amount?.value);
  // The only name of a multi-purpose token is its id.
  return { amount: value, value, currency: amount?.mpt_issuance_id ?? NormalizeCurrencyCode(amount?.currency) };
}

/** Prepares a text that the app has put together, such as a list or a date. It gets no quotation marks. */
export const phrase = (text: string | undefined): Words | undefined =>
  text === undefined ? undefined : { words: readable(text) };

/**
 * Returns a sentence of the catalogue, or `undefined` when one of its values is missing. 0 is a value. A plain text
 * among the values counts as written by a stranger: if it could be words of its own, it gets quotation marks, so that it
 * can't look like a part of the sentence.
 */
export function line(key: TranslationKey, values: Values = {}): string | undefined {
  if (Object.values(values).includes(undefined)) return undefined;
  const write = (value: Values[string]) => {
    if (typeof value === 'object') return value.words;
    return typeof value === 'string' ? withinSentence(value) : value;
  };
  return Localize.t(key, Object.fromEntries(Object.entries(values).map(([name, value]) => [name, write(value)])));
}

export const dateWords = (date: string | undefined): Words | undefined => phrase(date && longDate(date));

/**
 * Returns the direction of an amount for the viewer: the payer loses it, and the payee gains it. If one side is
 * `undefined`, anybody can take it, so it may be the viewer. For others there is no direction.
 */
export function direction(viewer: string, sides: { payer?: string; payee?: string }): OperationActions | undefined {
  if (viewer === sides.payee) return 'INC';
  if (viewer === sides.payer) return 'DEC';
  if (!sides.payer) return 'DEC';
  return sides.payee ? undefined : 'INC';
}

/** Returns `undefined` when there is no amount. */
export function factor(
  amount: AmountValue | undefined,
  effect: MonetaryStatus,
  action?: OperationActions,
): Factor | undefined {
  return amount && { ...amount, effect, ...(action && { action }) };
}

/** The factor for an amount that goes from an item's account to its destination. */
export const transfer = (
  { Account: payer, Destination: payee }: { Account?: string; Destination?: string },
  amount: AmountValue | undefined,
  effect: MonetaryStatus,
  viewer: string,
): [Factor | undefined] => [factor(amount, effect, direction(viewer, { payer, payee }))];
