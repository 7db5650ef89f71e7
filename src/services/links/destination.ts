/**
 * Reads the recipient, the tag and the amount from an address and the text around it. If the text contradicts itself,
 * or if its tag or amount is invalid, nobody can be paid: money that is sent with a wrong tag is lost.
 */

import { highestDestinationTag } from '#/base/strings';
import { inLatinDigits } from '#/base/written-number';
import { isValidClassicAddress, isValidXAddress } from '#/ledger/codec/address';
import { NormalizeDestination } from '#/ledger/model/identifiers';
import { tokenCode } from './token-code';
import { readAmount } from './written-amount';
import { readWrittenTag } from './written-tag';

export interface Destination {
  /** A classic address. */
  to: string;
  /** 0 is a valid tag. */
  tag?: number;
  /**
   * Set instead of `tag` if a number may be the tag but isn't marked as one. It is "" if there are several. The user
   * has to decide.
   */
  doubtfulTag?: string;
  /** The X-address, if the text has one. */
  xAddress?: string;
  invoiceid?: string;
  /** A decimal text above 0. Without `currency`, it is in the native asset. */
  amount?: string;
  currency?: string;
  issuer?: string;
  /** The key of a network. */
  network?: string;
}

/** Why a recipient can't be paid as the text says. */
export interface Refusal {
  /** `true` if a tag is invalid, or if there are several. */
  hasInvalidTag?: boolean;
  /** The invalid amount, if that is the reason. */
  amount?: string;
}

const addressRun = /[rX][1-9A-HJ-NP-Za-km-z]{23,50}/g;

const isAddress = (text: string) => isValidClassicAddress(text) || isValidXAddress(text);

/** Finds the addresses in a text whose checksum is correct. */
export const findAddresses = (text: string): string[] => text.match(addressRun)?.filter(isAddress) ?? [];

/** Some write the tag in these parameters, others the number of an order. */
const mayBeTag = /^(?!source|sender|from).*(tag|memo|extraid|paymentid)/;

/** Reads a valid address with its parameters. `text` is the text around it, because people write the tag there. */
export function readDestination(address: string, params: URLSearchParams, text: string): Destination | Refusal {
  const { to, tag: ownTag, xAddress } = NormalizeDestination({ to: address });
  const [before = '', ...behind] = text.replace(addressRun, (run) => (isAddress(run) ? '\0' : run)).split('\0');
  const inQuery = valuesOf(params, 'tag', 'dt', 'dtag', 'desttag', 'destinationtag').map(withoutWords).filter(Boolean);
  const given = ownTag === undefined ? inQuery : [String(ownTag), ...inQuery];
  const isInDoubt = given.length === 1 && given.some((tag) => /^\s*(\d+\p{P}?\s|\s[^\d\s]).*\d/u.test(tag));
  const written = readWrittenTag(before, behind.join('\n'), given);
  const tag = isInDoubt ? undefined : oneTag(written.tags);
  const [, memo] = [...params].find(([name, value]) => mayBeTag.test(name) && /^\s*\d+\s*$/.test(value)) ?? [];
  const doubtfulTag = isInDoubt ? '' : (memo?.trim() ?? written.doubtfulTag);
  if (tag === 'contradiction') return { hasInvalidTag: true };
  const { isInvalid, ...price } = readPrice(params);
  if (isInvalid) return { amount: price.amount };

  const invoiceid = first(params, 'invoice', 'invoiceid', 'invid', 'inv');
  return {
    to,
    ...(tag !== undefined ? { tag } : doubtfulTag !== undefined && { doubtfulTag }),
    ...(xAddress && { xAddress }),
    ...(invoiceid && /^[0-9a-f]{64}$/i.test(invoiceid) && { invoiceid }),
    ...price,
    ...(params.get('network') && { network: params.get('network')?.toUpperCase() }),
  };
}

function first(params: URLSearchParams, ...names: string[]): string | undefined {
  return names.map((name) => params.get(name)?.trim()).find(Boolean);
}

const valuesOf = (params: URLSearchParams, ...names: string[]) =>
  names.flatMap((name) => params.getAll(name)).filter((value) => value.trim() !== '');

/**
 * Removes words after the tag, or after an empty value: "777, thanks!", " thanks!". With another number close to it, the
 * tag is in doubt: "5 or 6".
 */
const withoutWords = (tag: string) =>
  inLatinDigits(tag)
    .replace(/^\p{P}?\s\D*$/u, '')
    .replace(/^\s*(\d+)[^\p{L}\p{N}](?!\D{0,8}\d).*$/su, '$1');

/** If the text has several tags, they must all be equal. */
function oneTag(tags: string[]): number | undefined | 'contradiction' {
  const numbers = tags.map((tag) => (/^\s*\d+\s*$/.test(tag) ? Number(tag) : NaN));
  const found = new Set(numbers);
  const [tag] = found;
  if (found.size > 1 || (tag !== undefined && !(tag <= highestDestinationTag))) return 'contradiction';
  return tag;
}

interface Price extends Pick<Destination, 'amount' | 'currency' | 'issuer'> {
  /** `true` if nobody can pay it. `amount` is then set if the amount is invalid, or if its token can't exist. */
  isInvalid?: boolean;
}

function readPrice(params: URLSearchParams): Price {
  const given = first(params, 'amount');
  const [name, issuer] = readCurrency(params);
  const written = readAmount(given ?? '0', name);
  if (!written) return { isInvalid: true, amount: given };
  const code = name && tokenCode(name);
  const hasIssuer = issuer !== undefined;
  if (hasIssuer && name && !code) return { isInvalid: true, amount: [given, name].filter(Boolean).join(' ') };
  if (hasIssuer && !(code && isValidClassicAddress(issuer))) return { isInvalid: true };
  // Without an issuer, this is the native asset of a network, which is written in capitals.
  const currency = hasIssuer ? code : (name ?? written.currency)?.toUpperCase();
  return {
    // An amount of 0 means that people choose it.
    ...(!written.value.isZero() && { amount: written.value.toFixed() }),
    ...(currency && { currency }),
    ...(issuer && { issuer }),
  };
}

/** The issuer may be on either side of the currency: "USD:r…", "USD.r…", "USD/r…" or "r…:USD". */
function readCurrency(params: URLSearchParams): [currency?: string, issuer?: string] {
  const currency = first(params, 'currency', 'currencycode', 'iou');
  const issuer = first(params, 'issuer');
  const halves = currency?.split(/[:./]/) ?? [];
  if (issuer !== undefined || halves.length !== 2) return [currency, issuer];
  const [front = '', back = ''] = halves;
  return isValidClassicAddress(front) ? [back, front] : [front, back];
}
