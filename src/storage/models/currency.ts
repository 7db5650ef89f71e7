/**
 * An issued currency, shared by every trust line and pool that uses it.
 */
import { StoredObject } from '#/platform/objects';
import { CurrencySchema } from '#/storage/database/schemas/current';

export class Currency extends StoredObject {
  static readonly schema = CurrencySchema.schema;

  /** The issuer, "." and the currency code. */
  declare id: string;
  declare issuer: string;
  declare name?: string;
  declare currencyCode: string;
  declare issuerName?: string;
  declare issuerAvatarUrl?: string;
  declare avatarUrl?: string;
  declare shortlist: boolean;
  declare kipletIdentifier?: string;
  declare registerAt: Date;
  /** When names and pictures were last fetched; the epoch means never. */
  declare updatedAt: Date;
}

/** The token's own, by which those of one issuer are told apart, or else its issuer's. "" without any. */
export const pictureOf = (currency?: Pick<Currency, 'avatarUrl' | 'issuerAvatarUrl'>): string =>
  currency?.avatarUrl || currency?.issuerAvatarUrl || '';
