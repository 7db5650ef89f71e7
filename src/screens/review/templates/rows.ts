/**
 * The rows that people read before they sign a transaction, as plain data. A member that the transaction doesn't have
 * gets no row.
 */
import { readable } from '#/base/foreign-text';
import { Localize, type TranslationKey } from '#/base/localize';
import { FormatDate } from '#/base/localize/dates';
import { isValidXAddress } from '#/ledger/codec/address';
import type { AmountValue, Asset } from '#/ledger/model/fields';
import { NormalizeDestination } from '#/ledger/model/identifiers';
import { NormalizeCurrencyCode } from '#/ledger/model/monetary';
import type { URIToken } from '#/ledger/model/objects/uri-token';
import type { BaseTransaction } from '#/ledger/model/transaction';
import { directionOf } from '#/ledger/model/transactions/moves';

/** Only the first row of a list has a caption. */
interface Captioned {
  caption?: string;
}

interface AccountRow extends Captioned {
  kind: 'account';
  address: string;
  tag?: number;
}

export interface AmountRow extends Captioned {
  kind: 'amount';
  /** Exact decimal text. */
  value: string;
  /** The name of the currency, as people see it. */
  currency: string;
  /** People need to see the issuer, because anybody can issue a token with any name. */
  issuer?: string;
  /** The id of a multi-purpose token, which has no name. */
  token?: string;
  isDanger?: boolean;
}

export interface TextRow extends Captioned {
  kind: 'text';
  text: string;
  isDanger?: boolean;
  isLarge?: boolean;
  /** The message after copying. Without it, there is no copy button. */
  copied?: string;
}

interface NoticeRow {
  kind: 'notice';
  type: 'info' | 'warning' | 'error';
  text: string;
  caption?: undefined;
}

/** An offer that the transaction only names. It is loaded from the ledger. */
export interface OfferRow extends Captioned {
  kind: 'offer';
  type: 'NFTokenOffer' | 'URIToken';
  id: string;
  isOpen: boolean;
  /** The caption of its price, if the transaction pays or receives that. */
  direction?: TranslationKey;
  /**
   * `true` if the transaction accepts the offer. Only the offer contains the price, so people must see it before they
   * sign.
   */
  mustBeSeen?: boolean;
}

export type TemplateRow =
  | AccountRow
  | AmountRow
  | TextRow
  | NoticeRow
  | (Captioned & { kind: 'asset'; asset: Asset })
  | (Captioned & { kind: 'nft'; id: string })
  | (Captioned & { kind: 'uriToken'; id?: string; object?: URIToken; warnsOfBurning?: boolean })
  | OfferRow
  | (Captioned & { kind: 'chips'; texts: string[] })
  /** A value for which there is no better form. It is shown as the ledger writes it. */
  | (Captioned & { kind: 'json'; value: unknown })
  /** Rows that belong together, in one box. */
  | (Captioned & { kind: 'box'; rows: TemplateRow[] })
  /** An explanation of what hooks will do, on a web page of the app's maker. */
  | (Captioned & { kind: 'hooks' });

export type Rows = (TemplateRow | undefined)[];

export const shown = (rows: Rows): TemplateRow[] => rows.filter((row) => row !== undefined);

/**
 * Rows under the names of the members that they show, in the order in which people read them. If a row for a signed
 * member is missing here, `UntoldMembers` shows the member.
 */
export type Told<Item> = { readonly [Name in keyof Item | 'notice']?: TemplateRow | Rows };
export type RowsByMember = Readonly<Record<string, TemplateRow | Rows | undefined>>;

export const rowsOf = (told: RowsByMember): Rows => Object.values(told).flat();

/** The row of an account also shows the account's tag, so it counts for both members. */
export const membersOf = (told: RowsByMember): string[] =>
  Object.entries(told).flatMap(([name, rows]) => {
    const [first] = shown([rows].flat());
    if (!first) return [];
    return first.kind === 'account' && first.tag !== undefined ? [name, `${name}Tag`] : [name];
  });

