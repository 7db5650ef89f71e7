/**
 * The logic of one payment, without its screens: who pays whom, how much of which asset, and which step is shown.
 */
import { Prompt, Toast } from '#/app/dialogs';
import { Navigator } from '#/app/navigation/navigator';
import { Localize, type TranslationKey } from '#/base/localize';
import { LoggerService } from '#/base/logger';
import { needed } from '#/base/within';
import { isValidClassicAddress } from '#/ledger/codec/address';
import { type SignableTransaction, TransactionFactory } from '#/ledger/model/factory';
import type { AmountValue } from '#/ledger/model/fields';
import { NormalizeCurrencyCode } from '#/ledger/model/monetary';
import { LedgerService } from '#/ledger/network/ledger-service';
import type { FeeLevel } from '#/ledger/network/network-fee';
import { BigNumber, parseDecimal } from '#/platform/decimal';
import { warnOfCost } from '#/screens/components/fee-list/warn-of-cost';
import type { Rate } from '#/screens/components/use-currency-rate';
import { confirmInAlert } from '#/screens/overlays/alert/confirm-in-alert';
import { checkRecipient } from '#/screens/payments/destination/check-recipient';
import {
  DestinationSearch,
  type GivenRecipient,
  type Recipient,
} from '#/screens/payments/destination/destination-search';
import { Session } from '#/screens/payments/session';
import type { ServiceFeeLevel } from '#/services/backend-replies';
import { holdsHalfSecret } from '#/services/links/holds-secret';
import { canPayWith, findLine } from '#/services/payments/available-amount';
import { composePayment } from '#/services/payments/compose-payment';
import type { ConcernName } from '#/services/payments/concerns';
import type { AccountAdvisory } from '#/services/resolver-service';
import { checkValidity, type RunStep, type SignedOutcome, SigningRun } from '#/services/signing/signing-run';
import type { Account } from '#/storage/models/account';
import type { TokenId } from '#/storage/models/currency';
import { type TrustLine, tokenOfLine } from '#/storage/models/trust-line';
import { AccountRepository, CoreRepository } from '#/storage/repositories';

export type Steps = 'Details' | 'Recipient' | 'Summary' | 'Submitting' | 'Verifying' | 'Result';

/** The payment that a code or a link asks for. */
export interface ScanResult {
  /** An address or a payment pointer. */
  to: string;
  tag?: number;
  doubtfulTag?: string;
  invoiceid?: string;
  /** The token to pay with. */
  token?: TokenId;
}

export interface SendProps {
  /** A trust line of the default account. Without it, the payment is in the native asset. */
  token?: TrustLine;
  /** A decimal text with a point. */
  amount?: string;
  scanResult?: ScanResult;
}

const logger = LoggerService.createLogger('Send');

export class SendSession extends Session {
  currentStep: Steps = 'Details';
  readonly search = new DestinationSearch(AccountRepository.getAccounts({ hidden: false }).sorted('order'));
  /** The reason why people can't send anything. */
  readonly obstacle?: TranslationKey;
  source?: Account;
  /** `undefined` for the native asset. */
  token?: TokenId;
  /** The trust line of the token. If the account loses it, the record stays here with a balance of 0. */
  line?: TrustLine;
  amount: string;
  /** The rate at which people have typed a worth. `undefined` if they have typed the amount itself. */
  typedAt?: Rate;
  memo = '';
  selectedFee?: FeeLevel;
  /** The fee of the token's issuer, in percent. */
  issuerFee?: number;
  destination?: Recipient;
  /** The reasons against the payment that the user has accepted. */
  accepted: ConcernName[] = [];
  /** The tag that the user has compared and confirmed. */
  confirmedDestinationTag?: number;
  outcome?: SignedOutcome;
  /** The recipient in the code or link, until it is looked up. */
  private given?: GivenRecipient;
  /** The token that the code or link asks for. */
  private readonly wanted?: TokenId;
  /** In drops. */
  private serviceFee = 0;
  private run?: SigningRun;

