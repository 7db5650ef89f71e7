/**
 * Changes the passcode of the app. People enter the old one, and the new one twice.
 */
import { createRef } from 'react';
import { Text, View } from 'react-native';
import { Prompt } from '#/app/dialogs';
import { tell } from '#/app/dialogs/questions';
import { Navigator } from '#/app/navigation/navigator';
import { AppSizes, AppStyles, StyleService } from '#/app/theme';
import { AppScreens } from '#/base/constants';
import { listen } from '#/base/listen';
import { Localize } from '#/base/localize';
import { LoggerService } from '#/base/logger';
import type { Options } from '#/platform/navigation';
import { Frame } from '#/screens/components/frame';
import { AuthenticationService, LockStatus } from '#/services/authentication-service';
import { AccountRepository, CoreRepository } from '#/storage/repositories';
import { SecurePinInput } from '#/ui/kit';
import { Closable } from '#/ui/kit/closable';
import { isStrong } from '#/ui/kit/pin-input/pin-strength';

/**
 * Asks three questions one after another with a single PIN input, and `currentStep` decides how a
 * finished code is used. The old passcode is checked first, then a new one is chosen and kept in
 * `newPasscode`, and a matching repetition starts the change in an overlay, which reports back
 * through callbacks. A mismatch leads back to the choice of a new passcode, and locking the app
 * leads back to the old one. Results that arrive after a wait are therefore compared with the
 * presence in which the code was entered.
 */
const questions = {
  ENTER_OLD_PASSCODE: 'settings.enterOldPasscode',
  ENTER_NEW_PASSCODE: 'settings.enterNewPasscode',
  CONFIRM_NEW_PASSCODE: 'settings.enterNewPasscodeAgain',
} as const;
type Step = keyof typeof questions;

/** The device couldn't compute the hash of the new passcode, so it wasn't stored. */
class NotStored extends Error {}

const logger = LoggerService.createLogger('ChangePasscode');

export class ChangePasscodeView extends Closable<object, { currentStep: Step }> {
  static screenName = AppScreens.Settings.ChangePasscode;
  static options: Options = { bottomTabs: { visible: false } };

  override state: { currentStep: Step } = { currentStep: 'ENTER_OLD_PASSCODE' };
  /**
   * The input keeps its own digits, so this class clears it through the ref and not through props.
   */
  private readonly pinInput = createRef<SecurePinInput>();
  /**
   * Read once when the screen is made, so a later change of the setting doesn't reach an open
   * screen.
   */
  private readonly hapticFeedback = CoreRepository.getSettings().hapticFeedback;
  /** The new passcode, which people must enter again. */
  private newPasscode = '';
  /**
   * A plain field and not state, because it must block a second call at once, without waiting for
   * a render.
   */
  private isChecking = false;

  /**
   * The subscription is handed to `untilClosed`, so that it lasts as long as the screen and no
   * longer.
   */
  override componentDidMount(): void {
    this.untilClosed(listen(AuthenticationService, 'lockStateChange', this.onLock));
  }

  /** Starts again when the app locks. The person who unlocks it with a fingerprint hasn't entered the old passcode. */
  private onLock = (status: LockStatus): void => {
    if (status === LockStatus.LOCKED) this.changeStep('ENTER_OLD_PASSCODE');
  };

  /**
   * The input is cleared in the callback of `setState`, which runs after the new question has been
   * rendered. Digits of the last step can't be taken as part of the next answer.
   */
  private changeStep(currentStep: Step): void {
    this.setState({ currentStep }, this.cleanPinInput);
  }

  private cleanPinInput = (): void => this.pinInput.current?.clearInput();

  /**
   * The same input serves all the steps, so the meaning of a code depends on the state at the
   * moment it is finished. For example, the same six digits are checked as the old passcode in the
   * first step and for strength in the second.
   */
  private onPasscodeEntered = (code: string): void => {
    const { currentStep } = this.state;
    if (currentStep === 'ENTER_OLD_PASSCODE') void this.checkOldPasscode(code);
    else if (currentStep === 'ENTER_NEW_PASSCODE') this.checkNewPasscode(code);
    else void this.checkConfirmPasscode(code);
  };

  /** A wrong passcode counts in the same way as on the lock screen. */
  private async checkOldPasscode(code: string): Promise<void> {
    // If people delete a digit and type it again during the check, this must not count as a second attempt.
    if (this.isChecking) return;
    this.isChecking = true;
    // Read before the wait, because the check below must refer to the presence in which the code
    // was entered. If that one has ended, the result is dropped. Otherwise a late success could
    // move on to the new passcode after `onLock` had gone back to the start.
    const { presence } = AuthenticationService;
    try {
      await AuthenticationService.authenticatePasscode(code);
      if (presence.aborted) return;
      this.setState({ currentStep: 'ENTER_NEW_PASSCODE' }, () => this.pinInput.current?.goOn());
    } catch (failure) {
      // Cleared before the alert, so that the input is empty when people return to it.
      // `isChecking` stays set until the alert is answered, because `finally` waits for it too.
      this.cleanPinInput();
      await tell(Localize.t('global.error'), String(failure));
    } finally {
      this.isChecking = false;
    }
  }

