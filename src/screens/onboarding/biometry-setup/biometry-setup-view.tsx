/**
 * Offers to unlock the app with a fingerprint or face, on phones that have a sensor.
 */
import { Component } from 'react';
import { Prompt } from '#/app/dialogs';
import { Navigator } from '#/app/navigation/navigator';
import { AppScreens } from '#/base/constants';
import { BiometryType } from '#/base/enums';
import { Localize } from '#/base/localize';
import { LoggerService } from '#/base/logger';
import { BiometricModule } from '#/platform/modules/biometric';
import { SetupQuestion } from '#/screens/onboarding/setup-question';
import { PushNotificationsService } from '#/services/push-notifications-service';
import { CoreRepository } from '#/storage/repositories';

/**
 * While `chosen` is undefined nothing is being stored and both buttons can be pressed.
 */
interface State {
  /** The method that is being stored. */
  chosen?: BiometryType;
}

export class BiometrySetupView extends Component<object, State> {
  static screenName = AppScreens.Setup.Biometric;

  override state: State = {};
  private readonly logger = LoggerService.createLogger('BiometrySetup');

  /**
   * The sensor comes first, because its result is the value that `nextStep` stores. If there is no
   * sensor or the authentication fails, the prompt appears, nothing is stored and people stay on
   * this step. `nextStep` isn't awaited, so a failure in there doesn't show this prompt.
   */
  onYesPress = async (): Promise<void> => {
    try {
      const sensor = await BiometricModule.isSensorAvailable();
      await BiometricModule.authenticate(Localize.t('global.authenticate'));
      this.nextStep(sensor);
    } catch {
      Prompt(Localize.t('global.invalidAuth'), Localize.t('global.invalidBiometryAuth'));
    }
  };

  onSkipPress = (): void => {
    this.nextStep(BiometryType.None);
  };

  /**
   * Both answers end here: "Yes" with the type of the sensor, "Maybe later" with `None`. The
   * choice is saved before the permission is checked, so it is kept even if the navigation fails.
   */
  nextStep = async (biometricMethod: BiometryType): Promise<void> => {
    CoreRepository.saveSettings({ biometricMethod });
    this.setState({ chosen: biometricMethod });
    try {
      const isGranted = await PushNotificationsService.checkPermission();
      // The question about notifications is left out if they are already allowed.
      Navigator.push(isGranted ? AppScreens.Setup.Finish : AppScreens.Setup.PushNotification);
    } catch (failure) {
      this.logger.error('nextStep', failure);
    } finally {
      // Runs after a failure too. Otherwise the buttons would stay blocked for people who remain
      // here or come back.
      this.setState({ chosen: undefined });
    }
  };

  override render() {
    const { chosen } = this.state;
    // `None` is a choice as well, so it has to be told apart from undefined. With `None`, "Maybe
    // later" shows the progress and "Yes" is disabled; with a sensor type it is the other way
    // round.
    const isSkipping = chosen === BiometryType.None;
    const isSaving = chosen !== undefined && !isSkipping;
    return (
      <SetupQuestion
        later={{ isDisabled: isSaving, isLoading: isSkipping, onPress: this.onSkipPress }}
        picture="ImageBiometric"
        testID="biometric-setup-view"
        text={Localize.t('setupBiometry.biometryDescription')}
        title={Localize.t('setupBiometry.useBiometry')}
        yes={{ isDisabled: isSaving || isSkipping, isLoading: isSaving, onPress: this.onYesPress }}
      />
    );
  }
}
