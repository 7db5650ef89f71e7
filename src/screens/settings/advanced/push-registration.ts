/**
 * Sends the device's push token to the backend again, for people who get no push messages.
 */
import { Linking } from 'react-native';
import { Prompt, tellOutcome } from '#/app/dialogs';
import { AppScreens } from '#/base/constants';
import { Localize } from '#/base/localize';
import { LoggerService } from '#/base/logger';
import { needed } from '#/base/within';
import { Navigation } from '#/platform/navigation';
import { oneAtATime } from '#/platform/one-at-a-time';
import { BackendService } from '#/services/backend-service';
import { PushNotificationsService } from '#/services/push-notifications-service';

/**
 * Runs one registration from start to end: permission, token, update of the backend, message.
 * Without permission it stops early and offers the system settings. Later failures share one error
 * message, and the log keeps the cause. The exported function wraps `register`, so overlapping
 * presses share a run.
 */
const logger = LoggerService.createLogger('PushRegistration');

/** If people press the button again while this is running, there is still only one result. */
export const reRegisterPushToken = oneAtATime(register);

async function register(): Promise<void> {
  // Made before the first wait, so that it covers the whole run. Both outcome messages below
  // receive it.
  const stay = Navigation.untilLeft(AppScreens.Settings.Advanced);
  // The request is made only if the check finds no permission, so people who already agreed aren't
  // asked again.
  const isPermitted =
    (await PushNotificationsService.checkPermission()) || (await PushNotificationsService.requestPermission());
  if (!isPermitted) {
    Prompt(Localize.t('global.error'), Localize.t('global.pushErrorPermissionMessage'), [
      { text: Localize.t('global.approvePermissions'), onPress: () => void Linking.openSettings() },
      { text: Localize.t('global.cancel'), style: 'cancel' },
    ]);
    return;
  }
  try {
    const devicePushToken = await PushNotificationsService.getToken();
    // Thrown inside the `try`, so a missing token ends with the same log and message as a failed
    // update.
    if (!devicePushToken) throw new Error('The device has no push token.');
    await needed(BackendService.updateDevice({ devicePushToken }));
    tellOutcome(
      stay,
      Localize.t('global.success'),
      Localize.t('settings.successfullyReRegisteredForPushNotifications'),
    );
  } catch (failure) {
    logger.error('reRegisterPushToken', failure);
    tellOutcome(stay, Localize.t('global.error'), Localize.t('settings.unableToReRegisteredForPushNotifications'));
  }
}
