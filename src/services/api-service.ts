/**
 * Sends all requests to the Kelvo backend. Each request has a token that is valid only once. If the backend asks for
 * new tokens or has forgotten the device, this client renews them and sends the request again.
 */
import { AppConfig, ErrorMessages } from '#/base/constants';
import { SHA256 } from '#/base/crypto';
import { GetDeviceUniqueId } from '#/base/device';
import { ApiUrl, Endpoints } from '#/base/endpoints';
import { LoggerService } from '#/base/logger';
import { within } from '#/base/within';
import { NetworkService } from '#/ledger/network/network-service';
import { disk } from '#/platform/disk';
import type { Core } from '#/storage/models/core';
import { ProfileRepository } from '#/storage/repositories';
import { addressOf, type Parameters } from './api-address';
import { ApiError } from './api-error';
import type { BackendReply } from './api-reply';
import { BackendPresence } from './backend-presence';

/** The backend's error code for tokens that must be renewed. */
const staleToken = 890;
/**
 * The HTTP status or error code for a token that the backend doesn't know, because it has lost its data or was replaced
 * by another backend.
 */
const unknownToken = 401;
/** In milliseconds. */
const pollInterval = 100;

/**
 * Browsers set the `User-Agent` header themselves. If the app set another one, some browsers would first ask the
 * backend whether it allows this header.
 */
const isBrowser = 'document' in globalThis;

/** The calls that register a device. They have no token yet. */
const registrationCalls: string[] = [Endpoints.AddUser, Endpoints.ActivateDevice];

/** The calls that only ask, although they send a body. */
const longQuestions: string[] = [
  Endpoints.MultiAccountNativeInfo,
  Endpoints.NftDetails,
  Endpoints.Ping,
  Endpoints.ServiceFee,
];

const isStale = (failure: unknown) => failure instanceof ApiError && failure.code === staleToken;

const isUnknown = (failure: unknown) =>
  failure instanceof ApiError && !isStale(failure) && [failure.status, failure.code].includes(unknownToken);

interface ApiRequest extends Pick<RequestInit, 'method' | 'signal'> {
  body?: object | string;
  headers?: Record<string, string>;
}

class ApiClient {
  readonly userAgent = AppConfig.appName;
  timeoutSec = 100;
  /** The seconds for which all calls wait for new tokens. After that, they try the tokens that they have. */
  renewalSec = 10;
  /** Only ever replaced as a whole, so that a refused call can tell whether there are newer ones. */
  private tokens: { accessToken?: string; bearerHash?: string } = {};
  /** The number of requests so far. The backend accepts each number only once. */
  private idempotencyInt = 0;
  private isRefreshingToken = false;
  /** `true` if the last renewal took too long. Its answer may be lost, so calls that were refused before try again. */
  private isRenewalLate = false;
  /** The renewals that the backend hasn't answered yet. */
  private readonly renewals = new Set<AbortController>();
  private register?: () => Promise<void>;
  private readonly logger = LoggerService.createLogger('Api');

  async initialize(settings?: Core): Promise<void> {
    const profile = settings?.initialized ? ProfileRepository.getProfile() : undefined;
    if (profile) {
      this.tokens = { accessToken: profile.accessToken, bearerHash: profile.bearerHash };
      this.idempotencyInt = profile.idempotency;
    }
    // The request needs the present network, and `NetworkService` may not know it yet.
    if (profile && !profile.refreshToken) setTimeout(() => this.updateRefreshToken());
  }

  /** `register` runs when the backend has forgotten the device. It gives the client new tokens, or fails. */
  registerWith(register: () => Promise<void>): void {
    this.register = register;
  }

  setToken(accessToken: string): void {
    // The old hash belongs to the old token.
    if (accessToken) this.tokens = { accessToken };
  }

  setBearerHash(bearerHash: string): void {
    if (bearerHash) this.tokens = { ...this.tokens, bearerHash };
  }

  async generateAuthToken(): Promise<string> {
    const counter = ++this.idempotencyInt;
    const { accessToken, bearerHash } = this.tokens;
    ProfileRepository.updateIdempotency(counter);
    // The number must be stored before it is sent. Otherwise the app could send it again after a restart.
    await disk.settled();
    const digest = await SHA256(`${accessToken}${GetDeviceUniqueId()}${counter}`);
    return `Bearer ${[accessToken, counter, digest, bearerHash].filter(Boolean).join('.')}`;
  }

