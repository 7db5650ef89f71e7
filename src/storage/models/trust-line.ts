/**
 * A trust line of an account on one network, and how its token is shown.
 */
import { IMITATION } from '#/base/foreign-text';
import { Texts } from '#/base/localize/texts';
import { Truncate } from '#/base/strings';
import { type Collection, StoredObject } from '#/platform/objects';
import { TrustLineSchema } from '#/storage/database/schemas/current';
import { AmmPairRepository } from '#/storage/repositories/amm-pair-repository';
import type { AccountDetails } from './account-details';
import type { AMMPair } from './amm-pair';
import type { Currency, TokenId } from './currency';

/** The first byte of a code that belongs to the shares of a pool. */
const POOL_TOKEN = '03';

export const isPoolToken = (currencyCode: string): boolean => currencyCode.startsWith(POOL_TOKEN);

/**
 * Converts a currency code to its readable form. That depends on the present network, so another module sets this
 * function.
 */
let shownCode = (code: string): string => code;
/** Does the same for a name from the backend. */
let shownName = shownCode;

export function showCurrenciesWith(formatCode: (code: string) => string, formatName = formatCode): void {
  shownCode = formatCode;
  shownName = formatName;
}

export class TrustLine extends StoredObject {
  static readonly schema = TrustLineSchema.schema;

  /**
   * Consists of the id of the account's data on the network, ".", the id of the currency and "}". In earlier releases,
   * it didn't contain the network.
   */
  declare id: string;
  declare currency?: Currency;
  /** Amounts are decimal texts. */
  declare balance: string;
  declare no_ripple: boolean;
  declare no_ripple_peer: boolean;
  declare limit: string;
  declare limit_peer: string;
  declare quality_in: number;
  declare quality_out: number;
  declare authorized: boolean;
  declare peer_authorized: boolean;
  declare freeze: boolean;
  declare freeze_peer: boolean;
  /** `true` if this is what the account itself has issued, and no trust line of the ledger. */
  declare obligation: boolean;
  declare order: number;
  declare favorite: boolean;
  declare readonly owners: Collection<AccountDetails>;
  declare registerAt: Date;
  declare updatedAt: Date;

  isLiquidityPoolToken(): boolean {
    return isPoolToken(this.currency?.currencyCode ?? '');
  }

  /**
   * The pool behind the token. All its holders share this record, although it links to a trust line of only one of
   * them.
   */
  private getPool(): AMMPair | undefined {
    return this.currency && this.isLiquidityPoolToken()
      ? AmmPairRepository.findOne({ id: this.currency.id })
      : undefined;
  }

  /** Returns the pictures of the two assets in a pool. For the native asset, it is the code. */
  getLpAssetPair(): [string, string] {
    const [first, second, ...more] = this.getPool()?.pairs ?? [];
    if (!first || !second || more.length > 0) return ['', ''];
    return [pictureInPair(first), pictureInPair(second)];
  }

  /** The name under which the token is shown. */
  getFormattedCurrency(): string {
    const { name, currencyCode = '' } = this.currency ?? {};
    const codes = this.getPool()?.pairs.map((asset) =>
      typeof asset === 'string' ? asset : shownCode(asset.currencyCode),
    );
    return (name && shownName(name)) || codes?.join(' / ') || shownCode(currencyCode);
  }

  getFormattedIssuer(owner?: string, maxLength = 11): string {
    const { issuer = '', issuerName, currencyCode = '' } = this.currency ?? {};
    if (owner && owner === issuer) return Texts.t('home.selfIssued');
    // If one name imitates the native asset, the other one can't be trusted either.
    const isImitation = this.getFormattedCurrency().startsWith(IMITATION);
    if (!issuerName || isImitation) return Truncate(issuer, maxLength);
    return `${Truncate(shownName(issuerName), maxLength)} ${Truncate(shownCode(currencyCode), 11)}`;
  }
}

export const tokenOfLine = ({ currency }: Pick<TrustLine, 'currency'>): TokenId => ({
  issuer: currency?.issuer ?? '',
  currency: currency?.currencyCode ?? '',
});

/** The token's own picture comes first, because both tokens of a pool may have the same issuer. */
const pictureInPair = (asset: string | Currency): string =>
  typeof asset === 'string' ? asset : asset.avatarUrl || asset.issuerAvatarUrl || '';