  constructor({ token, amount = '', scanResult }: SendProps) {
    super();
    this.token = token ? tokenOfLine(token) : scanResult?.token;
    this.amount = amount;
    this.wanted = scanResult?.token;
    if (scanResult) this.given = isValidClassicAddress(scanResult.to) ? scanResult : { payId: scanResult.to };

    const { accounts } = this;
    const payers = accounts.filter((account) => canPayWith(account, this.token));
    const usual = CoreRepository.getDefaultAccount()?.address;
    this.payWith(payers.find(({ address }) => address === usual) ?? payers[0], this.token);
    if (accounts.length === 0) this.obstacle = 'global.noSpendableAccountIsAvailableForSendingPayment';
    // Another asset than the requested one could get lost on the way, or be worth something else.
    else if (!this.source) this.obstacle = 'send.selectedAccountDoNotSupportAsset';
  }

  /** `true` while people haven't filled in a recipient, an amount or a memo. */
  get isUntouched(): boolean {
    const isNobodyNamed = !this.given && !this.search.destination && this.search.searchText === '';
    return this.currentStep === 'Details' && isNobodyNamed && this.amount === '' && this.memo === '';
  }

  /** The accounts that can pay. On a network that is new to the app, they appear one after the other. */
  get accounts(): Account[] {
    return AccountRepository.getSpendableAccounts();
  }

  get amountValue(): AmountValue {
    const value = parseDecimal(this.amount)?.toFixed() ?? '0';
    return this.token ? { ...this.token, value } : { currency: this.network.nativeAsset.asset, value };
  }

  /** The signed transaction, with its result on the ledger. */
  get payment(): SignableTransaction | undefined {
    return this.run?.transaction;
  }

  private show(step: Steps): void {
    this.currentStep = step;
    this.changed();
  }

  readonly setSource = (source: Account): void => {
    if (source.address === this.source?.address) return;
    // Goes back to the native asset and removes the amount, which would be worth something else there. A token that the
    // recipient has asked for stays if the account has it.
    if (this.token && !(this.token === this.wanted && canPayWith(source, this.token))) this.setToken(undefined);
    this.edit(() => this.payWith(source, this.token));
  };

  readonly setToken = (token?: TokenId): void =>
    this.edit(() => {
      this.payWith(this.source, token);
      this.amount = '';
    });

  private payWith(source?: Account, token?: TokenId): void {
    this.source = source;
    this.token = token;
    this.line = source && findLine(source, token);
  }

  readonly setAmount = (amount: string, typedAt?: Rate): void =>
    this.edit(() => {
      this.amount = amount;
      this.typedAt = typedAt;
    });

  readonly setMemo = (memo: string): void =>
    this.edit(() => {
      this.memo = memo;
    });

  /** The fee of the ledger and the service fee together, in drops. */
  get cost(): BigNumber {
    return new BigNumber(this.selectedFee?.value ?? 0).plus(this.serviceFee);
  }

  readonly setFee = (fee: FeeLevel, serviceFee: ServiceFeeLevel): void =>
    this.edit(() => {
      this.selectedFee = fee;
      this.serviceFee = Number(serviceFee.value);
    });

  /** Changes the tag and removes the name, because another tag at the same address may belong to somebody else. */
  readonly setDestinationTag = (tag?: number): void => {
    if (!this.destination || this.destination.tag === tag) return;
    const { address, invoiceid } = this.destination;
    this.edit(() => {
      this.destination = { name: '', address, tag, invoiceid };
    });
  };

  /**
   * Offers to send all that is available. With a token, people then go on to the next step at once, because nothing has
   * to stay in the account.
   */
  async offerMaximum(available: string): Promise<void> {
    const currency = NormalizeCurrencyCode(this.amountValue.currency);
    const title = Localize.t('global.error');
    const message = Localize.t('send.theMaxAmountYouCanSendIs', {
      spendable: Localize.formatNumber(available),
      currency,
    });
    if (Number(available) === 0) return Prompt(title, message);
    const proceed = Localize.t(this.token ? 'global.next' : 'global.update');
    if (!(await this.confirm({ title, message, proceed }))) return;
    this.setAmount(available);
    if (this.token) this.chooseRecipient();
  }

  readonly chooseRecipient = (): void => {
    // Without a search, the list leaves out the payer, so people wouldn't see that he is chosen.
    if (this.search.destination?.address === this.source?.address) this.search.clearDestination();
    if (this.given) this.search.onScannerRead(this.given);
    this.given = undefined;
    this.show('Recipient');
  };