  /** Resolves to the answer. Rejects with an `ApiError` if the backend refuses the call or its answer can't be read. */
  async fetch(
    endpoint: string,
    method: string,
    params?: Parameters,
    body?: object | string,
    headers?: Record<string, string>,
    attempts = 0,
  ): Promise<BackendReply> {
    const isRegistrationCall = registrationCalls.includes(endpoint);
    if (!isRegistrationCall) await this.waitForRefreshToken();
    if (!method || !endpoint) throw new ApiError('Missing params method or endpoint (ApiService.fetch).');
    const address = addressOf(ApiUrl, endpoint, params);
    const { tokens } = this;

    try {
      return await this.send(endpoint, address, { method: method.toUpperCase(), body, headers });
    } catch (failure) {
      this.logger.error(`fetch ${address}`, failure);
      const mayRenew = attempts < (this.isRenewalLate ? 2 : 1);
      // If new tokens didn't help, the backend refuses this call for another reason.
      const isRefused = isUnknown(failure) && Boolean(tokens.accessToken) && mayRenew;
      if (isRegistrationCall || !(isStale(failure) || isRefused)) throw failure;
      // Other calls fail because of the same tokens, so one of them may have replaced the tokens or be doing so.
      if (!this.isRefreshingToken && tokens === this.tokens) {
        // New tokens didn't help this call. Even newer ones would only make other calls fail.
        if (!mayRenew) throw new ApiError('Tried the request multiple time, giving up...');
        void this.updateRefreshToken();
      }
      return this.fetch(endpoint, method, params, body, headers, attempts + 1).catch((second: unknown) => {
        throw isRefused && isUnknown(second) ? failure : second;
      });
    }
  }

  /**
   * Replaces the tokens, once for all calls that need it. Registers the device again if the backend has forgotten it.
   * A failure is only logged, because the waiting calls then fail themselves. Late tokens are still used.
   */
  async updateRefreshToken(): Promise<void> {
    if (this.isRefreshingToken) return;
    this.isRefreshingToken = true;
    const renewal = this.refresh()
      .catch((failure) => {
        if (!isUnknown(failure)) throw failure;
        return this.register?.();
      })
      .catch((failure) => this.logger.error('updateRefreshToken', failure));
    this.isRenewalLate = await within(this.renewalSec, renewal, ErrorMessages.timeout).then(
      () => false,
      () => true,
    );
    this.isRefreshingToken = false;
  }

  private async waitForRefreshToken(): Promise<void> {
    do await new Promise((resolve) => setTimeout(resolve, pollInterval));
    while (this.isRefreshingToken);
  }

  /** Only for `updateRefreshToken` and the registration, because no other call may run meanwhile. */
  async refresh(): Promise<void> {
    const profile = ProfileRepository.getProfile();
    const body = profile?.bearerHash ? { refresh_token: profile.refreshToken } : {};
    const earlier = [...this.renewals];
    const renewal = new AbortController();
    this.renewals.add(renewal);
    const { RefreshToken } = Endpoints;
    const answer = this.send(RefreshToken, ApiUrl + RefreshToken, { method: 'POST', body }, renewal);
    const reply = await answer.finally(() => this.renewals.delete(renewal));
    // The backend accepts only the tokens that it has made last, so older ones must not replace these.
    for (const late of earlier) late.abort();
    const { refresh_token: refreshToken, bearer_hash: bearerHash } = reply;
    if (typeof refreshToken !== 'string' || typeof bearerHash !== 'string') throw new Error('There are no tokens.');
    if (refreshToken && refreshToken !== profile?.refreshToken) {
      await ProfileRepository.saveProfile({ refreshToken, bearerHash });
      this.setBearerHash(bearerHash);
    }
    // A later renewal may still be under way, but the waiting calls don't need it.
    this.isRefreshingToken = false;
  }

  /** After the time limit the request ends, because it would keep one of the few connections that browsers allow. */
  private send(
    endpoint: string,
    address: string,
    request: ApiRequest,
    end = new AbortController(),
  ): Promise<BackendReply> {
    const hasToken = !registrationCalls.includes(endpoint);
    const send = (signal: AbortSignal) => this.request(address, { ...request, signal }, hasToken);
    // Questions change nothing, so they may be sent several times.
    const isQuestion = request.method === 'GET' || longQuestions.includes(endpoint);
    const reply = isQuestion ? BackendPresence.ask(endpoint, send, end.signal) : BackendPresence.send(send, end.signal);
    return within(this.timeoutSec, reply, ErrorMessages.timeout).finally(() => end.abort());
  }

  private async request(address: string, { body, headers, ...request }: ApiRequest, hasToken: boolean) {
    const standard = {
      ...(!isBrowser && { 'User-Agent': this.userAgent }),
      'Content-Type': 'application/json',
      'X-Kelvo-Net': NetworkService.getNetwork().key,
      ...(this.tokens.accessToken && hasToken && { Authorization: await this.generateAuthToken() }),
    };
    return fetch(address, {
      ...request,
      headers: { ...standard, ...headers },
      body: typeof body === 'object' ? JSON.stringify(body) : body,
      credentials: 'omit',
      // The browser must not store the device's tokens or what people sign.
      cache: 'no-store',
    }).catch((cause: unknown) => {
      // Users wouldn't understand the browser's own message.
      throw new Error('Kelvo could not reach its server. Please check your connection and try again.', { cause });
    });
  }
}

export const ApiService = new ApiClient();
