/**
 * One slide: what the user has accepted is checked, signed, submitted and looked up in the ledger, and whoever asked for it
 * is told. Once the key is there, it asks again whether it is still wanted, and still possible. It knows no screen.
 *
 * ```ts
 * const run = new SigningRun({ transaction, source, checks: [checkType] });
 * const outcome = await run.start({ onStep });
 * run.leave(); // the screen goes: before the signature that ends the run, afterwards it changes nothing
 * run.transaction; // what was signed, for the result
 * ```
 */
import { Toast, VibrateHapticFeedback } from '#/app/dialogs';
import { isCardAsked } from '#/base/card';
import { Localize } from '#/base/localize';
import { LoggerService } from '#/base/logger';
import { recordOf } from '#/base/unknown';
import { unless } from '#/base/unless';
import { within } from '#/base/within';
import { AccountLib } from '#/ledger/account';
import { type SignableTransaction, ValidationFactory } from '#/ledger/model/factory';
import { LedgerService } from '#/ledger/network/ledger-service';
import { NetworkService } from '#/ledger/network/network-service';
import { AuthenticationService } from '#/services/authentication-service';
import { Arrivals } from '#/services/links/arrivals';
import type { Payload } from '#/services/payload/payload';
import { refreshSignRequests } from '#/services/payload/refresh-sign-requests';
import { SignedRequests } from '#/services/payload/signed-requests';
import type { Account } from '#/storage/models/account';
import { CoreRepository } from '#/storage/repositories';
import { inTime } from './in-time';
import { inTurn } from './in-turn';

/** What was on the screen at the slide. */
export interface Accepted {
  /** A copy: nothing that comes later changes it. */
  readonly transaction: SignableTransaction;
  /** The account that signs. */
  readonly source: Account;
  readonly payload?: Payload;
}

/** A question before a risk is taken. */
export interface Warning {
  type: 'warning' | 'error';
  title?: string;
  text: string;
  /** The safe answer. */
  back: string;
  /** The other one. */
  proceed: string;
  /** Where an alert won't do. Answers whether the user takes the risk. */
  ask?: () => Promise<boolean>;
}

/** Goes on when the user takes the risk. Otherwise the run ends here. */
type Ask = (warning: Warning) => Promise<void>;

/**
 * Speaks against signing: by an error whose message is for the user, or by a question. All checks look at once, and are heard
 * one after another.
 */
export type Check = (accepted: Accepted, ask: Ask) => Promise<void>;

/** What the type of the transaction says. */
export const checkType: Check = ({ transaction, source }) =>
  ValidationFactory.fromTransaction(transaction)(transaction, source);

/** Ends the run without an alert: the user has given up. A message is shown in passing. */
export class Cancelled extends Error {}

export type RunStep = 'Checking' | 'Signing' | 'Submitting' | 'Verifying';

export type Outcome =
  | { kind: 'cancelled' }
  /** Nothing was signed. The user may mend it and slide again. */
  | { kind: 'refused'; message: string; step: 'Checking' | 'Signing' }
  /** Only a signature was asked for. */
  | { kind: 'signed' }
  | { kind: 'succeeded' }
  /** May still succeed: it must not be paid again. */
  | { kind: 'unconfirmed' }
  /** Certainly without the effect that was wanted. */
  | { kind: 'failed'; code: string; message?: string };

interface SigningRequest {
  /** The draft. The run takes a copy of it at once. */
  transaction: SignableTransaction;
  source: Account;
  /** Missing when the app signs for itself: then it is submitted, and nobody is told. */
  payload?: Payload;
  /** In this order. */
  checks: readonly Check[];
}

interface Callbacks {
  /** Answers whether the user takes the risk. Only for checks that ask. */
  ask?: (warning: Warning) => Promise<boolean>;
  onStep?: (step: RunStep) => void;
}

const logger = LoggerService.createLogger('Signing');

/** Without an answer, both before the vault opens and between key and signature. */
const CONFIRM_SECONDS = 20;

/** Ids of requests that are being signed. */
const underWay = new Set<string>();

export class SigningRun {
  readonly transaction: SignableTransaction;
  private readonly accepted: Accepted;
  private readonly checks: readonly Check[];
  private step: RunStep = 'Checking';
  private callbacks?: Callbacks;
  /** With a service fee the backend has the transaction, too, and might still submit it. */
  private isAnnounced = false;

  constructor({ transaction, source, payload, checks }: SigningRequest) {
    this.transaction = transaction.acceptedCopy();
    this.transaction.RequestedBy = payload?.getApplicationName();
    // The service is to submit it. Who only gets a signature may never use it.
    if (payload && !payload.shouldSubmit()) this.transaction.setServiceFee(0);
    this.accepted = { transaction: this.transaction, source, payload };
    this.checks = checks;
  }

  /** Once. Never rejects. */
  async start(callbacks: Callbacks = {}): Promise<Outcome> {
    this.callbacks = callbacks;
    const release = Arrivals.holdForSignature();
    const { presence } = AuthenticationService;
    presence.addEventListener('abort', this.onLock);
    try {
      return (await this.sign()) ?? (await this.finish());
    } finally {
      presence.removeEventListener('abort', this.onLock);
      release(Boolean(this.transaction.SignedBlob));
    }
  }

