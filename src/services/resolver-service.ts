/**
 * Finds out who owns an address, and whether it is safe to pay there.
 */
import { looksLike } from '#/base/foreign-text';
import { isRecent } from '#/base/is-recent';
import { LoggerService } from '#/base/logger';
import { recordOf } from '#/base/unknown';
import { LedgerService } from '#/ledger/network/ledger-service';
import { errorOf } from '#/ledger/network/reply';
import type { Currency } from '#/storage/models/currency';
import { AccountRepository, ContactRepository, CurrencyRepository } from '#/storage/repositories';
import { AdvisoryChecks } from './advisory-checks';
import type { AddressInfo } from './backend-replies';
import { BackendService } from './backend-service';
import { LRUCache } from './lru-cache';
import { PromiseQueue } from './promise-queue';

export interface AccountName {
  address: string;
  tag?: number;
  name?: string;
  /** "contacts", "accounts", or the name service that the backend has used. */
  source?: string;
  /** `kycApproved` and `blocked` come from the backend. */
  kycApproved?: boolean;
  blocked?: boolean;
}

/** `true` if the user or the backend knows the address. After a failure, there is only the address. */
export const isAnswer = ({ source, blocked }: AccountName): boolean => source !== undefined || blocked !== undefined;

export interface AccountAdvisory {
  exist: boolean;
  /** "PROBABLE", "HIGH_PROBABILITY" and "CONFIRMED" are warnings. */
  danger: string;
  possibleExchange?: boolean;
  blackHole?: boolean;
  disallowIncomingXRP?: boolean;
  requireDestinationTag?: boolean;
}

const AccountNameCacheSize = 300;
/**
 * The number of requests for names and pictures at the same time. Browsers keep only six connections to one server, and
 * requests without an answer must not take them from a payment.
 */
const MAX_LOOK_UPS = 3;
/** The milliseconds for which the name and pictures of a token are reused. */
const DETAILS_LIFETIME = 24 * 60 * 60 * 1000;

class Resolver {
  private readonly logger = LoggerService.createLogger('ResolverService');
  /**
   * The backend's answers, also those that haven't arrived yet. Failed requests are removed, so that they are sent
   * again.
   */
  private readonly accountNameCache = new LRUCache<string, Promise<AddressInfo>>(AccountNameCacheSize);
  private readonly promiseQueue = new PromiseQueue(MAX_LOOK_UPS);

  async initialize(): Promise<void> {
    CurrencyRepository.on('currencyUpsert', this.onCurrencyUpsert);
  }

  private readonly onCurrencyUpsert = ({ issuer, updatedAt }: Currency): void => {
    if (!isRecent(Date.now() - updatedAt.getTime(), DETAILS_LIFETIME)) this.refreshDetails(issuer);
  };

  private refreshDetails(issuer: string): void {
    this.promiseQueue.enqueue(issuer, () => BackendService.syncTokensDetails(issuer));
  }

  /** Finds the name of an address. The user's own names come first. `internal` doesn't ask the backend. Never fails. */
  async getAccountName(address: string, tag?: number, internal = false): Promise<AccountName> {
    const own = nameOfContact(address, tag) ?? nameOfAccount(address);
    if (own || internal) return { ...own, address, tag };
    try {
      const { name, source, ...info } = await this.askBackend(address);
      return {
        ...info,
        name: this.nameByOthers(address, name, info.kycApproved),
        source: source?.replace('internal:', '').replace('.com', ''),
        address,
        tag,
      };
    } catch (failure) {
      this.logger.warn(`Error fetching data from source: ${address}`, failure);
      return { address, tag };
    }
  }

  /**
   * Returns `undefined` for a name that looks like the name of one of the user's contacts or accounts, because a
   * stranger could pretend to be them. If the backend has verified the owner, it is no stranger: a business may have
   * several addresses.
   */
  nameByOthers(address: string, name?: string, isVerified = false): string | undefined {
    if (isVerified) return name;
    const own = [
      ...ContactRepository.findAll().map((contact) => ({ address: contact.address, name: contact.name })),
      ...AccountRepository.getAccounts().map((account) => ({ address: account.address, name: account.label })),
    ];
    const isTaken = own.some((known) => known.address !== address && looksLike(known.name, name ?? ''));
    return isTaken ? undefined : name;
  }

  private askBackend(address: string): Promise<AddressInfo> {
    const known = this.accountNameCache.get(address);
    if (known) return known;
    const answer = this.promiseQueue.run(() => BackendService.getAddressInfo(address));
    this.accountNameCache.set(address, answer);
    answer.catch(() => this.accountNameCache.delete(address));
    return answer;
  }

  /** Forgets all names and pictures, except the user's own. The details of tokens are requested again at once. */
  async clearCache(): Promise<void> {
    this.accountNameCache.clear();
    AdvisoryChecks.forgetHabits();
    const unknown = { name: '', issuerName: '', avatarUrl: '', issuerAvatarUrl: '', kipletIdentifier: '' };
    const updatedAt = new Date(0);
    const currencies = [...CurrencyRepository.findAll()];
    await Promise.all(
      currencies.map(({ id }) => CurrencyRepository.update({ id, ...unknown, shortlist: false, updatedAt })),
    );
    for (const { issuer } of currencies) this.refreshDetails(issuer);
  }

  /** Rejects if the backend or the ledger doesn't answer, because "no danger" must never be a guess. */
  async getAccountAdvisoryInfo(address: string): Promise<AccountAdvisory> {
    const [advisory, reply] = await Promise.all([
      BackendService.getAccountAdvisory(address),
      LedgerService.getAccountInfo(address),
    ]);
    const { danger } = advisory;
    if (!danger) throw new Error('Account advisory risk level not found.');
    const failure = errorOf(reply);
    if (failure === 'actNotFound') return { exist: false, danger };
    if (failure) throw new Error('Error fetching account info.');
    const data = recordOf(reply.account_data);
    const flags = recordOf(reply.account_flags);
    return {
      exist: true,
      danger,
      possibleExchange: AdvisoryChecks.checkPossibleExchange(data),
      blackHole: AdvisoryChecks.checkBlackHoleAccount(data, flags),
      disallowIncomingXRP: AdvisoryChecks.checkDisallowIncomingXRP(flags),
      requireDestinationTag: await AdvisoryChecks.checkRequireDestinationTag(address, advisory, flags),
    };
  }

  /** Finds the account for a payment pointer or a handle. Never fails. */
  async getPayIdInfo(text: string): Promise<{ account: string; tag?: number } | undefined> {
    try {
      const [match] = (await BackendService.lookup(text)).matches;
      return match && { account: match.account, tag: match.tag };
    } catch (failure) {
      this.logger.warn('getPayIdInfo', failure);
      return undefined;
    }
  }
}

/** Finds the contact with this tag. Otherwise the contact without a tag counts for all tags. */
function nameOfContact(address: string, tag?: number) {
  const contacts = [...ContactRepository.query({ address })];
  const find = (wanted: string) => contacts.find(({ destinationTag }) => destinationTag === wanted);
  const contact = find(String(tag ?? '')) ?? find('');
  return contact && { name: contact.name, source: 'contacts' };
}

function nameOfAccount(address: string) {
  const account = AccountRepository.findOne({ address });
  return account && { name: account.label, source: 'accounts' };
}

export const ResolverService = new Resolver();
