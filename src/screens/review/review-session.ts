/**
 * The state of one review, without anything that draws: the draft that people read and fill in, the signer, and the
 * result.
 */

import { Keyboard } from 'react-native';
import { Prompt } from '#/app/dialogs';
import { Navigator } from '#/app/navigation/navigator';
import { AppScreens } from '#/base/constants';
import { describeFailure } from '#/base/failure';
import { Localize } from '#/base/localize';
import type { SignableTransaction } from '#/ledger/model/factory';
import { NetworkService } from '#/ledger/network/network-service';
import { Observed } from '#/screens/components/observed';
import { Standstill } from '#/screens/components/standstill';
import { confirmInAlert } from '#/screens/overlays/alert/confirm-in-alert';
import { decline } from '#/services/payload/decline';
import { PayloadOrigin } from '#/services/payload/origins';
import type { Payload } from '#/services/payload/payload';
import { RefusedHere } from '#/services/payload/payload-errors';
import { isOnNetwork } from '#/services/payload/signed-form';
import { type RunStep, type SignedOutcome, type SigningOutcome, SigningRun } from '#/services/signing/signing-run';
import type { Account } from '#/storage/models/account';
import { reviewChecks } from './checks';
import { checkForcedNetwork, checkNetworkID, findAccounts, isForSigner, type RequiredAction } from './preflight';
import { listedSigners } from './signer-list';

export type Steps = 'Preflight' | 'Review' | 'Submitting' | 'Verifying' | 'Result';

/** The transaction under review, and the accounts that may sign it. */
export interface Draft {
  transaction: SignableTransaction;
  accounts: Account[];
  source: Account;
}

export class ReviewSession extends Observed {
  currentStep: Steps = 'Preflight';
  /** The number of drafts until now. Each draft gets new components, so that nothing is kept from the one before. */
  round = 0;
  requiredAction?: RequiredAction;
  draft?: Draft;
  /** The account that was selected when the draft was made. */
  private firstSource?: Account;
  /** `false` while a template waits for something. */
  isReady = true;
  /** Each draft has a new one, so that an earlier draft doesn't block it. */
  standstill = new Standstill();
  /** The reason why the review has ended. */
  failure?: string;
  /** `true` if the requester isn't to blame for `failure`. The request then stays open. */
  private isRefusedHere = false;
  outcome?: SignedOutcome;
  /** `true` if the network knew the transaction's type when the draft was made. */
  private isUnderstood = false;
  private run?: SigningRun;
  /**
   * The key of the only network on which the request can be signed. Requests of the app itself belong to the network on
   * which they were made, because their amounts mean something else on another one.
   */
  private readonly forcedNetwork?: string;

  constructor(
    readonly payload: Payload,
    /** If a Kiplet asks: the address for which it was opened. */
    private readonly account?: string,
  ) {
    super();
    const own = payload.isGenerated() ? NetworkService.getNetwork().key : undefined;
    this.forcedNetwork = payload.getForcedNetwork() ?? own;
    this.begin();
  }

  /**
   * Templates call this after they have changed the draft. After the slide, the screen keeps showing what was accepted.
   */
  readonly redraw = (): void => {
    if (!this.standstill.isOn) this.changed();
  };

  get isSigned(): boolean {
    return Boolean(this.run?.transaction.SignedBlob);
  }

  /** The signed transaction, or the draft before the signature. */
  get transaction(): SignableTransaction | undefined {
    return this.isSigned ? this.run?.transaction : this.draft?.transaction;
  }

  /** Starts the review with a new draft, because choices for one network may be wrong on another one. */
  readonly begin = (): void => {
    if (this.isSigned) return;
    this.endRun();
    this.currentStep = 'Preflight';
    this.standstill = new Standstill(() => this.changed());
    this.draft = undefined;
    this.isReady = true;
    this.round += 1;
    this.isUnderstood = isOnNetwork(this.payload.payload.request_json);
    this.runPreflight();
  };

  private runPreflight(): void {
    this.requiredAction = undefined;
    try {
      this.requiredAction = checkForcedNetwork(this.forcedNetwork) ?? checkNetworkID(this.payload) ?? this.open();
    } catch (failure) {
      this.fail(failure);
    }
    this.changed();
  }

  /**
   * The account may have been funded, or the app may know its regular key now. After a switch to a new network, it
   * knows no regular keys at first.
   */
  readonly onAccountUpdate = (): void => {
    if (this.requiredAction) this.runPreflight();
    else this.redraw();
  };

  /**
   * Starts the review again if the request couldn't be understood before. The definitions of a new network arrive late,
   * and the request may need them. Returns `true` if the review has started again.
   */
  readAgain(): boolean {
    if (this.run || (this.isUnderstood && this.failure === undefined)) return false;
    this.failure = undefined;
    this.isRefusedHere = false;
    this.begin();
    return true;
  }

