/**
 * Searches for the recipient of a payment: one of the user's accounts or contacts, an address, or a name that the
 * backend knows.
 *
 * Only the answer to the latest search counts, and every change of the text removes the earlier choice. The chosen
 * recipient is therefore always visible on the screen.
 */
import { Toast } from '#/app/dialogs';
import { Localize } from '#/base/localize';
import { LoggerService } from '#/base/logger';
import { looksLike, looksLikeAddress } from '#/base/look-alikes';
import { isIn, searchable } from '#/base/search';
import { needed } from '#/base/within';
import { NetworkService } from '#/ledger/network/network-service';
import { Session } from '#/screens/payments/session';
import { BackendService } from '#/services/backend-service';
import type { Destination } from '#/services/links/destination';
import { holdsHalfSecret } from '#/services/links/holds-secret';
import { networkMeantBy } from '#/services/links/open-destination';
import { readText } from '#/services/links/read-text';
import { StringType } from '#/services/links/string-type';
import { imitationBy, nameByOthers } from '#/services/name-by-others';
import { ResolverService } from '#/services/resolver-service';
import type { Account } from '#/storage/models/account';
import { ContactRepository } from '#/storage/repositories';

export interface Recipient {
  /** Empty when the name is unknown. */
  name: string;
  address: string;
  tag?: number;
  /** A text that may be the tag, when `tag` is missing. People have to be asked about it. */
  doubtfulTag?: string;
  /** The invoice that is paid, if a link or code has named it. The recipient matches the payment by it. */
  invoiceid?: string;
  /** Where the name comes from, such as "contacts". */
  source?: string;
  /** `true` when the backend has checked who the owner is. */
  kycApproved?: boolean;
}

export interface RecipientEntry extends Recipient {
  /** `true` while the name is being looked up. */
  isNameDue?: boolean;
}

/** The recipient in a code or a link. */
export type GivenRecipient = GivenAccount | { payId: string };
type GivenAccount = Pick<Destination, 'to' | 'tag' | 'doubtfulTag' | 'invoiceid' | 'network' | 'currency' | 'issuer'>;

/** Milliseconds after the last key until the search for a name begins. */
const PAUSE = 500;
/** Milliseconds to wait for the backend. After that, people can go on with what the phone knows. */
const GRACE = 1000;
/** The number of letters that a name needs before it is sent to the backend. */
const FEWEST_LETTERS = 4;

const logger = LoggerService.createLogger('Destination');

/**
 * Without a name, people can't see whether this is the one whom they have typed. And a part of an address that needs a
 * tag may mean any of its customers.
 */
const isClear = (entries: RecipientEntry[], text: string): boolean =>
  entries.every(
    ({ name, address, tag }) => name && (tag === undefined || isIn([name], text) || !isIn([address], text)),
  );

export class DestinationSearch extends Session {
  searchText = '';
  isSearching = false;
  /** `true` while the recipient is being checked. People can't choose another one then. */
  isLoading = false;
  destination?: Recipient;
  /** `undefined` without a search. The list then offers the accounts and contacts. */
  results?: RecipientEntry[];
  readonly contacts: RecipientEntry[];
  private pause?: ReturnType<typeof setTimeout>;
  /** The number of the latest search. Answers to earlier ones are ignored. */
  private turn = 0;

  /** `ownAccounts` may be a live list, so that people also find an account that they have just added. */
  constructor(private readonly ownAccounts: readonly Account[]) {
    super();
    this.contacts = [...ContactRepository.getContacts()].map(({ name, address, destinationTag }) => ({
      name,
      address,
      tag: destinationTag ? Number(destinationTag) : undefined,
    }));
  }

  get accounts(): RecipientEntry[] {
    return this.ownAccounts.map(({ label, address }) => ({ name: label, address }));
  }

  /** Removes the choice, and makes sure that late answers are ignored. */
  private begin(): void {
    clearTimeout(this.pause);
    this.turn += 1;
    this.isSearching = false;
    this.destination = undefined;
  }

