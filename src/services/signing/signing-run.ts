/**
 * Everything that happens after a slide: the transaction is checked, signed, submitted and searched for in the ledger,
 * and the requester gets a report. Between key and signature the checks run again, because people may have taken a long
 * time. This file knows nothing about screens.
 *
 * ```ts
 * const run = new SigningRun({ transaction, source, checks: [checkValidity] });
 * const outcome = await run.start({ onStep });
 * run.leave(); // when the screen closes: ends the run, unless the transaction is signed already
 * run.transaction; // the signed transaction
 * ```
 */
import { Toast, VibrateHapticFeedback } from '#/app/dialogs';
import { isCardAsked } from '#/base/card';
import { ErrorMessages } from '#/base/constants';
import { describeFailure } from '#/base/failure';
import { Localize } from '#/base/localize';
import { LoggerService } from '#/base/logger';
import { numberOf } from '#/base/unknown';
import { unless } from '#/base/unless';
import { LONGEST_WAIT, within } from '#/base/within';
import { type SignableTransaction, ValidationFactory } from '#/ledger/model/factory';
import { Overtaken } from '#/ledger/model/sign';
import type { Pending } from '#/ledger/network/ledger-result';
import { NetworkService } from '#/ledger/network/network-service';
import { whenServiceFeeIsSettled } from '#/ledger/network/next-number';
import { isUseless } from '#/ledger/network/submit-verdict';
import { disk } from '#/platform/disk';
import { AuthenticationService } from '#/services/authentication-service';
import { Interruptions } from '#/services/interruptions';
import type { Payload } from '#/services/payload/payload';
import { refreshSignRequests } from '#/services/payload/refresh-sign-requests';
import { SignedRequests } from '#/services/payload/signed-requests';
import type { Account } from '#/storage/models/account';
import { CoreRepository } from '#/storage/repositories';
import { checkAgain, checkRequest } from './check-again';
import { checkEarlier, forgetAttempts, noteFailure, paymentOf, rememberAttempt } from './earlier-attempts';
import { awaitLateResult } from './late-result';
import { runChecks } from './run-checks';
import { findRequiredKey } from './signers';
import { withinBesidesQuestions } from './within-besides-questions';

/** What was on the screen when the user slid. */
export interface Accepted {
  /** A copy, so that later changes don't affect it. */
  readonly transaction: SignableTransaction;
  /** The account for which the transaction is signed. */
  readonly source: Account;
  readonly payload?: Payload;
}

/** A question about a risk. */
export interface Warning {
  type: 'warning' | 'error';
  title?: string;
  text: string;
  /** The label of the safe answer. */
  back: string;
  /** The label of the other answer. */
  proceed: string;
  /** Replaces the usual alert. Resolves to `true` if the user accepts the risk. */
  ask?: () => Promise<boolean>;
}

/** Resolves when the user accepts the risk, and rejects with `Cancelled` otherwise. */
export type Ask = (warning: Warning) => Promise<void>;

/**
 * Checks whether the transaction may be signed. It rejects with a message for people, or asks them, and changes nothing
 * that is signed. All checks start at once, and their questions come one after another.
 */
export type SigningCheck = (accepted: Accepted, ask: Ask) => Promise<void>;

/** Runs the checks that belong to the transaction's type. */
export const checkValidity: SigningCheck = ({ transaction, source }) =>
  ValidationFactory.fromTransaction(transaction)(transaction, source);

/** Ends the run without an alert, because the user has cancelled. A message is shown as a toast. */
export class Cancelled extends Error {}

export type RunStep = 'Checking' | 'Signing' | 'Submitting' | 'Verifying' | 'Result';

export type SigningOutcome =
  | { kind: 'cancelled' }
  /** Nothing was signed. The user may correct the problem and slide again. */
  | { kind: 'refused'; message: string; step: 'Checking' | 'Signing' }
  | SignedOutcome;

export type SignedOutcome =
  /** The request only wanted a signature. */
  | { kind: 'signed' }
  | { kind: 'succeeded' }
  /** The transaction may still succeed, so it must not be paid again. */
  | { kind: 'unconfirmed' }
  /** The transaction has certainly failed. */
  | { kind: 'failed'; code: string; message?: string };

