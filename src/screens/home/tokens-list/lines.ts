/**
 * Chooses and sorts the trust lines for the list of tokens.
 */
import { findAssets } from '#/screens/overlays/select-currency/find-assets';
import type { TrustLine } from '#/storage/models/trust-line';

/** The text and the switches are never used together. */
export interface Filters {
  text?: string;
  favorite?: boolean;
  hideZero?: boolean;
}

export const isActive = ({ text, favorite, hideZero }: Filters): boolean => Boolean(text || favorite || hideZero);

export const getFilteredList = (lines: TrustLine[], { text = '', favorite, hideZero }: Filters): TrustLine[] =>
  findAssets(lines, text).filter((line) => (!hideZero || Number(line.balance) !== 0) && (!favorite || line.favorite));

/** Sorts the lines by the order of `ids`. Lines that aren't in `ids` have just arrived, and come first. */
export function arrange(lines: TrustLine[], ids: string[]): TrustLine[] {
  const places = new Map(ids.map((id, place) => [id, place]));
  const placeOf = ({ id }: TrustLine) => places.get(id) ?? -1;
  return lines.toSorted((one, other) => placeOf(one) - placeOf(other));
}
