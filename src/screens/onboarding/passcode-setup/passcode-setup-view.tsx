/**
 * The steps in which a new user chooses the passcode of the app: an explanation, the passcode, and the passcode again.
 */
import { createRef } from 'react';
import { LayoutAnimation, Text, View } from 'react-native';
import { Prompt, Toast, VibrateHapticFeedback } from '#/app/dialogs';
import { Navigator } from '#/app/navigation/navigator';
import { AppStyles, StyleService } from '#/app/theme';
import { AppScreens } from '#/base/constants';
import { BiometryType } from '#/base/enums';
import { Localize } from '#/base/localize';
import { LoggerService } from '#/base/logger';
import { onBackKey } from '#/platform/back-key';
import { BiometricModule } from '#/platform/modules/biometric';
import { CurrentStep } from '#/screens/components/current-step';
import { SetupExplanation } from '#/screens/onboarding/setup-explanation';
import { SetupFrame } from '#/screens/onboarding/setup-frame';
import { OnboardingStyles } from '#/screens/onboarding/styles';
import { PushNotificationsService } from '#/services/push-notifications-service';
import { CoreRepository } from '#/storage/repositories';
import { Button, SecurePinInput } from '#/ui/kit';
import { Closable } from '#/ui/kit/closable';
import { isStrong } from '#/ui/kit/pin-input/pin-strength';
import { styles } from './styles';

/**
 * The constant and the type below share one name, so `Steps` can be used both for values and as
 * the type of a step.
 */
export const Steps = {
  EXPLANATION: 'EXPLANATION',
  ENTER_PASSCODE: 'ENTER_PASSCODE',
  CONFIRM_PASSCODE: 'CONFIRM_PASSCODE',
} as const;
export type Steps = (typeof Steps)[keyof typeof Steps];

interface State {
  currentStep: Steps;
  /**
   * The first entry, after it was accepted. It isn't stored anywhere else, and is deleted half a second after its hash
   * is stored.
   */
  passcode: string;
  /**
   * Either empty or equal to `passcode`, because `checkPasscodeConfirm` stores matching digits
   * only.
   */
  passcodeConfirm: string;
  /**
   * True from the press on "Save" until the state is reset. Blocks the back button, the back key
   * and a submit from the keypad.
   */
  isLoading: boolean;
}

/**
 * Used for the input and for `isComplete`. With two different lengths, a full input might never
 * count as complete.
 */
const passcodeLength = 6;
/**
 * Serves as the first state and as the reset after saving, so it has to list every field:
 * `setState` would keep the old value of a missing one.
 */
const start: State = { currentStep: Steps.EXPLANATION, passcode: '', passcodeConfirm: '', isLoading: false };

/**
 * One screen runs through three steps that are kept in the state, not in the navigation. The input
 * reports full entries to `onPasscodeEnter`, which checks them and puts accepted ones in the
 * state. `isComplete` then enables the button, and `onNext` moves on or saves.
 */
export class PasscodeSetupView extends Closable<{ componentId: string }, State> {
  static screenName = AppScreens.Setup.Passcode;

  override state = start;
  private readonly pinInput = createRef<SecurePinInput>();
  /**
   * Read once when the screen is created, so a later change of the setting has no effect here.
   */
  private readonly hapticFeedback = CoreRepository.getSettings().hapticFeedback;
  private readonly logger = LoggerService.createLogger('PasscodeSetup');

  override componentDidMount(): void {
    // Returning true keeps the screen open. In the explanation the key leaves the screen as usual;
    // in the other steps it goes back one step, and during saving it does nothing.
    const backKey = onBackKey(this.props.componentId, () => {
      const { currentStep, isLoading } = this.state;
      if (currentStep === Steps.EXPLANATION) return false;
      if (!isLoading) this.onBack();
      return true;
    });
    this.untilClosed(backKey);
  }

  /**
   * Called when the input is full. Only the step tells whether the digits are the first entry or
   * the repetition.
   */
  onPasscodeEnter = (digits: string): void => {
    const { currentStep } = this.state;
    if (currentStep === Steps.ENTER_PASSCODE) this.checkPasscode(digits);
    else if (currentStep === Steps.CONFIRM_PASSCODE) this.checkPasscodeConfirm(digits);
  };