  readonly onSearch = (text: string): void => {
    this.begin();
    this.searchText = text;
    const reading = readText(text);
    if (!text.trim()) this.results = undefined;
    else if (reading.type === StringType.XrplDestination) void this.doAccountLookUp(reading);
    else this.pause = setTimeout(() => void this.doLookUp(text.trim()), PAUSE);
    this.changed();
  };

  readonly onScannerRead = (given: GivenRecipient): void => {
    if ('payId' in given) {
      this.onSearch(given.payId);
      return;
    }
    this.begin();
    this.searchText = given.to;
    void this.doAccountLookUp(given);
    this.changed();
  };

  /** Chooses the recipient. A second press on the chosen one removes the choice. */
  readonly choose = (entry: Recipient): void => {
    if (this.isLoading) return;
    const isChosen = this.isChosen(entry);
    this.begin();
    if (!isChosen) this.destination = recipientOf(entry);
    this.changed();
  };

  isChosen({ name, address, tag }: Recipient): boolean {
    const { destination } = this;
    return destination?.address === address && destination.tag === tag && destination.name === name;
  }

  /** Removes the choice but keeps the list. */
  readonly clearDestination = (): void => {
    this.begin();
    this.changed();
  };

  /** Ends the check of the recipient but keeps the choice. The check stops because it finds another object. */
  readonly endCheck = (): void => {
    this.destination = this.destination && { ...this.destination };
  };

  readonly resetResult = (): void => this.onSearch('');

  override close(): void {
    super.close();
    this.begin();
  }

  async whileLoading<Result>(work: () => Promise<Result>): Promise<Result> {
    this.isLoading = true;
    this.changed();
    try {
      return await work();
    } finally {
      this.isLoading = false;
      this.changed();
    }
  }

  private async doAccountLookUp({ to, tag, doubtfulTag, invoiceid, ...given }: GivenAccount): Promise<void> {
    const { turn } = this;
    // Money for another network would be lost on this one.
    if (networkMeantBy(given) !== NetworkService.getNetwork().key) {
      Toast(Localize.t('payload.payloadForceNetworkError'));
      this.results = [];
      return;
    }
    this.isSearching = true;
    const recipient = { address: to, tag, doubtfulTag, invoiceid };
    const nameless = { ...recipient, name: '', isNameDue: true };
    const early = setTimeout(() => this.show(turn, [nameless]), GRACE);
    const { name = '', source, kycApproved } = await ResolverService.getAccountName(to, tag);
    clearTimeout(early);
    const news = { name, source, kycApproved };
    const named = { ...recipient, ...news };
    if (!this.results?.includes(nameless)) return this.show(turn, [named]);
    // Changes the same object, so that the recipient stays chosen and a check of it goes on.
    if (this.destination?.address === to) Object.assign(this.destination, news);
    this.results = [named];
    this.changed();
  }

  /** Looks for somebody by a name, or by a part of it. */
  private async doLookUp(text: string): Promise<void> {
    const { turn } = this;
    this.isSearching = true;
    this.changed();
    const own = withoutDoubles(this.own.filter(({ name, address }) => isIn([name, address], text)));
    const isSecret = holdsHalfSecret(text) || readText(text).type === StringType.XrplSecret;
    const isForOthers = text.length >= FEWEST_LETTERS && !isSecret;
    if (!isForOthers) return this.show(turn, own, isClear(own, text));
    const early = setTimeout(() => own.length > 0 && this.show(turn, own, false), GRACE);
    const shown = askBackend(text).then((others) => {
      // A late answer is still shown, but it must not replace a recipient that was chosen meanwhile.
      if (this.destination) return;
      const named = others.flatMap((match) => this.withOwnTags(match, text));
      const strangers = named.filter((entry) => imitatesBusiness(entry, others));
      const honest = named.filter((entry) => !strangers.includes(entry));
      // Somebody may really have that name, so people can still choose him by his address.
      const nameless = strangers.map((entry) => ({ ...entry, name: '' }));
      // The backend may know a business from several sources, of which not all are verified.
      const found = withoutDoubles([...own, ...honest, ...nameless]);
      this.show(turn, found, isClear(found, text));
    });
    await needed(shown).catch((failure) => {
      logger.warn('lookup', failure);
      if (turn !== this.turn) return;
      this.show(turn, own, isClear(own, text));
      if (own.length === 0) Toast(Localize.t('send.unableGetRecipientAccountInfoPleaseTryAgain'));
    });
    clearTimeout(early);
  }

