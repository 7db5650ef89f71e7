/**
 * All calls of the Kelvo backend, one function for each. They reject with the error of `ApiService`, unless their
 * comment says otherwise.
 */
import { Platform } from 'react-native';
import { NavigationService } from '#/app/navigation/navigation-service';
import { Navigator } from '#/app/navigation/navigator';
import { AppService, AppStateStatus } from '#/app/state/app-service';
import { onReturn } from '#/app/state/on-return';
import { GetAppReadableVersion } from '#/base/app-utils';
import { AppScreens } from '#/base/constants';
import { GetDeviceUniqueId } from '#/base/device';
import { Endpoints } from '#/base/endpoints';
import { isRecent } from '#/base/is-recent';
import { Localize } from '#/base/localize';
import { LoggerService } from '#/base/logger';
import { StringTypeCheck } from '#/base/strings';
import { numberOf, recordOf } from '#/base/unknown';
import { needed } from '#/base/within';
import type { BaseLedgerObject } from '#/ledger/model/objects/ledger-object';
import { LedgerService, type SubmittedTo } from '#/ledger/network/ledger-service';
import { NetworkService } from '#/ledger/network/network-service';
import { Navigation } from '#/platform/navigation';
import { oneAtATime } from '#/platform/one-at-a-time';
import { CoreRepository, ProfileRepository } from '#/storage/repositories';
import type { Parameters } from './api-address';
import type { BackendReply } from './api-reply';
import { ApiService } from './api-service';
import { askTwice } from './ask-twice';
import { AuthenticationService } from './authentication-service';
import { BackendPresence } from './backend-presence';
import * as replies from './backend-replies';
import { takeLate } from './late-answers';
import { findOfferedTokens } from './offered-tokens';
import type { Payload } from './payload/payload';
import { SignedRequests } from './payload/signed-requests';
import { PushAccounts } from './push-accounts';
import { PushNotificationsService } from './push-notifications-service';
import { storeTokenDetails, tokenOf } from './token-details';

interface Registered {
  uuid: string;
}

/** The price of one unit of the native asset. */
export interface CurrencyRate {
  /** 0 if the backend doesn't know the rate. */
  rate: number;
  code: string;
  symbol?: string;
  /** Seconds since 1970. */
  lastSync: number;
}

/** The seconds for which a rate is reused. */
const RATE_LIFETIME = 60;

/** Collectors have many thousands of NFTs. The answer about all of them would be longer than the app accepts. */
const MOST_TOKENS = 1000;

const get = (endpoint: string, parameters?: Parameters) => ApiService.fetch(endpoint, 'GET', parameters);

const post = (endpoint: string, body: object, parameters?: Parameters) =>
  ApiService.fetch(endpoint, 'POST', parameters, body);

class Backend {
  private readonly logger = LoggerService.createLogger('Backend');
  /** The last rate for each currency and native asset. */
  private readonly rates = new Map<string, CurrencyRate>();
  /** The last call about each account. Never rejects. */
  private readonly accountCalls = new Map<string, Promise<unknown>>();
  /** How many pings were sent, and the last of them that the backend has answered. */
  private readonly pings = { sent: 0, answered: 0 };

  async initialize(): Promise<void> {
    AuthenticationService.onceUnlocked(() => {
      void this.ping();
      // A message that has come in the background was only shown. A ping that is under way may not know of it.
      onReturn(() => void this.sendPing());
    });
    // After a return, the app asks in any case.
    PushNotificationsService.on('gap', () => {
      if (AppService.currentAppState === AppStateStatus.Active) this.refreshRequests();
    });
    SignedRequests.on('change', () => this.refreshRequests());
    BackendPresence.on('back', () => void this.ping());
    // People who come back, or are online again, don't wait for the end of a pause.
    const askAnew = () => void BackendPresence.askAnew();
    onReturn(askAnew);
    AppService.on('netStateChange', askAnew);
    AuthenticationService.on('lockStateChange', askAnew);
    LedgerService.on('submitTransaction', (_, hash, network) => this.onLedgerTransactionSubmit(hash, network));
    NetworkService.on('preSubmitTxEvent', (...signed) => {
      this.addSignedTxBlob(...signed).catch((failure) => this.logger.error('addSignedTxBlob', failure));
    });
  }

