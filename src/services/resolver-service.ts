/**
 * Finds out who owns an address, and whether it is safe to pay there.
 */
import { hasOwnKey } from '#/base/enums';
import { isRecent } from '#/base/is-recent';
import { LoggerService } from '#/base/logger';
import { helpful } from '#/base/within';
import { NetworkService } from '#/ledger/network/network-service';
import type { Currency } from '#/storage/models/currency';
import { AccountRepository, CurrencyRepository } from '#/storage/repositories';
import { AdvisoryChecks, askAboutAccount } from './advisory-checks';
import { BackendPresence } from './backend-presence';
import { BackendService } from './backend-service';
import { contactOf, tagNeeds } from './contact-of';
import { LRUCache } from './lru-cache';
import { nameByOthers } from './name-by-others';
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
  private readonly accountNameCache = new LRUCache<string, Promise<unknown>>(AccountNameCacheSize);
  private readonly promiseQueue = new PromiseQueue(MAX_LOOK_UPS);

  async initialize(): Promise<void> {
    CurrencyRepository.on('currencyUpsert', this.onCurrencyUpsert);
    BackendPresence.on('back', () => CurrencyRepository.findAll().forEach(this.onCurrencyUpsert));
  }

  private readonly onCurrencyUpsert = ({ issuer, updatedAt }: Currency): void => {
    if (!isRecent(Date.now() - updatedAt.getTime(), DETAILS_LIFETIME)) this.refreshDetails(issuer);
  };

  private refreshDetails(issuer: string): void {
    this.promiseQueue.enqueue(issuer, () => BackendService.syncTokensDetails(issuer));
  }

  /** Finds the name of an address. The user's own names come first. `internal` doesn't ask anybody. Never fails. */
  async getAccountName(address: string, tag?: number, internal = false): Promise<AccountName> {
    if (!internal && isInDoubt(address, tag)) await this.askAboutTag(address, tag);
    const found = internal || ownName(address, tag) ? {} : await this.askBackend(address);
    // Meanwhile, it may have become certain that the user's own name is the right one.
    const own = ownName(address, tag);
    if (own) return { ...own, address, tag };
    // The user's own name may still be the right one, so this is no answer, and lists ask again.
    return isInDoubt(address, tag) ? { name: found.name, address, tag } : { ...found, address, tag };
  }

  /** Finds out whether the address needs a tag. Many rows may ask about the same address at the same time. */
  private async askAboutTag(address: string, tag?: number): Promise<void> {
    const ask = async () => isInDoubt(address, tag) && askAboutAccount(address);
    const answer = this.promiseQueue.run(ask);
    await helpful(answer).catch((failure) => {
      this.logger.warn(`Error asking about a tag: ${address}`, failure);
      // Whoever went on without the answer asks again when it has come. If it is still in doubt, that would never end.
      answer.then((found) => found && !isInDoubt(address, tag) && BackendPresence.emit('back')).catch(() => {});
    });
  }

  /**
   * Finds the name of a sender. An exchange pays for all its customers, so a contact without a tag may be any of them. He
   * only keeps his name if the backend doesn't know the exchange. `showEarly` gets it until that is certain.
   */
  async getSenderName(address: string, tag?: number, showEarly?: (own: AccountName) => void): Promise<AccountName> {
    // His tag only counts if a contact has it. Otherwise, he is the same person with any tag.
    const isExact = Boolean(contactOf(address, tag)?.destinationTag);
    const own = { ...(await this.getAccountName(address, isExact ? tag : undefined)), tag };
    if (isExact || own.source !== 'contacts') return own;
    showEarly?.(own);
    const ask = () => BackendService.getAccountAdvisory(address);
    const question = `advisory ${NetworkService.network?.key} ${address}`;
    const advisory = await this.askOnce(question, ask).catch(() => undefined);
    const exchange = advisory?.force_dtag || tagNeeds.get(address) ? await this.askBackend(address) : {};
    if (exchange.name) return { ...exchange, address, tag };
    // Without an answer, it may still be an exchange, and lists ask again.
    return advisory ? own : { name: own.name, address, tag };
  }

  /** Resolves to an empty object if there is no answer. */
  private async askBackend(address: string): Promise<Partial<AccountName>> {
    try {
      const ask = () => BackendService.getAddressInfo(address);
      const { name: given, source, ...info } = await this.askOnce(`name ${address}`, ask);
      const name = nameByOthers(given, { address, isVerified: info.kycApproved });
      return { ...info, name, source: source?.replace('internal:', '').replace('.com', '') };
    } catch (failure) {
      this.logger.warn(`Error fetching data from source: ${address}`, failure);
      return {};
    }
  }

  private askOnce<Answer>(question: string, ask: () => Promise<Answer>): Promise<Answer> {
    const known = this.accountNameCache.get(question) as Promise<Answer> | undefined;
    if (known) return known;
    const answer = this.promiseQueue.run(ask);
    this.accountNameCache.set(question, answer);
    answer.catch(() => this.accountNameCache.delete(question));
    return answer;
  }

  /** Forgets all names and pictures, except the user's own. The details of tokens are requested again at once. */
  async clearCache(): Promise<void> {
    this.accountNameCache.clear();
    tagNeeds.clear();
    AdvisoryChecks.forgetHabits();
    const unknown = { name: '', issuerName: '', avatarUrl: '', issuerAvatarUrl: '', kipletIdentifier: '' };
    const updatedAt = new Date(0);
    const currencies = [...CurrencyRepository.findAll()];
    await Promise.all(
      currencies.map(({ id }) => CurrencyRepository.update({ id, ...unknown, shortlist: false, updatedAt })),
    );
    for (const { issuer } of currencies) this.refreshDetails(issuer);
  }

  /** Rejects if the backend or the ledger doesn't answer. */
  async getAccountAdvisoryInfo(address: string): Promise<AccountAdvisory> {
    const { danger, exist, data, flags, requireDestinationTag = false } = await askAboutAccount(address);
    if (!exist) return { exist, danger };
    return {
      exist,
      danger,
      possibleExchange: AdvisoryChecks.checkPossibleExchange(data),
      blackHole: AdvisoryChecks.checkBlackHoleAccount(data, flags),
      disallowIncomingXRP: AdvisoryChecks.checkDisallowIncomingXRP(flags),
      requireDestinationTag,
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

/** Returns the name that the user himself has given. */
function ownName(address: string, tag?: number) {
  const contact = contactOf(address, tag);
  if (contact) return { name: contact.name, source: 'contacts' };
  const account = AccountRepository.findOne({ address });
  // People can also add the address of an exchange, to watch it.
  const isMeant = account && (tag === undefined || hasOwnKey(account) || tagNeeds.get(address) === false);
  return isMeant ? { name: account.label, source: 'accounts' } : undefined;
}

/** `true` if the user has a name for the address, but it isn't known whether that counts for this tag. */
const isInDoubt = (address: string, tag?: number): boolean =>
  tag !== undefined && tagNeeds.get(address) === undefined && !ownName(address, tag) && ownName(address) !== undefined;

export const ResolverService = new Resolver();
