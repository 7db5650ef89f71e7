/**
 * Registers this device with the backend: in the first run, and again when the backend has forgotten it. That happens when
 * the backend has lost its data, or when another one has taken its place.
 */
import { ProfileRepository } from '#/storage/repositories';
import { ApiError } from './api-error';
import { ApiService } from './api-service';
import { BackendService } from './backend-service';
import { PushAccounts } from './push-accounts';

/** By what the backend knows the device. The profile has the same names. */
interface Identity {
  uuid: string;
  deviceUUID: string;
  accessToken: string;
}

class DeviceRegistration {
  async initialize(): Promise<void> {
    ApiService.registerWith(() => this.repeat());
  }

  /** Registers the device, and a new user with it. */
  async register(): Promise<Identity> {
    const { user, device } = await BackendService.initUser();
    return this.activate(user.uuid, device.uuid);
  }

  private async activate(uuid: string, deviceUUID: string): Promise<Identity> {
    const accessToken = await BackendService.activateDevice({ uuid }, { uuid: deviceUUID });
    return { uuid, deviceUUID, accessToken };
  }

  /** The profile stays as it is until the backend has taken the device. */
  private async repeat(): Promise<void> {
    const identity = await this.activateKnown();
    await PushAccounts.markForgotten();
    await ProfileRepository.saveProfile({ ...identity, refreshToken: '', bearerHash: '' });
    void BackendService.restorePushes();
  }

  /**
   * With its old ids the device keeps the sign requests that it has opened, and the accounts that it has proven to own. A
   * backend that refuses them gives new ones.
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

/** An answer that broke off is none: it has status 200 and no code. */
const isRefusal = (failure: unknown) => failure instanceof ApiError && (failure.status !== 200 || failure.code !== -1);

export const Registration = new DeviceRegistration();