  /** Registers a new user with this device. */
  async initUser(): Promise<{ user: Registered; device: Registered }> {
    const { user, device } = await needed(ApiService.fetch(Endpoints.AddUser, 'POST'));
    if (!isRegistered(user) || !isRegistered(device)) throw new Error('Cannot add the device to the Kelvo');
    NetworkService.setUserId(device.uuid);
    return { user, device };
  }

  /** Resolves to the access token, from which the tokens of all later requests are made. */
  async activateDevice(user: Registered, device: Registered): Promise<string> {
    try {
      const body = {
        uniqueDeviceIdentifier: GetDeviceUniqueId(),
        devicePlatform: Platform.OS,
        devicePushToken: await PushNotificationsService.getToken(),
      };
      const headers = { Authorization: `${user.uuid}.${device.uuid}` };
      const answer = ApiService.fetch(Endpoints.ActivateDevice, 'POST', undefined, body, headers);
      // After this time people may register again, and a late token would replace the new one.
      const { accessToken } = await needed(answer);
      if (typeof accessToken !== 'string' || !accessToken) throw new Error('There is no access token.');
      ApiService.setToken(accessToken);
      return accessToken;
    } catch (failure) {
      this.logger.error('activateDevice', failure);
      throw new Error('Cannot active the device!', { cause: failure });
    }
  }

  async updateDevice(changes: { devicePushToken?: string }): Promise<void> {
    await post(Endpoints.UpdateDevice, changes);
  }

  /**
   * Tells the backend that the app is in use, and takes over the user's profile and the number of open requests. Never
   * fails. Calls that come meanwhile share the answer.
   */
  readonly ping = oneAtATime(() => this.sendPing());

  private async sendPing(): Promise<void> {
    this.pings.sent += 1;
    const { sent } = this.pings;
    try {
      const { messages } = PushNotificationsService;
      const reply = await post(Endpoints.Ping, {
        appVersion: GetAppReadableVersion(),
        appLanguage: Localize.getCurrentLocale(),
        appCurrency: CoreRepository.getAppCurrency(),
        devicePushToken: await PushNotificationsService.getToken(),
      });
      if (reply.auth) await this.takeProfile(reply);
      // A message that has come meanwhile had a newer number, and so had the answer to a later ping.
      const isNewest = messages === PushNotificationsService.messages && sent > this.pings.answered;
      this.pings.answered = Math.max(sent, this.pings.answered);
      if ('badge' in reply && isNewest) await PushNotificationsService.updateBadge(reply.badge);
      await this.restorePushes();
    } catch (failure) {
      this.logger.error('ping', failure);
    }
  }

  /** Call it when there may be other open requests than before. */
  refreshRequests(): void {
    PushNotificationsService.emit('signRequestUpdate');
    // A ping that is under way may have counted the earlier ones.
    void this.sendPing();
  }

  private async takeProfile(reply: BackendReply): Promise<void> {
    await ProfileRepository.saveProfile({ ...replies.readProfile(reply), lastSync: new Date() });
    const { signedTOSVersion } = ProfileRepository.getProfile() ?? {};
    const isOutdated = signedTOSVersion && signedTOSVersion < Number(reply.tosAndPrivacyPolicyVersion);
    if (!isOutdated) return;
    await Navigation.loadMore();
    // People may be busy with a review or something else. The next ping asks them again.
    if (NavigationService.getCurrentModal()) return;
    const options = { modalPresentationStyle: 'fullScreen', modal: { swipeToDismiss: false } } as const;
    await Navigator.showModal(AppScreens.Settings.TermOfUse, { asModal: true }, options);
  }

  /**
   * Returns the sign requests that wait for an answer. The backend may not know yet that some of them are signed or
   * declined, so those are left out.
   */
  async getPendingPayloads(): Promise<Payload[]> {
    const { payloads } = await get(Endpoints.PendingPayloads);
    if (!Array.isArray(payloads) || payloads.length === 0) return [];
    const { Payload } = await import('./payload/payload');
    return payloads.flatMap((entry) => {
      try {
        const payload = Payload.fromList(entry);
        return SignedRequests.isAnswered(payload.getPayloadUUID()) ? [] : payload;
      } catch (failure) {
        // The other entries may still be of use.
        this.logger.error('getPendingPayloads', failure);
        return [];
      }
    });
  }

  async getThirdPartyApps(): Promise<replies.ThirdPartyApp[]> {
    return replies.readThirdPartyApps(await get(Endpoints.ThirdPartyApps));
  }

