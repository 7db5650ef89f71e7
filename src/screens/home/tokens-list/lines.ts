/**
 * Which of an account's trust lines are listed, and in which order.
 */
import { isIn } from '#/base/search';
import { NormalizeCurrencyCode } from '#/ledger/model/monetary';
import type { TrustLine } from '#/storage/models/trust-line';

/** A text and the switches never act together. */
export interface Filters {
  text?: string;
  favorite?: boolean;
  hideZero?: boolean;
}

export const isActive = ({ text, favorite, hideZero }: Filters): boolean => Boolean(text || favorite || hideZero);

export function getFilteredList(lines: TrustLine[], { text = '', favorite, hideZero }: Filters): TrustLine[] {
  const isFound = ({ currency }: TrustLine) =>
    isIn([currency?.name, currency?.issuerName, NormalizeCurrencyCode(currency?.currencyCode)], text);
  return lines.filter(
    (line) =>
      (!text.trim() || isFound(line)) && (!hideZero || Number(line.balance) !== 0) && (!favorite || line.favorite),
  );
}

/** Those whose ids aren't in the list come first: they have just arrived. */
export function arrange(lines: TrustLine[], ids: string[]): TrustLine[] {
  const places = new Map(ids.map((id, place) => [id, place]));
  const placeOf = ({ id }: TrustLine) => places.get(id) ?? -1;
  return lines.toSorted((one, other) => placeOf(one) - placeOf(other));
}