  private open(): RequiredAction | undefined {
    // This device has signed the request, but the requester may not know it yet. If people saw the request again, they
    // could think that it isn't paid.
    if (this.payload.isSigned()) throw new RefusedHere(Localize.t('payload.payloadAlreadySigned'));
    const transaction = this.payload.getTransaction();
    const found = findAccounts(this.payload, transaction, this.account);
    if ('kind' in found) return found;
    this.draft = { ...found, transaction };
    this.firstSource = found.source;
    this.setSource(found.source);
    this.currentStep = 'Review';
    if (this.payload.isMultiSign() && !this.payload.isPseudoTransaction()) void this.preferListed();
  }

  /**
   * Selects a signer who is on the signer list and hasn't signed yet. It does nothing if people have selected another
   * one before the ledger answers.
   */
  private async preferListed(): Promise<void> {
    const { draft } = this;
    if (!draft) return;
    const { Account = '', Signers = [] } = draft.transaction;
    const listed = await listedSigners(Account).catch((): string[] => []);
    const hasSigned = (address: string) => Signers.some(({ Account }) => Account === address);
    const source = [draft.source, ...draft.accounts].find(
      ({ address }) => listed.includes(address) && !hasSigned(address),
    );
    if (source && this.draft === draft) this.setSource(source);
  }

  /**
   * Selects the only account that can sign, as soon as the ledger has told which one that is. Has no effect if the
   * request names an account, or if people have selected another one meanwhile.
   */
  readonly preferSource = (address: string): void => {
    const { draft, payload } = this;
    const source = draft?.accounts.find((account) => account.address === address);
    const isOpen = !payload.payload.request_json.Account && draft?.source === this.firstSource;
    if (source && isOpen) this.setSource(source);
  };

  /** Has no effect after the signature, because the request can't be declined any more. */
  fail(failure: unknown): void {
    if (this.isSigned) return;
    this.endRun();
    this.failure = describeFailure(failure);
    this.isRefusedHere = failure instanceof RefusedHere;
    this.changed();
  }

  readonly setSource = (source: Account): void => {
    if (!this.draft || this.standstill.isOn) return;
    const { transaction } = this.draft;
    if (isForSigner(this.payload, transaction)) transaction.Account = source.address;
    this.draft = { ...this.draft, source };
    this.changed();
  };

  readonly setReady = (isReady: boolean): void => {
    if (this.isReady === isReady) return;
    this.isReady = isReady;
    this.redraw();
  };

  readonly setServiceFee = (drops: number): void => this.draft?.transaction.setServiceFee(drops);

  /** Called by the slide. Does nothing while another run is going on. */
  readonly accept = async (): Promise<void> => {
    const { draft, payload } = this;
    if (!draft || this.run || !this.isReady) return;
    await this.standstill.during(async () => {
      const { transaction, source } = draft;
      const run = new SigningRun({ transaction, source, payload, checks: reviewChecks });
      this.run = run;
      const outcome = await run.start({ ask: confirmInAlert, onStep: this.follow });
      // The review may have started again meanwhile.
      if (this.run !== run || (outcome.kind !== 'cancelled' && outcome.kind !== 'refused')) return;
      this.run = undefined;
      if (outcome.kind === 'refused') tellRefusal(outcome);
    });
  };

  private readonly follow = (step: RunStep, outcome?: SignedOutcome): void => {
    if (step === 'Checking' || step === 'Signing') return;
    this.outcome = outcome;
    this.currentStep = step;
    this.changed();
  };

  /** Stops the run, unless the transaction is signed already. */
  endRun(): void {
    this.run?.leave();
    if (!this.isSigned) this.run = undefined;
  }

  /** Asks people whether they want to decline the request, unless that is clear. */
  close(leave: { closed: () => void; declined: () => void }): void {
    Keyboard.dismiss();
    this.endRun();
    this.changed();
    const { payload, failure } = this;
    const isUnasked = failure !== undefined || payload.getOrigin() === PayloadOrigin.KIPLET;
    if (payload.isGenerated() || payload.isSigned() || payload.isInvalid || this.isRefusedHere) leave.closed();
    else if (isUnasked || payload.isPseudoTransaction()) leave.declined();
    else {
      const answers = { onClose: leave.closed, onDecline: leave.declined };
      void Navigator.showOverlay(AppScreens.Overlay.RequestDecline, answers);
    }
  }

  decline(): Promise<void> {
    return decline(this.payload, this.failure === undefined ? 'USER' : 'APP', this.failure);
  }
}

function tellRefusal({ message: text, step }: Extract<SigningOutcome, { kind: 'refused' }>): void {
  if (step === 'Signing') Prompt(Localize.t('global.error'), text);
  else void Navigator.showAlertModal({ type: 'error', text, buttons: [{ text: Localize.t('global.ok') }] });
}