  async revokeThirdPartyPermission(appId: string | number): Promise<void> {
    await ApiService.fetch(Endpoints.ThirdPartyApp, 'DELETE', { appId });
  }

  private onLedgerTransactionSubmit(hash: string, network: SubmittedTo): void {
    if (hash) this.addTransaction(hash, network).catch((failure) => this.logger.error('addTransaction', failure));
  }

  async addTransaction(hash: string, { node, key }: Pick<SubmittedTo, 'node' | 'key'>): Promise<void> {
    await post(Endpoints.AddTransaction, { hash, node, nodeType: key });
  }

  /** Sends a transaction and the payment of its service fee. */
  async addSignedTxBlob(
    txhash: string,
    txblob: string,
    feehash: string,
    feeblob: string,
    network: string,
  ): Promise<void> {
    await post(Endpoints.AddSignedTxBlob, { txhash, txblob, feehash, feeblob, network });
  }

  /** `txblob` proves who owns the account. `cid` is the id of the card, if the key is on one. */
  async addAccount(account: string, txblob: string, cid?: string) {
    return replies.readAddedAccount(await post(Endpoints.AddAccount, { account, txblob, cid }));
  }

  /** Without `push`, the setting for push messages stays the same. */
  privateAccountInfo(account: string, name: string | undefined, push?: boolean): Promise<{ push: boolean }> {
    return this.inTurn(account, () => this.sendAccountInfo(account, name, push));
  }

  /** Sends one call after the other for each account, so that a slow one can't undo what people have chosen since. */
  private inTurn<Result>(account: string, send: () => Promise<Result>): Promise<Result> {
    const sent = (this.accountCalls.get(account) ?? Promise.resolve()).then(send);
    this.accountCalls.set(
      account,
      sent.catch(() => {}),
    );
    return sent;
  }

  private async sendAccountInfo(account: string, name?: string, push?: boolean): Promise<{ push: boolean }> {
    const body = { account, name: name && (await withoutSecret(name)), push };
    const reply = await needed(post(Endpoints.PrivateAccountInfo, body));
    if (push !== undefined) await PushAccounts.keep(account, push);
    // The backend has forgotten that the user wants the messages, so its answer is wrong.
    else if (PushAccounts.isForgotten(account)) return this.sendAccountInfo(account, name, true);
    return replies.readPrivateAccount(reply);
  }

  /** Asks again for the push messages that the backend has forgotten. The next ping repeats what fails. */
  async restorePushes(): Promise<void> {
    const isTold = PushAccounts.getForgotten().map(({ address, label }) =>
      this.inTurn(address, async () => {
        // An earlier call may have told the backend already, or the user may not want the messages any more.
        if (PushAccounts.isForgotten(address)) await this.sendAccountInfo(address, label, true);
      }).catch((failure) => this.logger.error('restorePushes', failure)),
    );
    await Promise.all(isTold);
  }

  /** The names in the answer are addresses. */
  async getMultiAddressNativeInfo(addresses: string[]) {
    return replies.readNativeInfo(await post(Endpoints.MultiAccountNativeInfo, addresses));
  }

  async getAddressInfo(address: string): Promise<replies.AddressInfo> {
    return replies.readAddressInfo(await get(Endpoints.AddressInfo, address));
  }

  /** Finds accounts by what somebody has typed: a name, a handle or a payment pointer. */
  async lookup(text: string) {
    const read = StringTypeCheck.isValidPayId(text) ? replies.readOwner : replies.readLookup;
    return read(await get(Endpoints.Lookup, text));
  }

  async getAccountAdvisory(address: string) {
    const ask = () => askTwice(() => get(Endpoints.AccountAdvisory, address));
    return replies.readAdvisory(await takeLate(`${NetworkService.getNetwork().key} ${address}`, ask));
  }

  /** `category` may contain several categories, separated by ",". */
  async getKipletStoreListings(category: string): Promise<replies.KipletStore> {
    return replies.readStore(await get(Endpoints.KipletsStore, { category }));
  }

  async getKipletShortList() {
    return replies.readShortList(await get(Endpoints.KipletsShortList, { featured: true }));
  }

  async getKipletLaunchToken(kipletId: string, body: object): Promise<replies.KipletLaunch> {
    return replies.readLaunch(await post(Endpoints.KipletLaunch, body, { kipletId }));
  }