interface SigningRequest {
  /** The transaction on the screen. The run copies it at once. */
  transaction: SignableTransaction;
  source: Account;
  /** `undefined` if the app signs for itself. The transaction is then submitted, and nobody gets a report. */
  payload?: Payload;
  /** Their questions come in this order. */
  checks: readonly SigningCheck[];
}

interface Callbacks {
  /** Resolves to `true` if the user accepts the risk. Only needed if a check asks. */
  ask?: (warning: Warning) => Promise<boolean>;
  /** After an "unconfirmed" result, there is another one as soon as the ledger proves it. */
  onStep?: (step: RunStep, outcome?: SignedOutcome) => void;
}

const logger = LoggerService.createLogger('Signing');

const { underWay } = SignedRequests;

export class SigningRun {
  readonly transaction: SignableTransaction;
  private readonly accepted: Accepted;
  /** What people would fill in again if they got no result. */
  private readonly payment?: string;
  private readonly checks: readonly SigningCheck[];
  private step: RunStep = 'Checking';
  private callbacks?: Callbacks;
  /** `true` when the backend has the transaction because of a service fee. It might submit it. */
  private isAnnounced = false;
  /** `true` when the identical transaction was sent before and may still arrive. */
  private hasEarlierCopy = false;
  /** `true` when nobody looks at the result any more. */
  private isLeft = false;

  constructor({ transaction, source, payload, checks }: SigningRequest) {
    this.transaction = transaction.acceptedCopy();
    this.transaction.RequestedBy = payload?.getApplicationName();
    this.accepted = { transaction: this.transaction, source, payload };
    // The service fee needs a submission.
    if (!this.isToBeSubmitted()) this.transaction.setServiceFee(0);
    this.payment = paymentOf(this.transaction, source.address);
    this.checks = checks;
  }

  /** Call it once. It never rejects. */
  async start(callbacks: Callbacks = {}): Promise<SigningOutcome> {
    this.callbacks = callbacks;
    const release = Interruptions.holdForSignature();
    const { presence } = AuthenticationService;
    presence.addEventListener('abort', this.onLock);
    try {
      return (await this.sign()) ?? (await this.finish());
    } finally {
      presence.removeEventListener('abort', this.onLock);
      // A signature that couldn't be saved goes nowhere, so people have no result to read.
      release(Boolean(this.transaction.SignedBlob) && !this.transaction.isAborted);
    }
  }

  /**
   * Unlocking the app later isn't an agreement, so the run ends here. If a card is already working, it finishes, and
   * its signature counts.
   */
  private readonly onLock = (): void => {
    if (!isCardAsked() && !this.transaction.SignedBlob) this.leave();
  };

  /** Ends the run because its screen was closed. After the signature, the run continues to its end. */
  leave(): void {
    this.isLeft = true;
    if (!this.transaction.SignedBlob) this.transaction.abort(new Cancelled());
  }

  /** Resolves to `undefined` if there is a signature, and to the outcome otherwise. */
  private async sign(): Promise<SigningOutcome | undefined> {
    const id = this.accepted.payload?.getPayloadUUID();
    if (id && (underWay.has(id) || SignedRequests.has(id))) {
      return { kind: 'refused', message: Localize.t('payload.payloadAlreadySigned'), step: 'Checking' };
    }
    if (id) underWay.add(id);
    try {
      await unless(disk.stopped, unless(this.transaction.agreement, this.checkAndSign()));
    } catch (failure) {
      // Stops a key that is still working, so that it can't sign any more.
      this.transaction.abort(failure);
      return this.endUnsigned(failure);
    } finally {
      if (id) underWay.delete(id);
    }
  }

  private async checkAndSign(): Promise<void> {
    const { transaction, accepted } = this;
    // This is no silence of the node, so it doesn't count as such.
    if (!transaction.isPseudo()) await whenServiceFeeIsSettled(transaction.Account ?? accepted.source.address);
    await withinBesidesQuestions(LONGEST_WAIT, this.check());
    transaction.agreement.throwIfAborted();
    this.enter('Signing');
    await transaction.sign(accepted.source, this.isMultiSign(), this.confirm);
    // Both must be saved before anybody else gets the signature.
    await this.reportSignature();
    if (this.isToBeSubmitted()) this.hasEarlierCopy = await rememberAttempt(this.findPending(), this.payment);
  }

