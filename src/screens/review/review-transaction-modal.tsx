/**
 * Shows a sign request from the review to the result. Requests of every sender go through this modal.
 */
import type { ComponentType } from 'react';
import { Linking } from 'react-native';
import { Prompt } from '#/app/dialogs';
import { Navigator } from '#/app/navigation/navigator';
import { AppScreens } from '#/base/constants';
import { listen } from '#/base/listen';
import { Localize } from '#/base/localize';
import type { SignableTransaction } from '#/ledger/model/factory';
import { NetworkService } from '#/ledger/network/network-service';
import { onBackKey } from '#/platform/back-key';
import type { Form } from '#/platform/navigation';
import { Arrivals } from '#/services/links/arrivals';
import type { Payload } from '#/services/payload/payload';
import { refreshSignRequests } from '#/services/payload/refresh-sign-requests';
import { AccountRepository } from '#/storage/repositories';
import { Closable } from '#/ui/kit/closable';
import { ErrorView } from './error-view';
import { PreflightStep } from './preflight-step';
import { ResultStep } from './result-step';
import { type Review, ReviewContext } from './review-context';
import { ReviewSession, type Steps } from './review-session';
import { ReviewStep } from './review-step';
import { SubmittingStep } from './submitting-step';

export interface ReviewTransactionModalProps {
  payload: Payload;
  /**
   * The address for which the Kiplet was opened. It signs, unless the request names another account, the ledger only
   * accepts another one, or the user selects one.
   */
  account?: string;
  /** One of these three is called after the modal has closed. Without `onDecline`, a refusal calls `onClose`. */
  onResolve?: (transaction: SignableTransaction, payload: Payload) => void;
  onDecline?: (payload: Payload) => void;
  onClose?: () => void;
}

const steps: Record<Steps, ComponentType> = {
  Preflight: PreflightStep,
  Review: ReviewStep,
  Submitting: SubmittingStep,
  Verifying: SubmittingStep,
  Result: ResultStep,
};

export class ReviewTransactionModal
  extends Closable<ReviewTransactionModalProps, { hasFailed: boolean }>
  implements Form
{
  static screenName = AppScreens.Modal.ReviewTransaction;

  /** `hasFailed` becomes `true` when a step can't be drawn. */
  override state = { hasFailed: false };
  private readonly session = new ReviewSession(this.props.payload, this.props.account);
  private isLeaving = false;

  /** `true` after a failure, because people can only close the review then. */
  get isUntouched(): boolean {
    return this.session.failure !== undefined;
  }

  static getDerivedStateFromError() {
    return { hasFailed: true };
  }

  override componentDidMount(): void {
    this.untilClosed(
      onBackKey(ReviewTransactionModal.screenName, this.onBack),
      this.session.subscribe(() => this.forceUpdate()),
      listen(NetworkService, 'networkChange', this.session.begin),
      listen(NetworkService, 'definitionsChange', this.readAgain),
      listen(AccountRepository, 'accountUpdate', this.session.onAccountUpdate),
    );
  }

  override componentDidCatch(failure: unknown): void {
    this.session.fail(failure);
  }

  override componentWillUnmount(): void {
    super.componentWillUnmount();
    this.session.endRun();
    if (this.isLeaving) return;
    // Something else has closed the modal, such as the Kiplet that has sent the request.
    if (this.session.isSigned) this.tellResolved();
    else this.tellClosed();
  }

  /** If a step couldn't be drawn, this also draws it again. */
  private readAgain = (): void => {
    if (this.session.readAgain()) this.setState({ hasFailed: false });
  };

  /** Only the first call has an effect. */
  private async leave(tell: () => void): Promise<void> {
    if (this.isLeaving) return;
    this.isLeaving = true;
    this.session.endRun();
    await Navigator.dismissModal(ReviewTransactionModal.screenName);
    tell();
  }

  private tellResolved = (): void => {
    const { transaction, payload } = this.session;
    // The requester hasn't got the signature, so the request is still open.
    if (!payload.isGenerated() && !payload.isSigned()) this.tellClosed();
    else if (transaction) this.props.onResolve?.(transaction, payload);
  };

  private tellClosed = (): void => this.props.onClose?.();

  private tellDeclined = (): void => {
    const { onClose, onDecline, payload } = this.props;
    if (onDecline) onDecline(payload);
    else onClose?.();
  };

  private decline = (): void => {
    if (this.isLeaving) return;
    const declined = this.session.decline();
    void this.leave(() => void declined.then(this.tellDeclined));
  };

  private onClose = (): void => {
    const closed = () => {
      refreshSignRequests();
      void this.leave(this.tellClosed);
    };
    this.session.close({ closed, declined: this.decline });
  };

  private onFinish = (): void => {
    if (this.isLeaving) return;
    const address = this.props.payload.getReturnURL();
    // This must happen during the press. Later, a browser would block the page as a pop-up.
    if (address) {
      Linking.openURL(address).catch(() =>
        Prompt(Localize.t('global.error'), Localize.t('global.unableOpenReturnURL')),
      );
    }
    void this.leave(this.tellResolved);
  };

  /** Closes the review and opens the screen that adds an account. The request stays open. */
  private onAddAccount = async (): Promise<void> => {
    if (this.isLeaving) return;
    this.isLeaving = true;
    this.isLeaving = await Arrivals.makeRoomAbove(AppScreens.Account.Add, ReviewTransactionModal.screenName);
    if (this.isLeaving) void Navigator.push(AppScreens.Account.Add);
  };

  private onBack = (): true => {
    if (this.session.failure !== undefined || this.session.currentStep === 'Review') this.onClose();
    return true;
  };

  override render() {
    const { session, onClose, onFinish, onAddAccount } = this;
    const { hasFailed } = this.state;
    if (session.failure !== undefined || (hasFailed && !session.isSigned)) {
      return <ErrorView errorMessage={session.failure} onBackPress={onClose} />;
    }
    const Step = steps[session.currentStep];
    const review: Review = { session, onClose, onFinish, onAddAccount, isPlain: hasFailed };
    return (
      <ReviewContext value={review}>
        <Step key={session.round} />
      </ReviewContext>
    );
  }
}