  /**
   * `accept` is shared by two ways: a strong code goes through it at once, and a weak one only if
   * people insist. Until then, `newPasscode` and the step don't change.
   */
  private checkNewPasscode(code: string): void {
    const accept = () => {
      this.newPasscode = code;
      this.changeStep('CONFIRM_NEW_PASSCODE');
    };
    if (isStrong(code)) {
      accept();
      return;
    }
    // The alert can't be dismissed without a choice, as that would leave a full input and no next
    // step. It is tied to the current presence, so an old question can't accept a code after that
    // presence has ended.
    Prompt(
      Localize.t('setupPasscode.weakPasscode'),
      Localize.t('setupPasscode.weakPasscodeDescription'),
      [
        { text: Localize.t('setupPasscode.useAnyway'), style: 'destructive', onPress: accept },
        { text: Localize.t('setupPasscode.changePasscode'), onPress: this.cleanPinInput },
      ],
      { cancelable: false, until: AuthenticationService.presence },
    );
  }

  /**
   * On a match, the overlay gets the task and both callbacks, and the rest happens there. The
   * callbacks are arrow functions, so they keep `this` when the overlay calls them.
   */
  private async checkConfirmPasscode(code: string): Promise<void> {
    if (code === this.newPasscode) {
      await Navigator.showOverlay(AppScreens.Overlay.CriticalProcessing, {
        title: Localize.t('global.encrypting'),
        task: this.processChangePasscode,
        onSuccess: this.onChangePasscodeSuccess,
        onError: this.onChangePasscodeError,
      });
      return;
    }
    // As with the old passcode, this is read before the wait. If the app locks while the alert is
    // open, `onLock` has already chosen the first step, and it must not be replaced by the second.
    const { presence } = AuthenticationService;
    this.cleanPinInput();
    // The question changes after the alert, because screen readers don't read an alert if the page changes at the same
    // time.
    await tell(Localize.t('global.error'), Localize.t('settings.newOldPasscodeNotMatch'));
    if (!presence.aborted) this.changeStep('ENTER_NEW_PASSCODE');
  }

  /**
   * A false result is turned into an exception, so that the overlay takes its error path. The
   * class `NotStored` lets that path tell this case from an unexpected failure.
   */
  private processChangePasscode = async (): Promise<void> => {
    if (await AccountRepository.changePasscode(this.newPasscode)) return;
    throw new NotStored('The new passcode has no hash.');
  };

  /**
   * The screen is removed first, so the message appears over the page that people return to.
   */
  private onChangePasscodeSuccess = async (): Promise<void> => {
    await Navigator.remove(this);
    Prompt(Localize.t('global.success'), Localize.t('settings.passcodeChangedSuccess'));
  };

  /**
   * The step isn't changed here. `newPasscode` is still kept, so entering the same code again
   * starts another attempt.
   */
  private onChangePasscodeError = async (failure: unknown): Promise<void> => {
    logger.error('The passcode did not change', failure);
    this.cleanPinInput();
    if (failure instanceof NotStored) {
      await tell(Localize.t('global.error'), Localize.t('setupPasscode.UnableToStoreThePasscode'));
    }
    Prompt(Localize.t('global.error'), Localize.t('global.unexpectedErrorOccurred'));
  };

  override render() {
    return (
      <Frame testID="change-passcode-view" title={Localize.t('settings.changePasscode')}>
        <Text style={[AppStyles.pbold, styles.question]}>{Localize.t(questions[this.state.currentStep])}</Text>
        <View style={styles.pinInput}>
          <SecurePinInput
            accessibilityLabel={Localize.t(questions[this.state.currentStep])}
            enableHapticFeedback={this.hapticFeedback}
            length={6}
            onInputFinish={this.onPasscodeEntered}
            ref={this.pinInput}
            supportBiometric={false}
            virtualKeyboard
          />
        </View>
      </Frame>
    );
  }
}

/**
 * The automatic top margin takes up the free height and pushes the input to the bottom of the
 * page, while the question stays at the top.
 */
const styles = StyleService.create({
  question: { marginTop: 30, paddingHorizontal: AppSizes.paddingSml, textAlign: 'center' },
  pinInput: { flexShrink: 1, marginTop: 'auto', paddingHorizontal: AppSizes.paddingSml, paddingBottom: 20 },
});