  async getKipletInfo(kipletId: string): Promise<replies.KipletInfo> {
    return replies.readKipletInfo(await get(Endpoints.KipletInfo, { kipletId }));
  }

  /** Returns the currencies in which people can see the value of their money. */
  async getCurrenciesList() {
    return replies.readCurrencies(await get(Endpoints.Currencies, { locale: Localize.getCurrentLocale() }));
  }

  /** Sends the reason why the user pays to an account although the backend has warned about it. */
  async auditTrail(destination: string, { reason }: { reason: string }): Promise<void> {
    await post(Endpoints.AuditTrail, { reason: await withoutSecret(reason) }, { destination });
  }

  async getServiceFee(txJson: object, payload?: string) {
    const network = NetworkService.getNetwork().key;
    return replies.readServiceFee(await post(Endpoints.ServiceFee, { txJson, network, payload }));
  }

  async getTranslation(uuid: string) {
    return replies.readTranslation(await get(Endpoints.Translation, { uuid }));
  }

  /** The names in the answer are the ids of the tokens. */
  async getNFTDetails(account: string, tokens: string[]) {
    const details = replies.readTokens({});
    for (let start = 0; start < tokens.length; start += MOST_TOKENS) {
      const part = tokens.slice(start, start + MOST_TOKENS);
      const { tokenData } = replies.readTokens(await post(Endpoints.NftDetails, { account, tokens: part }));
      Object.assign(details.tokenData, tokenData);
    }
    return details;
  }

  /** Returns the tokens that others offer to the account, as they are on the ledger now. */
  async getNFTOffered(account: string): Promise<BaseLedgerObject[]> {
    const offered = await get(Endpoints.NftOffered, { account });
    return findOfferedTokens(account, replies.readOfferedTokens(offered));
  }

  /** Returns all networks with their nodes. Rejects if the list is incomplete. */
  async getNetworkRails() {
    return replies.readRails(await get(Endpoints.NetworkRails));
  }

  async getLiquidityBoundaries(issuer: string, currency: string) {
    return replies.readLiquidityBoundaries(await get(Endpoints.LiquidityBoundaries, { issuer, currency }));
  }

  /** `isNewest` asks the backend even if a recent rate is known. */
  async getCurrencyRate(code: string, isNewest = false): Promise<CurrencyRate> {
    // Read before the request, because people may switch the network meanwhile.
    const asset = NetworkService.getNativeAsset();
    const key = `${code}-${asset}`;
    const now = () => Math.floor(Date.now() / 1000);
    const known = this.rates.get(key);
    if (known && !isNewest && isRecent(now() - known.lastSync, RATE_LIFETIME)) return known;

    const reply = await get(Endpoints.Rates, { currency: code });
    const symbol = replies.readCurrencySymbol(reply);
    const rate = { rate: Math.max(numberOf(reply[asset]) ?? 0, 0), code, symbol, lastSync: now() };
    this.rates.set(key, rate);
    return rate;
  }

  /** Returns the tokens that the backend knows, either of one issuer or those that it recommends. */
  async getCuratedIOUs(query: { issuer: string } | { promoted: true }) {
    return replies.readCuratedTokens(await get(Endpoints.CuratedIOUs, query));
  }

  async isVettedCurrency(issuer: string, code: string): Promise<boolean> {
    const { details = [] } = await this.getCuratedIOUs({ issuer });
    return details.some((party) => tokenOf(party, issuer, code)?.name);
  }

  /** Updates the stored names and pictures of an issuer's tokens. Never fails. */
  async syncTokensDetails(issuer: string): Promise<void> {
    try {
      await storeTokenDetails(issuer, async () => (await this.getCuratedIOUs({ issuer })).details);
    } catch (failure) {
      this.logger.error('syncTokensDetails', failure);
    }
  }
}

/**
 * Returns an empty text if `text` contains a secret, because people may paste one into any field. The list of words for
 * this check is large, so it is loaded only here.
 */
async function withoutSecret(text: string): Promise<string> {
  const { holdsSecret } = await import('./links/holds-secret');
  return holdsSecret(text) ? '' : text;
}

const isRegistered = (value: unknown): value is Registered => {
  const { uuid } = recordOf(value);
  return typeof uuid === 'string' && uuid !== '';
};

export const BackendService = new Backend();