  /** Once a digit is deleted, the passcode isn't complete any more. */
  onDelete = (): void => {
    // In the confirmation, only the repetition is emptied. The first entry must stay, as it is
    // what the next digits are compared with.
    if (this.state.currentStep === Steps.ENTER_PASSCODE) this.setState({ passcode: '' });
    else this.setState({ passcodeConfirm: '' });
  };

  /**
   * Doesn't check the entry itself. The button and the keypad look at `isComplete` before they
   * call it, and "Use anyway" calls it once the digits are in the state.
   */
  onNext = (): void => {
    const { currentStep } = this.state;
    if (currentStep === Steps.EXPLANATION) this.goTo({ currentStep: Steps.ENTER_PASSCODE });
    else if (currentStep === Steps.ENTER_PASSCODE) this.goTo({ currentStep: Steps.CONFIRM_PASSCODE });
    else this.onFinishStep();
  };

  /**
   * Both entries are emptied on each step back, so going from the confirmation to the first entry
   * means choosing the passcode anew. It isn't called in the explanation, which has no back button
   * and leaves the back key alone.
   */
  onBack = (): void => {
    const isEntry = this.state.currentStep === Steps.ENTER_PASSCODE;
    const currentStep = isEntry ? Steps.EXPLANATION : Steps.ENTER_PASSCODE;
    this.goTo({ currentStep, passcode: '', passcodeConfirm: '' });
  };

  onFinishStep = async (): Promise<void> => {
    this.setState({ isLoading: true });
    try {
      await this.savePasscode();
    } catch (failure) {
      this.logger.error('onFinishStep', failure);
      Prompt(Localize.t('global.error'), Localize.t('global.unexpectedErrorOccurred'));
    } finally {
      // Runs after success and failure alike, so people who come back, or who stay after an error,
      // find the explanation and empty entries. `isLoading` stays true for these 500 ms, which
      // keeps a second save from starting.
      setTimeout(() => this.setState(start), 500);
    }
  };

  /**
   * Stores the passcode and chooses the next screen. A passcode that couldn't be stored gets its
   * own message and a plain return; anything thrown goes to `onFinishStep`, which shows the
   * general one.
   */
  private async savePasscode(): Promise<void> {
    const hash = await CoreRepository.setPasscode(this.state.passcode);
    // A hash alone isn't enough: the settings are read again and must hold the same one. Without
    // this check, people could go on with a passcode that the app doesn't have.
    if (!hash || CoreRepository.getSettings().passcode !== hash) {
      Prompt(Localize.t('global.error'), Localize.t('setupPasscode.UnableToStoreThePasscode'));
      return;
    }
    if (await this.isBiometricSupported()) {
      Navigator.push(AppScreens.Setup.Biometric);
      return;
    }
    // Without a sensor the biometry step is left out, so its two tasks are done here: storing a
    // method, and choosing between the notification step and the last one.
    CoreRepository.saveSettings({ biometricMethod: BiometryType.None });
    const isGranted = await PushNotificationsService.checkPermission();
    Navigator.push(isGranted ? AppScreens.Setup.Finish : AppScreens.Setup.PushNotification);
  }

  /**
   * A rejection means that no sensor can be used, so it becomes false and isn't an error. The type
   * of the sensor is dropped; the biometry step asks for it again.
   */
  isBiometricSupported = (): Promise<boolean> =>
    BiometricModule.isSensorAvailable().then(
      () => true,
      () => false,
    );

  private checkPasscode(digits: string): void {
    // `then` runs once the digits are in the state. "Use anyway" passes `onNext` and so moves
    // straight to the confirmation, while a strong passcode waits for the button.
    const accept = (then?: () => void) => {
      VibrateHapticFeedback('impactLight');
      this.setState({ passcode: digits }, then);
    };
    if (isStrong(digits)) {
      accept();
      return;
    }
    // Also forgets a passcode that was accepted before, because the keypad is empty now.
    const change = () => this.setState({ passcode: '' }, this.cleanPinInput);
    // Not cancelable, because one of the two buttons has to decide: until then the digits are in
    // the input but not accepted into the state.
    Prompt(
      Localize.t('setupPasscode.weakPasscode'),
      Localize.t('setupPasscode.weakPasscodeDescription'),
      [
        { text: Localize.t('setupPasscode.useAnyway'), style: 'destructive', onPress: () => accept(this.onNext) },
        { text: Localize.t('setupPasscode.changePasscode'), onPress: change },
      ],
      { type: 'default', cancelable: false },
    );
  }

