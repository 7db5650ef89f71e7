/**
 * The logic of an exchange. The offer to the ledger comes from a single quote, and that quote is for the amount on the
 * screen.
 */

import { Toast } from '#/app/dialogs';
import { tell } from '#/app/dialogs/questions';
import { Localize } from '#/base/localize';
import { LoggerService } from '#/base/logger';
import { needed } from '#/base/within';
import { transactionFlags } from '#/ledger/codec/definitions/transaction-flags';
import { AmountParser } from '#/ledger/model/amount-parser';
import type { SignableTransaction } from '#/ledger/model/factory';
import { NormalizeCurrencyCode } from '#/ledger/model/monetary';
import { OfferCreate } from '#/ledger/model/transactions/offers';
import { NetworkService } from '#/ledger/network/network-service';
import { BigNumber } from '#/platform/decimal';
import { Session } from '#/screens/payments/session';
import { LedgerExchange, type Quote } from '#/services/exchange/ledger-exchange';
import { MarketDirection } from '#/services/exchange/quote';
import { awaitReview } from '#/services/payload/open-review';
import { Payload } from '#/services/payload/payload';
import { getAvailableAmount, storedAmount } from '#/services/payments/available-amount';
import type { Account } from '#/storage/models/account';
import type { TokenId } from '#/storage/models/currency';

/** Milliseconds after the last key until a new quote is requested. */
const typingPause = 500;
/** Takes at once what the order book offers, and sells the whole amount even if it brings more than expected. */
const immediateSale = transactionFlags.OfferCreate.tfImmediateOrCancel | transactionFlags.OfferCreate.tfSell;

/**
 * The number of decimals in the message about the highest amount. People can take that amount over, so they have to see
 * every digit.
 */
const ALL_DECIMALS = 16;

const logger = LoggerService.createLogger('Exchange');
const shown = (amount: string) => Localize.formatNumber(amount);

export class ExchangeSession extends Session {
  direction: MarketDirection = MarketDirection.SELL;
  amount = '';
  /** The latest quote that has arrived. */
  quote?: Quote;
  isLoading = true;
  /** How much people can pay, in the asset that they pay. It is the stored amount unless the node knows a newer one. */
  available: string;

  private readonly market: LedgerExchange;
  private asked = 0;
  private typing?: ReturnType<typeof setTimeout>;

  constructor(
    readonly account: Account,
    readonly token: TokenId,
  ) {
    super();
    this.market = new LedgerExchange(token);
    this.available = this.storedAmount;
  }

  get paidCurrency(): string {
    return this.currencies[0];
  }

  get receivedCurrency(): string {
    return this.currencies[1];
  }

  private get currencies(): [paid: string, received: string] {
    const [native, token] = [NetworkService.getNativeAsset(), this.token.currency];
    return this.direction === MarketDirection.SELL ? [native, token] : [token, native];
  }

  /** `false` while the quote is for another amount, and when the exchange would bring nothing. */
  get canExchange(): boolean {
    const { quote, amount } = this;
    return !this.isLoading && quote?.amount === amount && quote.errors.length === 0 && Number(quote.minimum) > 0;
  }

  setAmount(amount: string): void {
    this.edit(() => {
      this.amount = amount;
      this.update(typingPause);
    });
  }

  async takeAll(): Promise<void> {
    const { direction, amount } = this;
    await this.updateAvailable();
    // If people have typed or switched sides meanwhile, they want something else now.
    if (!this.isOver && direction === this.direction && amount === this.amount) this.setAmount(this.available);
  }

  switchDirection(): void {
    this.edit(() => {
      this.direction = this.direction === MarketDirection.SELL ? MarketDirection.BUY : MarketDirection.SELL;
      this.amount = '';
      this.quote = undefined;
      this.available = this.storedAmount;
      this.update(0);
      void this.updateAvailable();
    });
  }

  private get paidToken(): TokenId | undefined {
    return this.direction === MarketDirection.BUY ? this.token : undefined;
  }

  private get storedAmount(): string {
    return storedAmount(this.account, this.paidToken);
  }

  async updateAvailable(): Promise<void> {
    const { direction } = this;
    const available = await getAvailableAmount(this.account, this.paidToken);
    await this.standstill.whenOver();
    if (direction !== this.direction) return;
    this.available = available;
    this.changed();
  }

  /** People may spend or get money while this screen is open below another one. */
  readonly onAccountUpdate = async (): Promise<void> => {
    await this.standstill.whenOver();
    if (this.isOver) return;
    this.available = this.storedAmount;
    this.changed();
  };

  update(pause: number): void {
    clearTimeout(this.typing);
    this.asked += 1;
    this.isLoading = true;
    this.changed();
    this.typing = setTimeout(() => void this.price(this.asked), pause);
  }

  /** Renews the prices when the user comes back to the app. The old ones stay visible until then. */
  async refresh(): Promise<void> {
    await this.standstill.whenOver();
    if (this.isOver || this.isLoading) return;
    this.asked += 1;
    await Promise.all([this.price(this.asked), this.updateAvailable()]);
  }

  /** Gets a quote. Answers and errors of earlier requests are ignored. */
  private async price(question: number): Promise<void> {
    try {
      const quote = await needed(this.market.getQuote(this.direction, this.amount));
      await this.standstill.whenOver();
      if (question !== this.asked) return;
      this.quote = quote;
    } catch (failure) {
      if (question !== this.asked) return;
      logger.warn('The exchange could not be priced', failure);
      // If people wait for this price, the screen shows the error in its place. Otherwise the old quote can stay,
      // because it is checked again before the exchange.
      if (this.isLoading) this.quote = undefined;
      else Toast(Localize.t('payload.unableToCheckAssetConversion'));
    }
    this.isLoading = false;
    this.changed();
  }

