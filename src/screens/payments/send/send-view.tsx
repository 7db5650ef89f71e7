/**
 * The screen for a payment. People fill in the amount and the recipient, check everything in a summary, and slide to
 * pay.
 */
import type { ComponentType } from 'react';
import { Keyboard, SafeAreaView } from 'react-native';
import { Toast } from '#/app/dialogs';
import { Navigator } from '#/app/navigation/navigator';
import { onReturn } from '#/app/state/on-return';
import { AppStyles } from '#/app/theme';
import { AppScreens } from '#/base/constants';
import { Localize, type TranslationKey } from '#/base/localize';
import { onBackKey } from '#/platform/back-key';
import type { Form, Options } from '#/platform/navigation';
import { CurrentStep } from '#/screens/components/current-step';
import { NetworkLabel } from '#/screens/components/network-label/network-label';
import { SubmittingView } from '#/screens/components/outcome/submitting-view';
import { followAccounts } from '#/screens/components/use-accounts';
import { onNetworkLeft } from '#/screens/components/use-network';
import { Header } from '#/ui/kit';
import { Closable } from '#/ui/kit/closable';
import { DetailsStep } from './details-step';
import { RecipientStep } from './recipient-step';
import { ResultStep } from './result-step';
import { refresh } from './second-look';
import { SendContext } from './send-context';
import { type SendProps, SendSession, type Steps } from './send-session';
import { SummaryStep } from './summary-step';

interface StepEntry {
  Step: ComponentType;
  /** A step without a title has no header. */
  title?: TranslationKey;
}

/**
 * Stands outside of the class so that the components stay the same between redraws. Arrow
 * functions created in render() would be new types to React, which would mount the step again each
 * time and lose its state. Submitting, Verifying and Result have no title, so the header with its
 * back button is missing from the moment the payment is on its way.
 */
const steps: Record<Steps, StepEntry> = {
  Details: { Step: DetailsStep, title: 'global.send' },
  Recipient: { Step: RecipientStep, title: 'global.recipient' },
  Summary: { Step: SummaryStep, title: 'global.summary' },
  Submitting: { Step: () => <SubmittingView isVerifying={false} /> },
  Verifying: { Step: () => <SubmittingView isVerifying /> },
  Result: { Step: ResultStep },
};

/** Milliseconds for which people see the screen before they are sent back. */
const glance = 1000;

export class SendView extends Closable<SendProps & { componentId: string }> implements Form {
  static screenName = AppScreens.Transaction.Payment;
  static options: Options = { bottomTabs: { visible: false } };

  /**
   * Created once from the first props; later props don't reach it.
   */
  private readonly session = new SendSession(this.props);

  get isUntouched(): boolean {
    return this.session.isUntouched;
  }

  /**
   * The session isn't React state, so the view draws again through forceUpdate() when the session
   * or the accounts change. An obstacle is settled in the session's constructor, so one look at it
   * is enough: the notice comes after 1000 ms, and the timer is cleared on closing so that it
   * can't remove a screen that people have already left.
   */
  override componentDidMount(): void {
    const redraw = () => this.forceUpdate();
    const { obstacle } = this.session;
    const leaving = obstacle && setTimeout(() => this.leaveWith(Localize.t(obstacle)), glance);
    this.untilClosed(
      this.session.subscribe(redraw),
      // Screens above this one may change who can pay, and how much.
      followAccounts(redraw),
      onReturn(() => void refresh(this.session)),
      onNetworkLeft(({ name: network }) => {
        // A signed payment can't be taken back, so its screen stays to show the result. An
        // unsigned one was prepared for the network that was left.
        if (!this.session.isSigned) this.leaveWith(Localize.t('payload.pleaseSwitchToNetworkAndTryAgain', { network }));
      }),
      // Blocks the back key while a signed payment has no result. People who left now might pay a second time.
      onBackKey(this.props.componentId, () => this.session.isUnderWay),
      () => clearTimeout(leaving),
      () => this.session.close(),
    );
  }

  /**
   * Names this view instead of popping the top one, because the timer or a network change may call
   * it while another screen lies above.
   */
  private leaveWith(notice: string): void {
    Toast(notice);
    void Navigator.remove(this);
  }

  /**
   * Leaves the whole payment from whichever step has a header. It doesn't go back one step, as the
   * session's backToDetails() does.
   */
  private readonly onHeaderBackPress = (): void => {
    Keyboard.dismiss();
    void Navigator.pop();
  };

  /**
   * The context value is the same object at each redraw, so the steps don't learn of changes
   * through it; useSession() subscribes them. The outer view takes touches that no child wants, so
   * a tap beside the fields closes the keyboard.
   */
  override render() {
    const { currentStep } = this.session;
    const { Step, title } = steps[currentStep];
    return (
      <SafeAreaView
        onResponderRelease={() => Keyboard.dismiss()}
        onStartShouldSetResponder={() => true}
        style={AppStyles.container}
        testID="send-view"
      >
        <CurrentStep current={currentStep}>
          {title ? (
            <Header
              centerComponent={{ text: Localize.t(title), extraComponent: <NetworkLabel type="both" /> }}
              leftComponent={{ icon: 'IconChevronLeft', onPress: this.onHeaderBackPress }}
            />
          ) : null}
          <SendContext value={this.session}>
            <Step />
          </SendContext>
        </CurrentStep>
      </SafeAreaView>
    );
  }
}