  private async check(): Promise<void> {
    const { transaction, accepted } = this;
    const place = transaction.takePlace(accepted.source);
    const key = findRequiredKey(transaction, accepted.source, this.isMultiSign());
    const checks = this.checks.map((check) => async (ask: Ask) => check(accepted, ask));
    const earlier = () => checkEarlier(place, this.payment);
    // If several of them fail, people read the first reason. For a missing place, a check may know a better one.
    await runChecks([() => checkRequest(accepted.payload), earlier, () => key, ...checks, () => place], this.ask);
    transaction.SigningKey = await key;
  }

  /**
   * Checks again between key and signature, because the question for the key may have been open for hours. Everything
   * must be saved by then: with a full disk, people would only read that the app has to stop, and might pay again. A
   * rejection ends the run and closes the vault.
   */
  private readonly confirm = async (publicKey: string): Promise<void> => {
    const { transaction } = this;
    try {
      const look = checkAgain(this.accepted, publicKey).then(() => disk.settled());
      await within(LONGEST_WAIT, look, Localize.t('payload.notSignedWithoutAnswer'));
      transaction.agreement.throwIfAborted();
    } catch (failure) {
      transaction.abort(failure);
      throw failure;
    }
  };

  private readonly ask = async (warning: Warning): Promise<void> => {
    const { agreement } = this.transaction;
    agreement.throwIfAborted();
    const question = Interruptions.addQuestion(() => true);
    const answer = warning.ask ? warning.ask() : this.callbacks?.ask?.(warning);
    const isAccepted = await answer?.finally(question.remove);
    agreement.throwIfAborted();
    if (!isAccepted) throw new Cancelled();
  };

  /** Returns the outcome after a failure before the signature. The vault rejects without a reason if it was closed. */
  private endUnsigned(failure: unknown): SigningOutcome {
    if (failure instanceof Cancelled && failure.message) Toast(failure.message);
    if (failure === undefined || failure instanceof Cancelled) return { kind: 'cancelled' };
    const step = this.step === 'Signing' ? 'Signing' : 'Checking';
    let message = describeFailure(failure);
    // Nobody has foreseen this failure, so it has no words for people.
    if (message === ErrorMessages.default) {
      logger.error('Before the signature', failure);
      const isCheck = step === 'Checking';
      message = isCheck ? ErrorMessages.unexpectedValidationError : Localize.t('global.unexpectedErrorOccurred');
    }
    if (failure instanceof Overtaken) this.closeAttempts();
    return { kind: 'refused', message, step };
  }

  /** From here on, the transaction may have been paid, whatever error occurs. */
  private async finish(): Promise<SignedOutcome> {
    const { payload } = this.accepted;
    const isWanted = this.isToBeSubmitted();
    const outcome = isWanted ? await this.submit().catch(unconfirmed) : ({ kind: 'signed' } as const);
    // If the signature was withdrawn, the request can be signed again, and there is no result to report yet.
    if (payload?.isSigned() && isWanted) {
      // What can't be saved now is found out again and reported after the next start.
      this.reportResult(payload).catch((failure) => logger.error('The result is not saved', failure));
    }
    if (payload) refreshSignRequests();
    this.enter('Result', outcome);
    return outcome;
  }

  private async submit(): Promise<SignedOutcome> {
    const { transaction } = this;
    this.enter('Submitting');
    const id = this.accepted.payload?.getPayloadUUID() ?? '';
    const answer = await transaction.submit({
      onLeave: () => this.announceServiceFee(),
      onDoubt: () => void SignedRequests.release(id),
    });
    // The node has refused this copy only. The earlier one may still succeed, unless no ledger can accept it any more.
    const mayStillSucceed = this.hasEarlierCopy && !isUseless(answer.engineResult);
    if (answer.outcome === 'refused' && mayStillSucceed) answer.outcome = 'unknown';
    const isRefused = answer.outcome === 'refused';
    if (!isRefused || isMalformed(answer.engineResult)) await SignedRequests.release(id);
    else if (!this.isAnnounced) await SignedRequests.withdraw(id);
    if (!isRefused) {
      this.enter('Verifying');
      await transaction.verify();
    }
    const outcome = this.takeOutcome();
    if (outcome.kind === 'unconfirmed') {
      const search = awaitLateResult(transaction, answer, this.findPending(), () => this.isLeft);
      void search.then((isFound) => isFound && !this.isLeft && this.enter('Result', this.takeOutcome()));
    }
    return outcome;
  }

