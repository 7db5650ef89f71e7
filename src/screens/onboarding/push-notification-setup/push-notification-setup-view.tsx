/**
 * Asks people to allow notifications, because the app announces sign requests with them.
 */
import { Component } from 'react';
import { Prompt } from '#/app/dialogs';
import { NavigationService } from '#/app/navigation/navigation-service';
import { Navigator } from '#/app/navigation/navigator';
import { AppScreens } from '#/base/constants';
import { Localize } from '#/base/localize';
import { SetupQuestion } from '#/screens/onboarding/setup-question';
import { PushNotificationsService } from '#/services/push-notifications-service';

/**
 * The step can't block the first run: the last screen can be reached with and without the
 * permission.
 */
export class PushNotificationSetupView extends Component<object, { isLoading: boolean }> {
  static screenName = AppScreens.Setup.PushNotification;

  override state = { isLoading: false };

  /**
   * Shared by "Maybe later", a granted permission and "Continue setup" in the prompt.
   */
  nextStep = (): void => {
    Navigator.push(AppScreens.Setup.Finish);
  };

  /**
   * "Maybe later" stays enabled during the request, so people may be on another screen when the
   * answer arrives. The loading state is ended before that is checked, so that "Yes" works again
   * if they come back.
   */
  requestPermission = async (): Promise<void> => {
    this.setState({ isLoading: true });
    const isGranted = await PushNotificationsService.requestPermission();
    this.setState({ isLoading: false });
    // Browsers may hide their own question, and people may have tapped "Maybe later" meanwhile.
    if (NavigationService.getCurrentScreen() !== PushNotificationSetupView.screenName) return;
    // Granted permission leads on without a further tap.
    if (isGranted) {
      this.nextStep();
      return;
    }
    // After a refusal, "Cancel" keeps people on this screen, where they can press "Yes" again.
    // "Continue setup" goes on without notifications.
    Prompt(
      Localize.t('global.error'),
      Localize.t('setupPermissions.pushRegisterError'),
      [
        { text: Localize.t('global.cancel'), style: 'cancel' },
        { text: Localize.t('setupPermissions.continueSetup'), onPress: this.nextStep },
      ],
      { cancelable: true },
    );
  };

  override render() {
    return (
      <SetupQuestion
        later={{ onPress: this.nextStep }}
        picture="ImageNotifications"
        testID="push-notification-setup-view"
        text={Localize.t('setupPermissions.permissionDescription')}
        title={Localize.t('setupPermissions.enableNotifications')}
        yes={{ isLoading: this.state.isLoading, onPress: this.requestPermission }}
      />
    );
  }
}
