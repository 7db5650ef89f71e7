/**
 * Registers this device with the backend on the first run, and again when the backend has forgotten it. This happens
 * when the backend has lost its data or was replaced by another one.
 */
import { oneAtATime } from '#/platform/one-at-a-time';
import { ProfileRepository } from '#/storage/repositories';
import { ApiError } from './api-error';
import { ApiService } from './api-service';
import { BackendService } from './backend-service';
import { PushAccounts } from './push-accounts';

/** The ids and the tokens with which the backend recognises the device. They have the same names in the profile. */
interface Identity {
  uuid: string;
  deviceUUID: string;
  accessToken: string;
  /** Empty until the next refresh, as is `bearerHash`. The earlier ones belong to the earlier access token. */
  refreshToken: string;
  bearerHash: string;
}

/** The HTTP statuses of a backend that is too busy or isn't running. They don't mean that the ids are refused. */
const unavailable = [429, 502, 503, 504];

class DeviceRegistration {
  async initialize(): Promise<void> {
    ApiService.registerWith(() => this.repeat());
  }

  /** Registers a new user with this device. Calls at the same time share the new user. */
  readonly register = oneAtATime(async (): Promise<Identity> => {
    const { user, device } = await BackendService.initUser();
    return this.activate(user.uuid, device.uuid);
  });

  private async activate(uuid: string, deviceUUID: string): Promise<Identity> {
    const accessToken = await BackendService.activateDevice({ uuid }, { uuid: deviceUUID });
    return { uuid, deviceUUID, accessToken, refreshToken: '', bearerHash: '' };
  }

  /** Registers the device again. The profile only changes after the backend has accepted the device. */
  private async repeat(): Promise<void> {
    const identity = await this.activateKnown();
    await PushAccounts.markForgotten();
    await ProfileRepository.saveProfile(identity);
    // Proves that the backend accepts the new token. If it doesn't, each call below would register the device again.
    await ApiService.refresh();
    void BackendService.restorePushes();
  }

  /**
   * Registers the device with its old ids, so that it keeps the sign requests that it has opened and the accounts whose
   * ownership it has proven. If the backend refuses the ids, the device gets new ones.
   */
  private async activateKnown(): Promise<Identity> {
    const { uuid = '', deviceUUID = '' } = ProfileRepository.getProfile() ?? {};
    try {
      return await this.activate(uuid, deviceUUID);
    } catch (failure) {
      if (!isRefusal((failure as Error).cause)) throw failure;
      return this.register();
    }
  }
}

/** Returns `false` for incomplete answers, and while the backend is unavailable. */
function isRefusal(failure: unknown): boolean {
  if (!(failure instanceof ApiError)) return false;
  const { code, status = 200 } = failure;
  return !unavailable.includes(status) && (code !== -1 || (status >= 400 && status < 500));
}

export const Registration = new DeviceRegistration();
