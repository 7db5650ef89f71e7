/**
 * The one client of the Kelvo backend. Each request carries a token that is good for this request alone; when the backend
 * wants the tokens renewed, the client does so and asks again.
 */
import { AppConfig, ErrorMessages } from '#/base/constants';
import { SHA256 } from '#/base/crypto';
import { GetDeviceUniqueId } from '#/base/device';
import { ApiUrl, Endpoints } from '#/base/endpoints';
import { LoggerService } from '#/base/logger';
import { NetworkService } from '#/ledger/network/network-service';
import { disk } from '#/platform/disk';
import type { Core } from '#/storage/models/core';
import { ProfileRepository } from '#/storage/repositories';
import { addressOf, type Parameters } from './api-address';
import { ApiError } from './api-error';
import { type Reply, readReply } from './api-reply';

/** The backend wants the tokens renewed. */
const staleToken = 890;
const maxAttempts = 2;
/** Milliseconds. */
const pollInterval = 100;

/** Browsers name themselves. Some would send another name, but not before the backend has allowed that header. */
const isBrowser = 'document' in globalThis;

const wait = (milliseconds: number) => new Promise((resolve) => setTimeout(resolve, milliseconds));

class ApiClient {
  readonly userAgent = AppConfig.appName;
  timeoutSec = 100;
  private accessToken?: string;
  private bearerHash?: string;
  /** Counts the requests. The backend takes no number twice. */
  private idempotencyInt = 0;
  private isRefreshingToken = false;
  private uniqueDeviceIdentifier = '';
  private readonly logger = LoggerService.createLogger('Api');

  async initialize(settings?: Core): Promise<void> {
    const profile = settings?.initialized ? ProfileRepository.getProfile() : undefined;
    if (profile) {
      // Sends its request only after the fields below are set.
      if (!profile.refreshToken) this.updateRefreshToken();
      this.accessToken = profile.accessToken;
      this.bearerHash = profile.bearerHash;
      this.idempotencyInt = profile.idempotency;
    }
    this.uniqueDeviceIdentifier = GetDeviceUniqueId();
  }

  setToken(accessToken: string): void {
    if (accessToken) this.accessToken = accessToken;
  }

  setBearerHash(bearerHash: string): void {
    if (bearerHash) this.bearerHash = bearerHash;
  }

  async generateAuthToken(): Promise<string> {
    const counter = ++this.idempotencyInt;
    const { accessToken, bearerHash } = this;
    ProfileRepository.updateIdempotency(counter);
    // A counter that was sent but not kept would be sent again after a restart.
    await disk.settled();
    const digest = await SHA256(`${accessToken}${this.uniqueDeviceIdentifier}${counter}`);
    return `Bearer ${[accessToken, counter, digest, bearerHash].filter(Boolean).join('.')}`;
  }

  /** Gives the answer; fails with an `ApiError` when the backend refuses or talks nonsense. */
  async fetch(
    endpoint: string,
    method: string,
    params?: Parameters,
    body?: object | string,
    headers?: Record<string, string>,
    attempts = 0,
  ): Promise<Reply> {
    if (attempts >= maxAttempts) throw new ApiError('Tried the request multiple time, giving up...');
    const isRefreshCall = endpoint === Endpoints.RefreshToken;
    await this.waitForRefreshToken(isRefreshCall);
    if (!method || !endpoint) throw new ApiError('Missing params method or endpoint (ApiService.fetch).');
    const address = addressOf(ApiUrl, endpoint, params);
    const { bearerHash } = this;

    return new Promise((resolve, reject) => {
      const timer = setTimeout(() => reject(new Error(ErrorMessages.timeout)), this.timeoutSec * 1000);
      this.send(address, method.toUpperCase(), body, headers)
        .finally(() => clearTimeout(timer))
        .catch(async (failure: unknown) => {
          this.logger.error(`fetch ${address}`, failure);
          if (isRefreshCall || !(failure instanceof ApiError) || failure.code !== staleToken) throw failure;
          // Somebody else may have renewed them since.
          if (!this.isRefreshingToken && bearerHash === this.bearerHash) await this.updateRefreshToken();
          await wait(pollInterval);
          return this.fetch(endpoint, method, params, body, headers, attempts + 1);
        })
        .then(resolve, reject);
    });
  }

  /** Renews the refresh token. A failure is only logged: the calls that wait find out for themselves. */
  async updateRefreshToken(): Promise<void> {
    this.isRefreshingToken = true;
    try {
      const profile = ProfileRepository.getProfile();
      const body = profile?.bearerHash ? { refresh_token: profile.refreshToken } : {};
      const reply = await this.fetch(Endpoints.RefreshToken, 'POST', undefined, body);
      const { refresh_token: refreshToken, bearer_hash: bearerHash } = reply;
      if (typeof refreshToken !== 'string' || typeof bearerHash !== 'string') throw new Error('There are no tokens.');
      if (refreshToken && refreshToken !== profile?.refreshToken) {
        await ProfileRepository.saveProfile({ refreshToken, bearerHash });
        this.setBearerHash(bearerHash);
      }
    } catch (failure) {
      this.logger.error('updateRefreshToken', failure);
    } finally {
      this.isRefreshingToken = false;
    }
  }

  private async waitForRefreshToken(isRefreshCall: boolean): Promise<void> {
    if (isRefreshCall) return;
    do await wait(pollInterval);
    while (this.isRefreshingToken);
  }

  private async send(address: string, method: string, body?: object | string, headers?: Record<string, string>) {
    const standard = {
      ...(!isBrowser && { 'User-Agent': this.userAgent }),
      'Content-Type': 'application/json',
      'X-Kelvo-Net': NetworkService.getNetwork().key,
      ...(this.accessToken && { Authorization: await this.generateAuthToken() }),
    };
    const response = await fetch(address, {
      method,
      headers: { ...standard, ...headers },
      body: typeof body === 'object' ? JSON.stringify(body) : body,
      credentials: 'omit',
      // Neither the device's tokens nor what somebody signs is to lie in the browser's cache.
      cache: 'no-store',
    }).catch((cause: unknown) => {
      // The browser's own words mean nothing to the user.
      throw new Error('Kelvo could not reach its server. Please check your connection and try again.', { cause });
    });
    return readReply(response);
  }
}

export const ApiService = new ApiClient();