  /**
   * After a mismatch people start over with the first entry, since the typing error may have been
   * in either one. For example, 135790 and then 135791 empties both and returns to
   * `ENTER_PASSCODE`.
   */
  private checkPasscodeConfirm(digits: string): void {
    if (digits === this.state.passcode) {
      VibrateHapticFeedback('impactLight');
      this.setState({ passcodeConfirm: digits });
      return;
    }
    Toast(Localize.t('setupPasscode.passcodeDoNotMatch'));
    VibrateHapticFeedback('notificationError');
    this.goTo({ currentStep: Steps.ENTER_PASSCODE, passcode: '', passcodeConfirm: '' });
  }

  private goTo(state: Partial<State>): void {
    // Has to come before `setState`, because it animates the next change of the layout. The input
    // is cleared in the callback, when the new step is already rendered.
    LayoutAnimation.easeInEaseOut();
    this.setState((previous) => ({ ...previous, ...state }), this.cleanPinInput);
  }

  cleanPinInput = (): void => {
    // The explanation has no input, so the ref can be null when `goTo` leads there.
    this.pinInput.current?.clearInput();
  };

  override render() {
    const { currentStep } = this.state;
    return (
      <CurrentStep current={currentStep}>
        {currentStep === Steps.EXPLANATION ? this.renderExplanation() : this.renderEntry()}
      </CurrentStep>
    );
  }

  private renderExplanation() {
    const go = (
      <Button label={Localize.t('global.okLetsGo')} onPress={this.onNext} style={AppStyles.flex1} testID="go-button" />
    );
    return (
      <SetupFrame footer={go} testID="passcode-setup-view" title={Localize.t('setupPasscode.setupAPasscode')}>
        <SetupExplanation
          picture={StyleService.getImage('ImagePincode')}
          text={Localize.t('setupPasscode.passCodeDescription')}
        />
      </SetupFrame>
    );
  }

  /**
   * Serves both entries. The step decides on the title and on the label of the button, and the
   * warning is shown with the first entry only.
   */
  private renderEntry() {
    const isEntry = this.state.currentStep === Steps.ENTER_PASSCODE;
    const prompt = isEntry ? 'setupPasscode.setPasscode' : 'setupPasscode.repeatPasscode';
    return (
      <SetupFrame footer={this.renderStepButtons()} testID="passcode-setup-view" title={Localize.t(prompt)}>
        {isEntry ? (
          <Text style={[AppStyles.subtext, OnboardingStyles.explanation, AppStyles.colorPrimary]}>
            {Localize.t('setupPasscode.warnNeedPasscode')}
          </Text>
        ) : null}
        <View style={styles.pinInput}>
          <SecurePinInput
            ref={this.pinInput}
            accessibilityLabel={Localize.t(prompt)}
            condensed
            enableHapticFeedback={this.hapticFeedback}
            length={passcodeLength}
            onDelete={this.onDelete}
            onInputFinish={this.onPasscodeEnter}
            onSubmit={() => this.isComplete && !this.state.isLoading && this.onNext()}
            supportBiometric={false}
            virtualKeyboard
          />
        </View>
      </SetupFrame>
    );
  }

  private get isComplete(): boolean {
    const { currentStep, passcode, passcodeConfirm } = this.state;
    // In the first step six accepted digits are enough. In the confirmation, `passcode` is still
    // full but `passcodeConfirm` starts empty, so the result is false until the same digits were
    // repeated.
    return passcode.length === passcodeLength && (currentStep === Steps.ENTER_PASSCODE || passcode === passcodeConfirm);
  }

  private renderStepButtons() {
    const { currentStep, isLoading } = this.state;
    const isEntry = currentStep === Steps.ENTER_PASSCODE;
    return (
      <>
        <View style={AppStyles.flex1}>
          <Button
            accessibilityLabel={Localize.t('global.back')}
            icon="IconChevronLeft"
            isDisabled={isLoading}
            light
            onPress={this.onBack}
            testID="back-button"
          />
        </View>
        <View style={AppStyles.flex3}>
          <Button
            isDisabled={!this.isComplete}
            isLoading={isLoading}
            label={Localize.t(isEntry ? 'global.next' : 'global.save')}
            onPress={this.onNext}
            testID="next-button"
          />
        </View>
      </>
    );
  }
}
