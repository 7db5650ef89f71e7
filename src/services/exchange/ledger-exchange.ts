/**
 * Calculates prices for exchanging the native asset for a token, or a token for it, from the order books of the
 * connected ledger.
 */
import { helpful } from '#/base/within';
import { AmountParser } from '#/ledger/model/amount-parser';
import { TOKEN_DIGITS } from '#/ledger/model/monetary';
import { LedgerService } from '#/ledger/network/ledger-service';
import { NetworkService } from '#/ledger/network/network-service';
import { BigNumber } from '#/platform/decimal';
import { BackendService } from '#/services/backend-service';
import type { TokenId } from '#/storage/models/currency';
import { type BoundaryOptions, checkLiquidity, type Errors, type Liquidity } from './liquidity-check';
import { calculateExchangeRate, calculateOutcomes, MarketDirection, type Outcomes } from './quote';

/** The price and limits of an exchange. Use the values of one quote together. */
export interface Quote extends Outcomes {
  direction: MarketDirection;
  /** A decimal text, in units of the asset that is paid. */
  amount: string;
  /** The part of `amount` that is traded. The rest is the fee of the token's issuer. */
  offered: string;
  /** The number of tokens for one unit of the native asset. */
  rate: string;
  /** The reasons why the exchange isn't possible. */
  errors: Errors[];
}

const usualBoundaries = {
  rates: 'to',
  timeoutSeconds: 10,
  maxSpreadPercentage: 4,
  maxSlippagePercentage: 3,
  maxSlippagePercentageReverse: 3,
} satisfies BoundaryOptions;

export class LedgerExchange {
  private boundaryOptions?: Promise<BoundaryOptions>;

  constructor(readonly token: TokenId) {}

  /** If the backend has limits for the pair, they replace all usual limits. */
  private getBoundaries(): Promise<BoundaryOptions> {
    const { issuer, currency } = this.token;
    this.boundaryOptions ??= helpful(BackendService.getLiquidityBoundaries(issuer, currency)).then(
      ({ options }) => options ?? usualBoundaries,
      () => usualBoundaries,
    );
    return this.boundaryOptions;
  }

  /** Returns by how many percent the result may be lower than expected. */
  async getSlippage(): Promise<number> {
    return (await this.getBoundaries()).maxSlippagePercentage ?? usualBoundaries.maxSlippagePercentage;
  }

  /** Rejects if the node returns no order book. */
  async getQuote(direction: MarketDirection, amount: string): Promise<Quote> {
    const offered = direction === MarketDirection.BUY ? await this.withoutIssuerFee(amount) : amount;
    const liquidity = await this.getLiquidity(direction, offered);
    const outcomes = calculateOutcomes(offered, liquidity.rate, direction, await this.getSlippage());
    const rate = calculateExchangeRate(liquidity.rate, direction);
    return { ...outcomes, direction, amount, offered, rate, errors: liquidity.errors };
  }

  /**
   * The ledger adds the issuer's fee to the amount that is sold. It is subtracted here, so that people pay exactly what
   * they typed.
   */
  private async withoutIssuerFee(amount: string): Promise<string> {
    if (!Number(amount)) return amount;
    const percent = await LedgerService.getAccountTransferRate(this.token.issuer);
    const { amount: offered } = new AmountParser(amount, false).withoutTransferRate(percent);
    return offered.precision(TOKEN_DIGITS, BigNumber.ROUND_UP).toFixed();
  }

  private async getLiquidity(direction: MarketDirection, amount: string): Promise<Liquidity> {
    const options = await this.getBoundaries();
    const native = { currency: NetworkService.getNativeAsset() };
    const [from, to] = direction === MarketDirection.SELL ? [native, this.token] : [this.token, native];
    const trade = { from, to, amount: new BigNumber(amount || 0) };
    return checkLiquidity(trade, options, (request) => NetworkService.ask(request));
  }
}