  /** Goes back to the amount. The search for the recipient keeps its text and its choice. */
  readonly backToDetails = (): void => {
    this.search.endCheck();
    this.show('Details');
  };

  /** Asks for another recipient, because people don't want to pay to the chosen one. */
  backToRecipient(): void {
    this.search.resetResult();
    this.selectedFee = undefined;
    this.confirmedDestinationTag = undefined;
    this.show('Recipient');
  }

  /** Checks the recipient. The summary opens when the user has accepted all reasons against him. */
  readonly checkRecipient = (): void => {
    if (this.search.destination?.address === this.source?.address) {
      Prompt(Localize.t('global.error'), Localize.t('send.sourceAndDestinationCannotBeSame'));
      return;
    }
    void checkRecipient({ search: this.search, amount: this.amountValue, onAccepted: this.takeRecipient });
  };

  private readonly takeRecipient = async (
    destination: Recipient,
    _: AccountAdvisory,
    accepted: ConcernName[],
  ): Promise<void> => {
    const chosen = this.search.destination;
    try {
      this.issuerFee = await this.search.whileLoading(() => needed(this.findIssuerFee(destination)));
    } catch (failure) {
      logger.warn('transfer rate', failure);
      Toast(Localize.t('send.unableToSetFeesPleaseTryAgain'));
      return;
    }
    if (this.currentStep !== 'Recipient' || this.search.destination !== chosen) return;
    this.destination = destination;
    this.accepted = accepted;
    // From now on an accidental swipe must not close the screen, because people would lose a lot.
    Navigator.mergeOptions(undefined, { popGesture: false });
    this.show('Summary');
  };

  /**
   * Returns the fee in percent, or `undefined` when there is none. Issuers take no fee when they send or get back their
   * own token.
   */
  async findIssuerFee(recipient = this.destination): Promise<number | undefined> {
    const { issuer } = this.token ?? {};
    if (!issuer || issuer === this.source?.address || issuer === recipient?.address) return undefined;
    return (await LedgerService.getAccountTransferRate(issuer)) || undefined;
  }

  setIssuerFee(percent?: number): void {
    this.edit(() => {
      this.issuerFee = percent;
    });
  }

  /** Builds the transaction from the current values. Each call returns a new one. */
  private compose({ fee, memo = this.memo }: { fee?: string; memo?: string } = {}) {
    const { source, destination, amountValue: amount, issuerFee } = this;
    if (!source || !destination) throw new Error('Source and Destination is required!');
    const { address, tag, invoiceid } = destination;
    const payee = { destination: address, tag, invoiceid };
    return composePayment({ source: source.address, ...payee, amount, issuerFee, memo, fee });
  }

  /**
   * Returns the transaction for which others calculate the fee while people are still typing. It leaves out a memo that
   * may contain a secret.
   */
  getPaymentJsonForFee() {
    const memo = holdsHalfSecret(this.memo) ? '' : this.memo;
    return { ...this.compose({ memo }), Sequence: 0 };
  }

  /** Signs and sends the payment. If it was refused, returns the reason for the user. */
  readonly send = async (): Promise<string | undefined> => {
    const { source, selectedFee } = this;
    if (!source || !selectedFee || this.run || this.isOver) return undefined;
    const transaction = TransactionFactory.getTransaction(this.compose({ fee: selectedFee.value }));
    transaction.setServiceFee(this.serviceFee);
    const run = new SigningRun({ transaction, source, checks: [checkValidity, warnOfCost] });
    this.run = run;
    const outcome = await run.start({ ask: confirmInAlert, onStep: this.follow });
    if (outcome.kind === 'cancelled' || outcome.kind === 'refused') this.run = undefined;
    return outcome.kind === 'refused' ? outcome.message : undefined;
  };

  private readonly follow = (step: RunStep, outcome?: SignedOutcome): void => {
    if (step === 'Checking' || step === 'Signing') return;
    this.outcome = outcome;
    this.show(step);
  };

  get isSigned(): boolean {
    return Boolean(this.run?.transaction.SignedBlob);
  }

  /** `true` when the payment is signed but has no result yet. */
  get isUnderWay(): boolean {
    return this.isSigned && !this.outcome;
  }

  /** Ends the session. A payment that is already signed continues. */
  override close(): void {
    super.close();
    this.search.close();
    this.run?.leave();
  }
}