  private get own(): RecipientEntry[] {
    return [
      ...this.contacts.map((entry) => ({ ...entry, source: 'contacts' })),
      ...this.accounts.map((entry) => ({ ...entry, source: 'accounts' })),
    ];
  }

  /**
   * The backend knows most addresses without a tag. If the user has a contact with a tag there, that one is offered
   * instead, because money without its tag may be lost. Both are offered if people may mean the address itself, such as an
   * exchange where a friend has an account.
   */
  private withOwnTags(match: RecipientEntry, text: string): RecipientEntry[] {
    const tagged = this.own.filter(({ address, tag }) => address === match.address && tag !== undefined);
    if (match.tag !== undefined || tagged.length === 0) return [match];
    const names = tagged.map(({ name }) => name);
    const isSame = (name: string) => looksLike(name, match.name) || searchable(name) === searchable(match.name);
    const isContact = names.some(isSame) || (isIn(names, text) && !isIn([match.name], text));
    return isContact ? tagged : [...tagged, match];
  }

  /** `mayChoose` also chooses a single result. */
  private show(turn: number, entries: RecipientEntry[], mayChoose = true): void {
    if (turn !== this.turn) return;
    this.results = entries;
    const [first, second] = entries;
    if (mayChoose) this.destination = first && !second ? recipientOf(first) : undefined;
    this.isSearching = false;
    this.changed();
  }
}

const recipientOf = ({ isNameDue: _, ...recipient }: RecipientEntry): Recipient => recipient;

/**
 * Keeps one entry for each address and tag, because many people can share an address. The first entry has the user's
 * own name.
 */
function withoutDoubles(entries: RecipientEntry[]): RecipientEntry[] {
  const keyOf = ({ address, tag }: RecipientEntry) => `${address}.${tag}`;
  return entries.filter((entry, index) => entries.findIndex((other) => keyOf(other) === keyOf(entry)) === index);
}

/**
 * `true` if the backend hasn't verified the owner, and people could take him for a verified one beside him. It says nothing
 * about the user's own contacts, so they stay.
 */
function imitatesBusiness({ name, kycApproved }: RecipientEntry, others: RecipientEntry[]): boolean {
  const imitates = imitationBy(name);
  return kycApproved === false && others.some((other) => other.kycApproved && imitates(other.name));
}

/** The highest number of results. People can type more letters to find others. */
const MOST_MATCHES = 100;

async function askBackend(text: string): Promise<RecipientEntry[]> {
  const { matches = [] } = await BackendService.lookup(text);
  // A stranger whose name is an address was probably found because people have typed that address. A payment pointer is
  // only found if it was typed completely.
  const isHonest = ({ account, alias = '', source }: Match) =>
    alias === account || source === 'payid' || !looksLikeAddress(alias);
  return Promise.all(matches.filter(isHonest).slice(0, MOST_MATCHES).map(entryOf));
}

type Match = NonNullable<Awaited<ReturnType<typeof BackendService.lookup>>['matches']>[number];

/** Shows the owner of a payment pointer under the name that the user himself has given to the account. */
async function entryOf({ account: address, alias = '', source, tag, kycApproved }: Match): Promise<RecipientEntry> {
  const own = source === 'payid' ? await ResolverService.getAccountName(address, tag, true) : undefined;
  if (own?.name) return { name: own.name, address, tag, source: own.source };
  const name = nameByOthers(alias, { address, tag, isVerified: kycApproved }) ?? '';
  return { name, address, tag, source, kycApproved };
}