  /** Whoever unlocks the app has accepted nothing. A card at work finishes, and its signature counts. */
  private readonly onLock = (): void => {
    if (!isCardAsked()) this.leave();
  };

  /** Whoever has accepted it is gone. Once it is signed, it runs to its end all the same. */
  leave(): void {
    if (!this.transaction.SignedBlob) this.transaction.abort(new Cancelled());
  }

  /** Gives nothing once there is a signature. */
  private async sign(): Promise<Outcome | undefined> {
    const id = this.accepted.payload?.getPayloadUUID();
    if (id && (underWay.has(id) || SignedRequests.has(id))) {
      return { kind: 'refused', message: Localize.t('payload.payloadAlreadySigned'), step: 'Checking' };
    }
    if (id) underWay.add(id);
    try {
      await unless(this.transaction.agreement, this.checkAndSign());
    } catch (failure) {
      // A key that is still at work signs nothing any more.
      this.transaction.abort(failure);
      return this.endWithout(failure);
    } finally {
      if (id) underWay.delete(id);
    }
  }

  private async checkAndSign(): Promise<void> {
    const { transaction, accepted } = this;
    await inTime(CONFIRM_SECONDS, this.check());
    transaction.agreement.throwIfAborted();
    this.enter('Signing');
    await transaction.sign(accepted.source, this.isMultiSign(), this.confirm);
    // Until that is on the disk, nobody else may have the signature.
    await this.reportSignature();
  }

  private async check(): Promise<void> {
    const { transaction, accepted } = this;
    const place = transaction.takePlace(accepted.source).catch((failure: unknown) => failure);
    const checks = this.checks.map((check) => (ask: Ask) => check(accepted, ask));
    await inTurn([() => this.checkRequest(), ...checks], this.ask);
    // The checks may have known better what is wrong.
    const hurdle = await place;
    if (hurdle) throw hurdle;
  }

  /**
   * The question for the key may have been open for hours. What speaks against the signature now ends the run, and with it
   * the vault.
   */
  private readonly confirm = async (publicKey: string): Promise<void> => {
    const { transaction } = this;
    try {
      await within(CONFIRM_SECONDS, this.checkAgain(publicKey), Localize.t('payload.notSignedWithoutAnswer'));
      transaction.agreement.throwIfAborted();
    } catch (failure) {
      transaction.abort(failure);
      throw failure;
    }
  };

  private async checkAgain(publicKey: string): Promise<void> {
    const { transaction, accepted } = this;
    const ledger = Promise.all([transaction.checkPlace(accepted.source), this.checkKey(publicKey), this.checkFee()]);
    // It is heard below. Whoever asked knows best what has become of the request.
    ledger.catch(() => {});
    await this.checkRequest();
    await ledger;
    // The answers may have outlived the connection. Without a ledger nobody can say when the signature expires.
    if (transaction.InstanceType !== 'PseudoTransaction') await LedgerService.whenLastLedgerIsKnown();
  }

  /** A backend that can't be reached has said nothing about the request. */
  private async checkRequest(): Promise<void> {
    const { payload } = this.accepted;
    if (payload && (await SignedRequests.restore(payload.getPayloadUUID()))) {
      throw new Error(Localize.t('payload.payloadAlreadySigned'));
    }
    await payload?.validate().catch((cause) => {
      throw payload.isInvalid ? cause : new Error(Localize.t('payload.notSignedWithoutAnswer'), { cause });
    });
  }

  /** It may have been taken from the account by now. The account's next number needn't tell: there are tickets. */
  private async checkKey(publicKey: string): Promise<void> {
    const { transaction, accepted } = this;
    if (transaction.InstanceType === 'PseudoTransaction') return;
    const { address } = accepted.source;
    // An account that the ledger doesn't know, or of which nobody can tell, has the keys that the app knows.
    const { account_data, account_flags } = recordOf(
      await LedgerService.getAccountInfo(address).catch(() => undefined),
    );
    const holder = AccountLib.rawSigning.accountAddress(publicKey);
    const isTaken =
      holder === address
        ? recordOf(account_flags).disableMasterKey
        : account_data && recordOf(account_data).RegularKey !== holder;
    if (isTaken) throw new Error(Localize.t('errors.tefPAST_SEQ'));
  }

  /** A fee that the user chose may have sufficed when he did. One that came with the request is not his to change. */
  private async checkFee(): Promise<void> {
    const { transaction, accepted } = this;
    const { payload } = accepted;
    if (transaction.InstanceType === 'PseudoTransaction' || this.isMultiSign()) return;
    if (payload && !payload.leavesOpen('Fee')) return;
    const offer = await NetworkService.getAvailableNetworkFee(transaction.JsonForSigning).catch(() => undefined);
    const [least] = offer?.availableFees ?? [];
    if (!least || Number(transaction._tx.Fee) >= Number(least.value)) return;
    NetworkService.emit('feeRise');
    throw new Error(`${Localize.t('payload.notSignedFeeRise')} ${Localize.t('payload.feeKeepsRising')}`);
  }

