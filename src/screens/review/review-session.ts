/**
 * The review of one request, without anything that draws: the draft that people read and complete, who signs it, and what
 * has become of it.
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
import { PayloadOrigin } from '#/services/payload/origins';
import type { Payload } from '#/services/payload/payload';
import { refreshSignRequests } from '#/services/payload/refresh-sign-requests';
import { isOnNetwork } from '#/services/payload/signed-form';
import { type Outcome, type RunStep, SigningRun, type Warning } from '#/services/signing/signing-run';
import type { Account } from '#/storage/models/account';
import { reviewChecks } from './checks';
import { checkForcedNetwork, checkNetworkID, findAccounts, isForSigner, type RequiredAction } from './preflight';
import { listedSigners } from './signer-list';

export type Steps = 'Preflight' | 'Review' | 'Submitting' | 'Verifying' | 'Result';

/** The transaction that is reviewed, and who may sign it. */
export interface Draft {
  transaction: SignableTransaction;
  accounts: Account[];
  source: Account;
}

type Signed = Extract<Outcome, { kind: 'signed' | 'succeeded' | 'unconfirmed' | 'failed' }>;

export class ReviewSession extends Observed {
  currentStep: Steps = 'Preflight';
  /** Counts the drafts. What was drawn for one knows nothing of the next. */
  round = 0;
  requiredAction?: RequiredAction;
  draft?: Draft;
  /** A template still waits for something. */
  isReady = true;
  /** Of the draft: another one can be used at once. */
  standstill = new Standstill();
  /** Ends the review. The requester is told. */
  failure?: string;
  outcome?: Signed;
  /** The network knew the type when the request was read. */
  private isUnderstood = false;
  private run?: SigningRun;
  /** What the app made itself holds for the network that it was made on: elsewhere its amounts mean something else. */
  private readonly forcedNetwork?: string;

  constructor(
    readonly payload: Payload,
    /** The address that the Kiplet was opened for, if one asks. */
    private readonly account?: string,
  ) {
    super();
    const own = payload.isGenerated() ? NetworkService.getNetwork().key : undefined;
    this.forcedNetwork = payload.getForcedNetwork() ?? own;
    this.begin();
  }

  /** For templates that have written into the draft. What was accepted stays on the screen. */
  readonly redraw = (): void => {
    if (!this.standstill.isOn) this.changed();
  };

  get isSigned(): boolean {
    return Boolean(this.run?.transaction.SignedBlob);
  }

  /** What was signed. Before that, the draft. */
  get transaction(): SignableTransaction | undefined {
    return this.isSigned ? this.run?.transaction : this.draft?.transaction;
  }

  /** With a new draft: what was chosen for one network says nothing about another. */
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

  /** An account was funded, or the app has learnt of its regular key. On a new network, it knows none at first. */
  readonly onAccountUpdate = (): void => {
    if (this.requiredAction) this.runPreflight();
    else this.redraw();
  };

  /** On a network that the app has never seen, a request may make sense only now. Answers whether it began anew. */
  readAgain(): boolean {
    if (this.run || (this.isUnderstood && this.failure === undefined)) return false;
    this.failure = undefined;
    this.begin();
    return true;
  }

  private open(): RequiredAction | undefined {
    // By this device, and whoever asked may not have heard of it. To offer it again would look as if it were unpaid.
    if (this.payload.isSigned()) throw new Error(Localize.t('payload.payloadAlreadySigned'));
    const transaction = this.payload.getTransaction();
    const found = findAccounts(this.payload, transaction, this.account);
    if ('kind' in found) return found;
    this.draft = { ...found, transaction };
    this.setSource(found.source);
    this.currentStep = 'Review';
    if (this.payload.isMultiSign() && !this.payload.isPseudoTransaction()) void this.preferListed();
  }

  /** Begins with a signer whose signature counts and is missing, unless one was chosen before the ledger has told them. */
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

  /** Before the signature only: afterwards nothing may look as if it could be refused. */
  fail(failure: unknown): void {
    if (this.isSigned) return;
    this.endRun();
    this.failure = describeFailure(failure);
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

  /** The slide. One at a time. */
  readonly accept = async (): Promise<void> => {
    const { draft, payload } = this;
    if (!draft || this.run || !this.isReady) return;
    await this.standstill.during(async () => {
      const { transaction, source } = draft;
      const run = new SigningRun({ transaction, source, payload, checks: reviewChecks });
      this.run = run;
      const outcome = await run.start({ ask, onStep: this.follow });
      // Another review may have begun.
      if (this.run !== run) return;
      if (outcome.kind === 'cancelled' || outcome.kind === 'refused') {
        this.run = undefined;
        if (outcome.kind === 'refused') tellRefusal(outcome);
      } else {
        this.outcome = outcome;
        this.currentStep = 'Result';
      }
    });
  };

  private readonly follow = (step: RunStep): void => {
    if (step !== 'Submitting' && step !== 'Verifying') return;
    this.currentStep = step;
    this.changed();
  };

  /** What was signed goes its way. */
  endRun(): void {
    if (this.isSigned) return;
    this.run?.leave();
    this.run = undefined;
  }

  /** Asks what becomes of the request, where that is open. */
  close(leave: { closed: () => void; declined: () => void }): void {
    Keyboard.dismiss();
    this.endRun();
    this.changed();
    const { payload } = this;
    if (payload.isGenerated() || payload.isSigned() || payload.isInvalid) leave.closed();
    else if (payload.getOrigin() === PayloadOrigin.KIPLET || payload.isPseudoTransaction()) leave.declined();
    else {
      const answers = { onClose: leave.closed, onDecline: leave.declined };
      void Navigator.showOverlay(AppScreens.Overlay.RequestDecline, answers);
    }
  }

  decline(): void {
    this.payload.reject(this.failure === undefined ? 'USER' : 'APP', this.failure);
    refreshSignRequests();
  }
}

/** Answers whether the user takes the risk. The safe answer stands out. */
function ask({ back, proceed, ...alert }: Warning): Promise<boolean> {
  return new Promise((resolve) => {
    const buttons = [
      { text: back, type: 'dismiss' as const, onPress: () => resolve(false) },
      { text: proceed, type: 'continue' as const, light: true, onPress: () => resolve(true) },
    ];
    Navigator.showAlertModal({ ...alert, buttons }).then((isShown) => isShown || resolve(false));
  });
}

function tellRefusal({ message: text, step }: Extract<Outcome, { kind: 'refused' }>): void {
  if (step === 'Signing') Prompt(Localize.t('global.error'), text);
  else void Navigator.showAlertModal({ type: 'error', text, buttons: [{ text: Localize.t('global.ok') }] });
}
