/**
 * The one client of the Kelvo backend. Each request carries a token that is good for this request alone. When the backend
 * wants the tokens renewed, or has forgotten the device, the client sees to that and sends the request again.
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
/** The backend doesn't know the token: it has lost its data, or another backend has taken its place. */
const unknownToken = 401;
const maxAttempts = 2;
/** Milliseconds. */
const pollInterval = 100;

/** Browsers name themselves. Some would send another name, but not before the backend has allowed that header. */
const isBrowser = 'document' in globalThis;

/** The calls by which a device registers. They carry no token. */
const registrationCalls: string[] = [Endpoints.AddUser, Endpoints.ActivateDevice];

interface Tokens {
  accessToken?: string;
  bearerHash?: string;
}

const isStale = (failure: unknown) => failure instanceof ApiError && failure.code === staleToken;

const isUnknown = (failure: unknown) =>
  failure instanceof ApiError && !isStale(failure) && [failure.status, failure.code].includes(unknownToken);

const wait = (milliseconds: number) => new Promise((resolve) => setTimeout(resolve, milliseconds));

class ApiClient {
  readonly userAgent = AppConfig.appName;
  timeoutSec = 100;
  private accessToken?: string;
  private bearerHash?: string;
  /** Counts the requests. The backend takes no number twice. */
  private idempotencyInt = 0;
  private isRefreshingToken = false;
  private register?: () => Promise<void>;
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

  /** `register` runs when the backend has forgotten the device. It ends with a call of `setToken`, or fails. */
  registerWith(register: () => Promise<void>): void {
    this.register = register;
  }

  setToken(accessToken: string): void {
    if (!accessToken) return;
    this.accessToken = accessToken;
    // It belongs to the token before.
    this.bearerHash = undefined;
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
    const isRegistrationCall = registrationCalls.includes(endpoint);
    const isRenewalCall = isRegistrationCall || endpoint === Endpoints.RefreshToken;
    await this.waitForRefreshToken(isRenewalCall);
    if (!method || !endpoint) throw new ApiError('Missing params method or endpoint (ApiService.fetch).');
    const address = addressOf(ApiUrl, endpoint, params);
    const tokens = { accessToken: this.accessToken, bearerHash: this.bearerHash };

    return new Promise((resolve, reject) => {
      const timer = setTimeout(() => reject(new Error(ErrorMessages.timeout)), this.timeoutSec * 1000);
      this.send(address, method.toUpperCase(), isRegistrationCall, body, headers)
        .finally(() => clearTimeout(timer))
        .catch(async (failure: unknown) => {
          this.logger.error(`fetch ${address}`, failure);
          // A call that is refused with new tokens would be refused with the next ones, too.
          const isHopeless = isRenewalCall || (isUnknown(failure) && attempts > 0);
          if (isHopeless || !(await this.replaceTokens(failure, tokens))) throw failure;
          await wait(pollInterval);
          return this.fetch(endpoint, method, params, body, headers, attempts + 1).catch((second: unknown) => {
            throw isUnknown(second) ? failure : second;
          });
        })
        .then(resolve, reject);
    });
  }

  /** If a call has failed because of its tokens, replaces them. Gives whether to send the call again. */
  private async replaceTokens(failure: unknown, { accessToken, bearerHash }: Tokens): Promise<boolean> {
    // Other calls fail because of the same tokens, and one of them may have replaced them since.
    if (isStale(failure)) {
      if (bearerHash === this.bearerHash) await this.updateRefreshToken();
      return true;
    }
    if (!isUnknown(failure) || !accessToken) return false;
    if (accessToken === this.accessToken) await this.renew(() => this.registerAgain());
    return accessToken !== this.accessToken;
  }

  /** One renewal serves all calls that need it. A failure is only logged: those calls find out for themselves. */
  private async renew(work: () => Promise<void>): Promise<void> {
    if (this.isRefreshingToken) return this.waitForRefreshToken(false);
    this.isRefreshingToken = true;
    try {
      await work();
    } catch (failure) {
      this.logger.error('updateRefreshToken', failure);
    } finally {
      this.isRefreshingToken = false;
    }
  }

  private async waitForRefreshToken(isRenewalCall: boolean): Promise<void> {
    if (isRenewalCall) return;
    do await wait(pollInterval);
    while (this.isRefreshingToken);
  }

  /** Never fails. A device that the backend has forgotten is registered again. */
  updateRefreshToken(): Promise<void> {
    const refresh = () =>
      this.refresh().catch((failure) => {
        if (!isUnknown(failure)) throw failure;
        return this.registerAgain();
      });
    return this.renew(refresh);
  }

  private async registerAgain(): Promise<void> {
    await this.register?.();
    await this.refresh();
  }

  private async refresh(): Promise<void> {
    const profile = ProfileRepository.getProfile();
    const body = profile?.bearerHash ? { refresh_token: profile.refreshToken } : {};
    const reply = await this.fetch(Endpoints.RefreshToken, 'POST', undefined, body);
    const { refresh_token: refreshToken, bearer_hash: bearerHash } = reply;
    if (typeof refreshToken !== 'string' || typeof bearerHash !== 'string') throw new Error('There are no tokens.');
    if (refreshToken && refreshToken !== profile?.refreshToken) {
      await ProfileRepository.saveProfile({ refreshToken, bearerHash });
      this.setBearerHash(bearerHash);
    }
  }

  private async send(
    address: string,
    method: string,
    isRegistrationCall: boolean,
    body?: object | string,
    headers?: Record<string, string>,
  ) {
    const standard = {
      ...(!isBrowser && { 'User-Agent': this.userAgent }),
      'Content-Type': 'application/json',
      'X-Kelvo-Net': NetworkService.getNetwork().key,
      ...(this.accessToken && !isRegistrationCall && { Authorization: await this.generateAuthToken() }),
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
