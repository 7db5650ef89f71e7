/**
 * An issued currency. All its trust lines and pools share this record.
 */
import { StoredObject } from '#/platform/objects';
import { CurrencySchema } from '#/storage/database/schemas/current';

export class Currency extends StoredObject {
  static readonly schema = CurrencySchema.schema;

  /** Consists of the issuer, "." and the currency code. */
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
  /** When names and pictures were last loaded. The year 1970 means never. */
  declare updatedAt: Date;
}

/** Identifies a token. Unlike the record of a trust line, it stays valid when the line is gone. */
export interface TokenId {
  /** The code in the ledger's form. */
  currency: string;
  issuer: string;
}

/**
 * Returns the picture of the token's issuer, by which people recognise whom they trust. If there is none, this is the
 * token's own picture, or an empty text.
 */
export const pictureOf = (currency?: Pick<Currency, 'avatarUrl' | 'issuerAvatarUrl'>): string =>
  currency?.issuerAvatarUrl || currency?.avatarUrl || '';