export const currencyName = (code: string | undefined): string => NormalizeCurrencyCode(code);

/** An X-address contains a tag. It is split into the usual address and the tag, because people can compare those. */
export function account(caption: TranslationKey, address?: string, tag?: number): TemplateRow | undefined {
  if (!address) return undefined;
  if (isValidXAddress(address)) {
    const plain = NormalizeDestination({ to: address, tag });
    return account(caption, plain.to, plain.tag);
  }
  return { kind: 'account', caption: Localize.t(caption), address, ...(tag !== undefined && { tag }) };
}

/** `shownIssuer` is an issuer that people see above this row already. It isn't repeated. */
export const amount = (caption: TranslationKey, of?: AmountValue, shownIssuer?: string): AmountRow | undefined =>
  of && {
    kind: 'amount',
    caption: Localize.t(caption),
    value: of.value,
    currency: currencyName(of.currency),
    ...(of.issuer && of.issuer !== shownIssuer && { issuer: of.issuer }),
    ...(of.mpt_issuance_id && { token: of.mpt_issuance_id }),
  };

/** The price of something. The caption says whether the sender of `item` pays or receives it, if the type doesn't. */
export const price = (item: BaseTransaction, of?: AmountValue): AmountRow | undefined =>
  amount(directionOf(item) ?? 'global.amount', of);

export const asset = (caption: TranslationKey, of?: Asset): TemplateRow | undefined =>
  of && { kind: 'asset', caption: Localize.t(caption), asset: of };

/** 0 gets a row like any other value. For an empty text, the row says that it is empty. */
export function text(
  caption: TranslationKey,
  value: string | number | undefined,
  details: Pick<TextRow, 'isDanger' | 'isLarge' | 'copied'> = {},
): TextRow | undefined {
  if (value === undefined) return undefined;
  const row = { kind: 'text', caption: Localize.t(caption) } as const;
  const shown = readable(`${value}`);
  return shown.trim() === '' ? { ...row, text: Localize.t('global.empty') } : { ...row, text: shown, ...details };
}

/** For a member that deletes something when it is missing. Without a row, people wouldn't notice that. */
export const textOrEmpty = (caption: TranslationKey, value: string | number | undefined) => text(caption, value ?? '');

export const percent = (caption: TranslationKey, value?: number) =>
  text(caption, value === undefined ? undefined : `${Localize.formatNumber(value)}%`);

/** `value` is ISO 8601 text. */
export const date = (caption: TranslationKey, value?: string) =>
  text(caption, value === undefined ? undefined : FormatDate(value));

export const notice = (type: NoticeRow['type'], message: string): TemplateRow => ({
  kind: 'notice',
  type,
  text: message,
});

export const cannotBeUndone = (): TemplateRow => notice('warning', Localize.t('payload.cannotBeUndone'));

/** Only the first row gets the caption. */
export const list = (caption: TranslationKey, rows: Rows = []): TemplateRow[] =>
  shown(rows).map((row, index) => ({ ...row, caption: index === 0 ? Localize.t(caption) : undefined }) as TemplateRow);

export const listOrEmpty = (caption: TranslationKey, rows?: Rows): Rows =>
  rows?.length ? list(caption, rows) : [text(caption, '')];

/** An account is the heading of its box, so it needs no caption. */
export const box = (rows: Rows): TemplateRow => ({
  kind: 'box',
  rows: shown(rows).map((row) => (row.kind === 'account' ? { ...row, caption: undefined } : row)),
});

/** Shows the name and the value of a parameter. */
export const chips = (texts: (string | undefined)[]): TemplateRow => ({
  kind: 'chips',
  texts: texts.flatMap((each) => (each === undefined ? [] : [readable(`${each}`)])),
});

/** Throws if there is no row, because nobody may sign the transaction without seeing this member. */
export function required(field: string, row: TemplateRow | undefined): TemplateRow {
  if (row) return row;
  throw new Error(Localize.t('global.fieldIsRequired', { field }));
}
