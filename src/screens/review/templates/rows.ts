/**
 * What people read of a transaction before they sign it, as plain data: captions and values. What a transaction doesn't
 * carry has no row.
 */
import { readable } from '#/base/foreign-text';
import { Localize, type TranslationKey } from '#/base/localize';
import { dayjs } from '#/base/localize/dates';
import { isValidXAddress, xAddressToClassicAddress } from '#/ledger/codec/address';
import type { AmountValue, Asset } from '#/ledger/model/fields';
import { NormalizeCurrencyCode } from '#/ledger/model/monetary';
import type { URIToken } from '#/ledger/model/objects/uri-token';

/** The second and later rows of a list have no caption. */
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
  /** Exact, as decimal text. */
  value: string;
  /** As it is shown. */
  currency: string;
  /** Anybody can issue a token under any name. */
  issuer?: string;
  /** The id of a multi-purpose token, which has no other name. */
  token?: string;
  isDanger?: boolean;
}

export interface TextRow extends Captioned {
  kind: 'text';
  text: string;
  isDanger?: boolean;
  isLarge?: boolean;
  /** What is said once the text was copied. Without it there is no button. */
  copied?: string;
}

/** A notice has no caption. */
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
  /** The price stands in the offer alone: nobody may accept it unseen. */
  mustBeSeen?: boolean;
}

export type Row =
  | AccountRow
  | AmountRow
  | TextRow
  | NoticeRow
  | (Captioned & { kind: 'asset'; asset: Asset })
  | (Captioned & { kind: 'nft'; id: string })
  | (Captioned & { kind: 'uriToken'; id?: string; object?: URIToken; warnsOfBurning?: boolean })
  | OfferRow
  | (Captioned & { kind: 'chips'; texts: string[] })
  /** Whatever has no better form, as the ledger writes it. */
  | (Captioned & { kind: 'json'; value: unknown })
  /** What belongs together, in a box. */
  | (Captioned & { kind: 'box'; rows: Row[] })
  /** What hooks will do, told by a page of the maker. */
  | (Captioned & { kind: 'hooks' });

export type Rows = (Row | undefined)[];

export const shown = (rows: Rows): Row[] => rows.filter((row) => row !== undefined);

/**
 * Rows under the names of the members that they tell, in the order in which people read them. A member that is signed and
 * has no row here gets one by itself: it can't be forgotten.
 */
export type Told<Item> = { readonly [Name in keyof Item | 'notice']?: Row | Rows };
export type RowsByMember = Readonly<Record<string, Row | Rows | undefined>>;

export const rowsOf = (told: RowsByMember): Rows => Object.values(told).flat();

/** An account tells its tag, too. */
export const membersOf = (told: RowsByMember): string[] =>
  Object.entries(told).flatMap(([name, rows]) => {
    const [first] = shown([rows].flat());
    if (!first) return [];
    return first.kind === 'account' && first.tag !== undefined ? [name, `${name}Tag`] : [name];
  });

export const currencyName = (code: string | undefined): string => NormalizeCurrencyCode(code);

/** The longer form of an address, which has its tag inside, is shown in the form that people can compare. */
export function account(caption: TranslationKey, address?: string, tag?: number): Row | undefined {
  if (!address) return undefined;
  if (isValidXAddress(address)) {
    const plain = xAddressToClassicAddress(address);
    return account(caption, plain.classicAddress, plain.tag === false ? tag : plain.tag);
  }
  return { kind: 'account', caption: Localize.t(caption), address, ...(tag !== undefined && { tag }) };
}

export const amount = (caption: TranslationKey, of?: AmountValue): AmountRow | undefined =>
  of && {
    kind: 'amount',
    caption: Localize.t(caption),
    value: of.value,
    currency: currencyName(of.currency),
    ...(of.issuer && { issuer: of.issuer }),
    ...(of.mpt_issuance_id && { token: of.mpt_issuance_id }),
  };

export const asset = (caption: TranslationKey, of?: Asset): Row | undefined =>
  of && { kind: 'asset', caption: Localize.t(caption), asset: of };

/** 0 is a value; an empty text says so. */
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

export const percent = (caption: TranslationKey, value?: number) =>
  text(caption, value === undefined ? undefined : `${Localize.formatNumber(value)}%`);

/** ISO 8601 text, or milliseconds since 1970. */
export const date = (caption: TranslationKey, value?: string | number) =>
  text(caption, value === undefined ? undefined : dayjs(value).format('lll'));

export const notice = (type: NoticeRow['type'], message: string): Row => ({ kind: 'notice', type, text: message });

/** Gives the caption to the first row of a list. */
export const list = (caption: TranslationKey, rows: Rows = []): Row[] =>
  shown(rows).map((row, index) => ({ ...row, caption: index === 0 ? Localize.t(caption) : undefined }) as Row);

export const listOrEmpty = (caption: TranslationKey, rows?: Rows): Rows =>
  rows?.length ? list(caption, rows) : [text(caption, '')];

/** An account heads its box: what follows says why it is there. */
export const box = (rows: Rows): Row => ({
  kind: 'box',
  rows: shown(rows).map((row) => (row.kind === 'account' ? { ...row, caption: undefined } : row)),
});

/** Names and values of a list of parameters. */
export const chips = (texts: (string | undefined)[]): Row => ({
  kind: 'chips',
  texts: texts.flatMap((each) => (each === undefined ? [] : [readable(`${each}`)])),
});

/** Nobody may sign it without having seen this. */
export function required(field: string, row: Row | undefined): Row {
  if (row) return row;
  throw new Error(Localize.t('global.fieldIsRequired', { field }));
}
