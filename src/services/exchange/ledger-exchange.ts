/**
 * Prices swaps between the native asset and one token at the market of the connected ledger.
 */
import { within } from '#/base/within';
import { TOKEN_DIGITS } from '#/ledger/model/monetary';
import { LedgerService } from '#/ledger/network/ledger-service';
import { NetworkService } from '#/ledger/network/network-service';
import { BigNumber } from '#/platform/decimal';
import { BackendService } from '#/services/backend-service';
import { type BoundaryOptions, checkLiquidity, type Errors, type Liquidity } from './liquidity-check';
import { calculateExchangeRate, calculateOutcomes, MarketDirection, type Outcomes } from './quote';

/** All of it belongs together: what is offered is taken from one quote. */
export interface Quote extends Outcomes {
  direction: MarketDirection;
  /** Decimal text in the paid asset. */
  amount: string;
  /** What of it reaches the market. The rest is the fee of the token's issuer. */
  offered: string;
  /** In tokens for one unit of the native asset. */
  rate: string;
  /** Why the swap can't be offered. */
  errors: Errors[];
}

const usualBoundaries = {
  rates: 'to',
  timeoutSeconds: 10,
  maxSpreadPercentage: 4,
  maxSlippagePercentage: 3,
  maxSlippagePercentageReverse: 3,
} satisfies BoundaryOptions;

/** Seconds. People wait for the price. */
const patience = 5;

export class LedgerExchange {
  private boundaryOptions?: Promise<BoundaryOptions>;

  constructor(readonly token: { issuer: string; currency: string }) {}

  /** What the backend says of the pair takes the place of the usual limits as a whole. */
  private getBoundaries(): Promise<BoundaryOptions> {
    const { issuer, currency } = this.token;
    this.boundaryOptions ??= within(
      patience,
      BackendService.getLiquidityBoundaries(issuer, currency),
      'No boundaries in time',
    ).then(
      ({ options }) => options ?? usualBoundaries,
      () => usualBoundaries,
    );
    return this.boundaryOptions;
  }

  /** In percent, how much less than expected is still accepted. */
  async getSlippage(): Promise<number> {
    return (await this.getBoundaries()).maxSlippagePercentage ?? usualBoundaries.maxSlippagePercentage;
  }

  /** Rejects when the node gives no order book. */
  async getQuote(direction: MarketDirection, amount: string): Promise<Quote> {
    const offered = direction === MarketDirection.BUY ? await this.withoutIssuerFee(amount) : amount;
    const liquidity = await this.getLiquidity(direction, offered);
    const outcomes = calculateOutcomes(offered, liquidity.rate, direction, await this.getSlippage());
    const rate = calculateExchangeRate(liquidity.rate, direction);
    return { ...outcomes, direction, amount, offered, rate, errors: liquidity.errors };
  }

  /** The ledger takes the fee on top of what is sold: more would leave than was typed, or less be sold of everything. */
  private async withoutIssuerFee(amount: string): Promise<string> {
    if (!Number(amount)) return amount;
    const percent = (await LedgerService.getAccountTransferRate(this.token.issuer)) ?? 0;
    const offered = new BigNumber(amount).div(new BigNumber(percent).div(100).plus(1));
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
