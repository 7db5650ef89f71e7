/**
 * Finds events by what people remember of them: an address or the end of one, a tag, an amount, a currency, or a hash.
 */
import { findRoughly } from '#/base/fuzzy-search';
import { Localize } from '#/base/localize';
import { isInIdentifier } from '#/base/search';
import { inLatinNumerals, readingsOf } from '#/base/written-number';
import type { AmountValue } from '#/ledger/model/fields';
import { NormalizeCurrencyCode } from '#/ledger/model/monetary';
import { BigNumber } from '#/platform/decimal';
import type { Payload } from '#/services/payload/payload';
import type { LedgerEvent } from './view-event';

/** Members that a type of event doesn't have are `undefined`. */
type Searched = LedgerEvent & {
  Account?: string;
  SourceTag?: number;
  Destination?: string;
  DestinationTag?: number;
  Amount?: AmountValue;
  Currency?: string;
  Issuer?: string;
  Owner?: string;
  NFTokenID?: string;
  hash?: string;
};

interface Clues {
  words: string[];
  identifiers: string[];
}

const SHORTEST_SEARCH = 2;

/** Accepts one wrong letter in ten. */
const nearlyExact = { threshold: 0.1, ignoreLocation: true };

const cluesOf = new WeakMap<LedgerEvent, Clues>();

/** Reads each event only once. Otherwise the search would be too slow for people who type in a long history. */
function readClues(item: LedgerEvent): Clues {
  const known = cluesOf.get(item);
  if (known) return known;
  const {
    Account,
    SourceTag,
    Destination,
    DestinationTag,
    Amount,
    Currency,
    Issuer,
    Owner,
    NFTokenID,
    hash,
  }: Searched = item;
  const codes = [Amount?.currency, Currency].map(NormalizeCurrencyCode);
  const values = [Account, SourceTag, Destination, DestinationTag, Amount?.value, ...codes, Issuer, Owner];
  const clues = {
    words: values.filter((value) => value !== undefined && value !== '').map(String),
    identifiers: [hash, NFTokenID].filter((id) => id !== undefined),
  };
  cluesOf.set(item, clues);
  return clues;
}

export function searchEvents<Item extends LedgerEvent>(items: Item[], typed: string): Item[] {
  const text = typed.trim();
  // Almost every event contains a given letter.
  if (text.length < SHORTEST_SEARCH) return [];
  // Many events share the same few accounts and currencies, so each of these is only compared once.
  const words = [...new Set(items.flatMap((item) => readClues(item).words))];
  // People see amounts in their own number format, and type them in the same way.
  const separator = Localize.getSettings()?.separator === ',' ? ',' : '.';
  const readings = readingsOf(text, separator);
  // The number in "007" is 7. As a part of other numbers, it would be in almost every event.
  const hasExtraZeros = /^0\d/.test(inLatinNumerals(text, separator));
  const wanted = new Set([text, ...(hasExtraZeros ? [] : readings)]);
  const found = new Set([...wanted].flatMap((part) => findRoughly(words, part, (word) => [word], nearlyExact)));
  const [number, other] = readings;
  // Events have the shortest form of a number, such as 12.5 for "12.50".
  if (number !== undefined && other === undefined) found.add(new BigNumber(number).toFixed());
  return items.filter((item) => {
    const clues = readClues(item);
    return clues.words.some((word) => found.has(word)) || clues.identifiers.some((id) => isInIdentifier(id, text));
  });
}

export const searchRequests = (requests: Payload[], text: string): Payload[] =>
  findRoughly(requests, text, ({ application }) => [application?.name]);
