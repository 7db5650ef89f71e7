/**
 * What the app asks of the Kelvo backend, one operation a call.
 */
import { Platform } from 'react-native';
import { Navigator } from '#/app/navigation/navigator';
import { GetAppReadableVersion } from '#/base/app-utils';
import { AppScreens } from '#/base/constants';
import { GetDeviceUniqueId } from '#/base/device';
import { Endpoints } from '#/base/endpoints';
import { Localize } from '#/base/localize';
import { LoggerService } from '#/base/logger';
import { NetworkService } from '#/ledger/network/network-service';
import { CoreRepository, ProfileRepository } from '#/storage/repositories';
import type { Reply } from './api-reply';
import { ApiService } from './api-service';
import { PushNotificationsService } from './push-notifications-service';

export interface Registered {
  uuid: string;
}

class Backend {
  private readonly logger = LoggerService.createLogger('Backend');

  /** Registers a new user with this device. */
  async initUser(): Promise<{ user: Registered; device: Registered }> {
    const { user, device } = await ApiService.fetch(Endpoints.AddUser, 'POST');
    if (!isRegistered(user) || !isRegistered(device)) throw new Error('Cannot add the device to the Kelvo');
    NetworkService.setUserId(device.uuid);
    return { user, device };
  }

  /** Gives the token that all later requests are signed with. */
  async activateDevice(user: Registered, device: Registered): Promise<string> {
    try {
      const body = {
        uniqueDeviceIdentifier: GetDeviceUniqueId(),
        devicePlatform: Platform.OS,
        devicePushToken: await PushNotificationsService.getToken(),
      };
      const headers = { Authorization: `${user.uuid}.${device.uuid}` };
      const { accessToken } = await ApiService.fetch(Endpoints.ActivateDevice, 'POST', undefined, body, headers);
      if (typeof accessToken !== 'string' || !accessToken) throw new Error('There is no access token.');
      ApiService.setToken(accessToken);
      return accessToken;
    } catch (failure) {
      this.logger.error('activateDevice', failure);
      throw new Error('Cannot active the device!', { cause: failure });
    }
  }

  /** Tells the backend that the app is in use, and learns what has changed there. Never fails. */
  async ping(): Promise<void> {
    try {
      const reply = await ApiService.fetch(Endpoints.Ping, 'POST', undefined, {
        appVersion: GetAppReadableVersion(),
        appLanguage: Localize.getCurrentLocale(),
        appCurrency: CoreRepository.getAppCurrency(),
        devicePushToken: await PushNotificationsService.getToken(),
      });
      if (reply.auth) await this.takeProfile(reply);
      if ('badge' in reply) await PushNotificationsService.updateBadge(reply.badge);
    } catch (failure) {
      this.logger.error('ping', failure);
    }
  }

  private async takeProfile(reply: Reply): Promise<void> {
    await ProfileRepository.saveProfile({ ...readProfile(reply), lastSync: new Date() });
    const { signedTOSVersion } = ProfileRepository.getProfile() ?? {};
    if (signedTOSVersion && signedTOSVersion < Number(reply.tosAndPrivacyPolicyVersion)) {
      const options = { modalPresentationStyle: 'fullScreen', modal: { swipeToDismiss: false } } as const;
      await Navigator.showModal(AppScreens.Settings.TermOfUse, { asModal: true }, options);
    }
  }
}

const textOf = (value: unknown) => (typeof value === 'string' && value !== '' ? value : undefined);

const isRegistered = (value: unknown): value is Registered => textOf(Object(value).uuid) !== undefined;

/** The two ids prove later who owns an account: better an old profile than one without them. */
function readProfile({ auth, env }: Reply) {
  const { user, device } = Object(auth);
  const uuid = textOf(Object(user).uuidv4);
  const deviceUUID = textOf(Object(device).uuidv4);
  if (!uuid || !deviceUUID || !env) throw new Error('The answer to the ping is incomplete.');
  const swapNetworks = textOf(Object(env).swapNetworks);
  return { uuid, deviceUUID, swapNetworks, username: textOf(user.name), slug: textOf(user.slug) };
}

export const BackendService = new Backend();