  /** Returns the result as far as it is known, and lets people feel it. */
  private takeOutcome(): SignedOutcome {
    const { SubmitResult, FinalResult } = this.transaction;
    const { outcome: kind, code = '', message } = FinalResult;
    // Nodes also answer this code while an earlier attempt is still on its way. It must then be remembered.
    if (kind === 'succeeded' || (kind === 'failed' && code === 'tefPAST_SEQ')) this.closeAttempts();
    else if (kind === 'failed' && !this.isLeft) {
      noteFailure(SubmitResult?.hash).catch((failure) => logger.error('The failure is not saved', failure));
    }
    const { hapticFeedback } = CoreRepository.getSettings();
    if (hapticFeedback) VibrateHapticFeedback(kind === 'succeeded' ? 'notificationSuccess' : 'notificationError');
    // The node's message belongs to its first answer. The ledger may have had another result later.
    const isSame = code === SubmitResult?.engineResult;
    return kind === 'failed' ? { kind, code, message: isSame ? message : undefined } : { kind };
  }

  /** Call it when people learn that this payment or an earlier attempt has arrived. */
  private closeAttempts(): void {
    if (this.isLeft) return;
    forgetAttempts(this.payment).catch((failure) => logger.error('The attempts are still remembered', failure));
  }

  private async reportSignature(): Promise<void> {
    const { payload } = this.accepted;
    const { SignedBlob = '', hash = '', SignMethod = '', SignerPubKey = '', SignerAccount = '' } = this.transaction;
    const { node, networkKey } = NetworkService.getConnectionDetails();
    const report = {
      signed_blob: SignedBlob,
      // A claim on a payment channel has no id.
      ...(hash && { tx_id: hash }),
      signmethod: SignMethod,
      signpubkey: SignerPubKey,
      multisigned: this.isMultiSign() ? SignerAccount : '',
      environment: { nodeuri: node, nodetype: networkKey },
    };
    await payload?.patch(report, this.isToBeSubmitted() ? this.findPending() : undefined);
  }

  private findPending(): Pending {
    const { hash = '', firstLedger, JsonForSigning } = this.transaction;
    const { Account, Sequence, TicketSequence, LastLedgerSequence } = JsonForSigning;
    const { node, networkKey } = NetworkService.getConnectionDetails();
    return {
      hash,
      firstLedger,
      lastLedger: Number(LastLedgerSequence),
      to: node,
      nodetype: networkKey,
      account: String(Account),
      sequence: numberOf(Sequence),
      ticket: numberOf(TicketSequence),
    };
  }

  /** The backend gets both transactions before they are submitted. */
  private announceServiceFee(): void {
    const { hash = '', SignedBlob = '', ServiceFeeTx } = this.transaction;
    if (!ServiceFeeTx) return;
    this.isAnnounced = true;
    const { id = '', signedTransaction } = ServiceFeeTx;
    NetworkService.preSubmitTx(hash, SignedBlob, id, signedTransaction, NetworkService.getNetwork().key);
  }

  /**
   * Reports the validated result, or that no ledger can include the transaction. In all other cases the requester has
   * to wait, because it may still be submitted.
   */
  private reportResult(payload: Payload): Promise<void> {
    const { SubmitResult, FinalResult, TransactionResult } = this.transaction;
    if (!TransactionResult.code && !isMalformed(FinalResult.code)) {
      return SignedRequests.lookUp(payload.getPayloadUUID());
    }
    const { node: to = 'UNKNOWN NODE', key: nodetype = 'UNKNOWN NODE' } = SubmitResult?.network ?? {};
    return payload.patch({ dispatched: { to, nodetype, result: FinalResult.code ?? '' } });
  }

  private isToBeSubmitted(): boolean {
    return this.accepted.payload?.shouldSubmit() ?? true;
  }

  private isMultiSign(): boolean {
    return this.accepted.payload?.isMultiSign() ?? false;
  }

  private enter(step: RunStep, outcome?: SignedOutcome): void {
    this.step = step;
    this.callbacks?.onStep?.(step, outcome);
  }
}

/** Ledgers never accept such a transaction, so signing it again doesn't help. The requester has to correct it. */
const isMalformed = (code = ''): boolean => /^(tem|invalidTransaction$)/.test(code);

function unconfirmed(failure: unknown): SignedOutcome {
  logger.error('After the signature', failure);
  return { kind: 'unconfirmed' };
}