  override close(): void {
    super.close();
    clearTimeout(this.typing);
    this.asked += 1;
  }

  /** Asks the user twice, and then opens the review of the offer. The form can't change until the review has ended. */
  async exchange(onEnd: (title: string, message: string) => void): Promise<void> {
    const { quote } = this;
    if (!quote || !this.canExchange) return;
    const hasEnough = async () => {
      this.available = await getAvailableAmount(this.account, this.paidToken);
      if (new BigNumber(quote.amount).lte(this.available)) return true;
      if (await this.askForLess()) void this.standstill.whenOver().then(() => this.setAmount(this.available));
      return false;
    };
    const transaction = await this.standstill.during(async () => {
      // People may answer the questions hours later, and may have spent the money by then.
      const isAgreed =
        this.canExchange && (await hasEnough()) && (await this.confirmQuote(quote)) && (await hasEnough());
      const current = isAgreed && (await this.renew(quote));
      return current ? awaitReview(Payload.build(this.offerFor(current))) : undefined;
    });
    const message = transaction && this.describe(transaction);
    if (message) onEnd(Localize.t(message.isSuccess ? 'global.success' : 'global.error'), message.text);
  }

  private async confirmQuote(quote: Quote): Promise<boolean> {
    return (
      (await this.confirm({
        title: Localize.t('global.exchange'),
        message: Localize.t('exchange.doYouWantToExchange', {
          payAmount: shown(quote.amount),
          payCurrency: NormalizeCurrencyCode(this.paidCurrency),
          getAmount: shown(quote.expected),
          getCurrency: NormalizeCurrencyCode(this.receivedCurrency),
        }),
        proceed: Localize.t('global.doIt'),
        style: 'destructive',
      })) &&
      (await this.confirm({
        title: Localize.t('global.pleaseNote'),
        message: Localize.t('exchange.slippageSpreadWarning', { slippage: await this.market.getSlippage() }),
        proceed: Localize.t('exchange.iAcceptExchange'),
        style: 'destructive',
      }))
    );
  }

  /**
   * Gets a new price, because people may have answered the questions hours later. The offer uses the new price, but
   * never brings less than people have accepted. If the new price is too low for that, it is shown, and people have to
   * accept it first.
   */
  private async renew(quote: Quote): Promise<Quote | undefined> {
    const answer = this.market.getQuote(quote.direction, quote.amount);
    const newest = await needed(answer).catch((failure) => logger.warn('The last look', failure));
    if (this.isOver) return undefined;
    if (!newest) {
      Toast(Localize.t('payload.unableToCheckAssetConversion'));
      return undefined;
    }
    if (newest.errors.length === 0 && new BigNumber(newest.expected).gte(quote.minimum)) {
      return { ...newest, minimum: BigNumber.max(newest.minimum, quote.minimum).toFixed() };
    }
    this.quote = newest;
    this.changed();
    const unit = `${NormalizeCurrencyCode(this.token.currency)}/${NetworkService.getNativeAsset()}`;
    const change = `${shown(quote.rate)} → ${shown(newest.rate)} ${unit}`;
    if (newest.errors.length === 0) {
      await tell(Localize.t('global.pleaseNote'), `${Localize.t('exchange.exchangeRate')}: ${change}`);
    }
    return undefined;
  }

  private askForLess(): Promise<boolean> {
    const currency = NormalizeCurrencyCode(this.paidCurrency);
    return this.confirm({
      title: Localize.t('global.error'),
      message: Localize.t('exchange.theMaxAmountYouCanExchangeIs', {
        spendable: Localize.formatNumber(this.available, ALL_DECIMALS),
        currency,
      }),
      proceed: Localize.t('global.update'),
    });
  }

  offerFor({ direction, offered, minimum }: Quote): Record<string, unknown> {
    const native = (units: string) => new AmountParser(units, false).nativeToDrops().toString();
    const token = (value: string) => ({ currency: this.token.currency, issuer: this.token.issuer, value });
    const isSale = direction === MarketDirection.SELL;
    return new OfferCreate({
      Account: this.account.address,
      TakerGets: isSale ? native(offered) : token(offered),
      TakerPays: isSale ? token(minimum) : native(minimum),
      Flags: immediateSale,
    }).JsonForSigning;
  }

  /** Returns `undefined` while the result of the offer is unknown. */
  private describe(transaction: SignableTransaction): { isSuccess: boolean; text: string } | undefined {
    const { outcome, code, message } = transaction.FinalResult;
    if (outcome === 'unconfirmed') return undefined;
    if (outcome === 'failed') {
      // The message belongs to the first answer of the node. The ledger may have come to another result later.
      const error = code === transaction.SubmitResult?.engineResult && message ? message : code;
      return { isSuccess: false, text: Localize.t('exchange.errorDuringExchange', { error }) };
    }
    const { DEC, INC } = transaction.BalanceChange(this.account.address);
    const [paid, received] = [DEC[0], INC[0]];
    if (!paid || !received) return { isSuccess: false, text: Localize.t('exchange.failedExchange') };
    const values = {
      payAmount: shown(paid.value),
      payCurrency: NormalizeCurrencyCode(paid.currency),
      getAmount: shown(received.value),
      getCurrency: NormalizeCurrencyCode(received.currency),
    };
    return { isSuccess: true, text: Localize.t('exchange.successfullyExchanged', values) };
  }
}