  private readonly ask = async (warning: Warning): Promise<void> => {
    const { agreement } = this.transaction;
    agreement.throwIfAborted();
    const question = Arrivals.addQuestion(() => true);
    const answer = warning.ask ? warning.ask() : this.callbacks?.ask?.(warning);
    const isTaken = await answer?.finally(question.remove);
    agreement.throwIfAborted();
    if (!isTaken) throw new Cancelled();
  };

  /** A vault that was closed rejects without a reason. */
  private endWithout(failure: unknown): Outcome {
    if (failure instanceof Cancelled && failure.message) Toast(failure.message);
    if (failure === undefined || failure instanceof Cancelled) return { kind: 'cancelled' };
    const message = (failure instanceof Error && failure.message) || Localize.t('global.unexpectedErrorOccurred');
    return { kind: 'refused', message, step: this.step === 'Signing' ? 'Signing' : 'Checking' };
  }

  /** From here on there is no way back: whatever goes wrong, it may have been paid. */
  private async finish(): Promise<Outcome> {
    const { payload } = this.accepted;
    const isWanted = payload?.shouldSubmit() ?? true;
    const outcome = isWanted ? await this.submit().catch(unconfirmed) : ({ kind: 'signed' } as const);
    // One that may be signed again has no result yet.
    if (payload?.isSigned() && isWanted) this.reportResult(payload);
    if (payload) refreshSignRequests();
    return outcome;
  }

  private async submit(): Promise<Outcome> {
    const { transaction } = this;
    this.enter('Submitting');
    const id = this.accepted.payload?.getPayloadUUID() ?? '';
    const { outcome, engineResult } = await transaction.submit({
      onLeave: () => this.announceServiceFee(),
      onDoubt: () => void SignedRequests.release(id),
    });
    if (outcome !== 'refused' || isMalformed(engineResult)) await SignedRequests.release(id);
    else if (!this.isAnnounced) await SignedRequests.withdraw(id);
    if (outcome !== 'refused') {
      this.enter('Verifying');
      await transaction.verify();
    }
    const { outcome: kind, code = engineResult, message } = transaction.FinalResult;
    const { hapticFeedback } = CoreRepository.getSettings();
    if (hapticFeedback) VibrateHapticFeedback(kind === 'succeeded' ? 'notificationSuccess' : 'notificationError');
    // The node's words are about its own answer, not about what the ledger made of it later.
    return kind === 'failed' ? { kind, code, message: code === engineResult ? message : undefined } : { kind };
  }

  private async reportSignature(): Promise<void> {
    const { payload } = this.accepted;
    const { SignedBlob = '', hash = '', SignMethod = '', SignerPubKey = '', SignerAccount = '' } = this.transaction;
    const { node, networkKey } = NetworkService.getConnectionDetails();
    const report = {
      signed_blob: SignedBlob,
      tx_id: hash,
      signmethod: SignMethod,
      signpubkey: SignerPubKey,
      multisigned: this.isMultiSign() ? SignerAccount : '',
      environment: { nodeuri: node, nodetype: networkKey },
    };
    const { firstLedger, JsonForSigning } = this.transaction;
    const lastLedger = Number(JsonForSigning.LastLedgerSequence);
    const pending = { hash, firstLedger, lastLedger, to: node, nodetype: networkKey };
    await payload?.patch(report, payload.shouldSubmit() ? pending : undefined);
  }

  /** The backend gets both transactions before either is submitted. */
  private announceServiceFee(): void {
    const { hash = '', SignedBlob = '', ServiceFeeTx } = this.transaction;
    if (!ServiceFeeTx) return;
    this.isAnnounced = true;
    const { id = '', signedTransaction } = ServiceFeeTx;
    NetworkService.preSubmitTx(hash, SignedBlob, id, signedTransaction, NetworkService.getNetwork().key);
  }

  /** What the validated ledger says, or that none can take it. Else whoever asked has to wait: it may still be submitted. */
  private reportResult(payload: Payload): void {
    const { SubmitResult, FinalResult, TransactionResult } = this.transaction;
    if (!TransactionResult.code && !isMalformed(FinalResult.code)) {
      void SignedRequests.lookUp(payload.getPayloadUUID());
      return;
    }
    const { node: to = 'UNKNOWN NODE', key: nodetype = 'UNKNOWN NODE' } = SubmitResult?.network ?? {};
    void payload.patch({ dispatched: { to, nodetype, result: FinalResult.code ?? '' } });
  }

  private isMultiSign(): boolean {
    return this.accepted.payload?.isMultiSign() ?? false;
  }

  private enter(step: RunStep): void {
    this.step = step;
    this.callbacks?.onStep?.(step);
  }
}

/** No ledger takes such a request, however often it is signed: whoever asked has to mend it. */
const isMalformed = (code = ''): boolean => /^(tem|invalidTransaction$)/.test(code);

function unconfirmed(failure: unknown): Outcome {
  logger.error('After the signature', failure);
  return { kind: 'unconfirmed' };
}
