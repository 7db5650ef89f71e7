/**
 * Finds out who is to be paid: one of the user's accounts or contacts, an address, or a name that the backend knows.
 *
 * Only the answer to the latest question counts, and every edit drops the earlier choice: who is chosen is always on the
 * screen.
 */
import { Toast } from '#/app/dialogs';
import { Localize } from '#/base/localize';
import { LoggerService } from '#/base/logger';
import { isIn } from '#/base/search';
import { NetworkService } from '#/ledger/network/network-service';
import { Session } from '#/screens/payments/session';
import { BackendService } from '#/services/backend-service';
import type { Destination } from '#/services/links/destination';
import { holdsHalfSecret } from '#/services/links/holds-secret';
import { networkMeantBy } from '#/services/links/open-destination';
import { readText } from '#/services/links/read-text';
import { StringType } from '#/services/links/string-type';
import { ResolverService } from '#/services/resolver-service';
import type { Account } from '#/storage/models/account';
import { ContactRepository } from '#/storage/repositories';

export interface Recipient {
  /** Empty when nobody knows one. */
  name: string;
  address: string;
  tag?: number;
  /** Without a tag: what the text has that may be one. To be asked about. */
  doubtfulTag?: string;
  /** Who has named it, such as "contacts". */
  source?: string;
  /** The backend vouches for whoever is behind it. */
  kycApproved?: boolean;
}

export interface Entry extends Recipient {
  /** Somebody may still name it. */
  isNameDue?: boolean;
}

/** What a code or a link has said about the recipient. */
export type GivenRecipient = GivenAccount | { payId: string };
type GivenAccount = Pick<Destination, 'to' | 'tag' | 'doubtfulTag' | 'network' | 'currency' | 'issuer'>;

/** Milliseconds without a key after which a name is looked for. */
const PAUSE = 500;
/** Milliseconds that a quick backend needs. After them people go on with what the phone knows. */
const GRACE = 1000;
/** Letters that a name must have before the backend is asked. */
const FEWEST_LETTERS = 4;

const logger = LoggerService.createLogger('Destination');

export class DestinationSearch extends Session {
  searchText = '';
  isSearching = false;
  /** The recipient is being checked: another one can't be chosen meanwhile. */
  isLoading = false;
  destination?: Recipient;
  /** What was found. Without a search there is none, and the own accounts and contacts are offered. */
  results?: Entry[];
  readonly accounts: Entry[];
  readonly contacts: Entry[];
  private pause?: ReturnType<typeof setTimeout>;
  /** Of the latest question. */
  private turn = 0;

  constructor(accounts: readonly Account[]) {
    super();
    this.accounts = accounts.map(({ label, address }) => ({ name: label, address }));
    this.contacts = [...ContactRepository.getContacts()].map(({ name, address, destinationTag }) => ({
      name,
      address,
      tag: destinationTag ? Number(destinationTag) : undefined,
    }));
  }

  /** Drops the choice, and whatever is still on its way. */
  private begin(): number {
    clearTimeout(this.pause);
    this.turn += 1;
    this.isSearching = false;
    this.destination = undefined;
    return this.turn;
  }

  readonly onSearch = (text: string): void => {
    this.begin();
    this.searchText = text;
    const reading = readText(text);
    if (!text.trim()) this.results = undefined;
    else if (reading.type === StringType.XrplDestination) void this.lookUpAccount(reading);
    else this.pause = setTimeout(() => void this.lookUpName(text.trim()), PAUSE);
    this.changed();
  };

  readonly onScannerRead = (given: GivenRecipient): void => {
    if ('payId' in given) {
      this.onSearch(given.payId);
      return;
    }
    this.begin();
    this.searchText = given.to;
    void this.lookUpAccount(given);
    this.changed();
  };

  /** A second press on the chosen one takes the choice back. */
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

  /** The list stays. */
  readonly clearDestination = (): void => {
    this.begin();
    this.changed();
  };

  /** The choice stays. What is still being found out about it counts no more. */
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

  private async lookUpAccount({ to, tag, doubtfulTag, ...given }: GivenAccount): Promise<void> {
    const { turn } = this;
    // Money that is meant for another network would be lost on this one.
    if (networkMeantBy(given) !== NetworkService.getNetwork().key) {
      Toast(Localize.t('payload.payloadForceNetworkError'));
      this.results = [];
      return;
    }
    this.isSearching = true;
    const nameless = { name: '', address: to, tag, doubtfulTag, isNameDue: true };
    const early = setTimeout(() => this.show(turn, [nameless]), GRACE);
    const { name = '', source, kycApproved } = await ResolverService.getAccountName(to, tag);
    clearTimeout(early);
    const news = { name, source, kycApproved };
    const named = { ...news, address: to, tag, doubtfulTag };
    if (!this.results?.includes(nameless)) return this.show(turn, [named]);
    // Whoever was chosen, or is being paid, stays so.
    if (this.destination?.address === to) Object.assign(this.destination, news);
    this.results = [named];
    this.changed();
  }

  private async lookUpName(text: string): Promise<void> {
    const { turn } = this;
    this.isSearching = true;
    this.changed();
    const own = this.findOwn(text);
    const isSecret = holdsHalfSecret(text) || readText(text).type === StringType.XrplSecret;
    const isForOthers = text.length >= FEWEST_LETTERS && !isSecret;
    if (!isForOthers) return this.show(turn, own);
    const early = setTimeout(() => this.offer(turn, own), GRACE);
    const others = await askBackend(text);
    clearTimeout(early);
    this.show(turn, [...own, ...others]);
  }

  /** Nobody is chosen yet: others may have the same name. */
  private offer(turn: number, entries: Entry[]): void {
    if (turn !== this.turn || entries.length === 0) return;
    this.results = withoutDoubles(entries);
    this.isSearching = false;
    this.changed();
  }

  private findOwn(text: string): Entry[] {
    const matches = ({ name, address }: Entry) => isIn([name, address], text);
    return [
      ...this.contacts.filter(matches).map((entry) => ({ ...entry, source: 'contacts' })),
      ...this.accounts.filter(matches).map((entry) => ({ ...entry, source: 'accounts' })),
    ];
  }

  private show(turn: number, entries: Entry[]): void {
    if (turn !== this.turn) return;
    this.results = withoutDoubles(entries);
    const [first, second] = this.results;
    this.destination = first && !second ? recipientOf(first) : undefined;
    this.isSearching = false;
    this.changed();
  }
}

const recipientOf = ({ isNameDue: _, ...recipient }: Entry): Recipient => recipient;

/** One for each address and tag: behind one address there may be many people. The first name is the user's own. */
function withoutDoubles(entries: Entry[]): Entry[] {
  const keyOf = ({ address, tag }: Entry) => `${address}.${tag}`;
  return entries.filter((entry, index) => entries.findIndex((other) => keyOf(other) === keyOf(entry)) === index);
}

/** Whoever gets more types more. */
const MOST_MATCHES = 100;

/** Nobody is found while the backend doesn't answer. */
async function askBackend(text: string): Promise<Entry[]> {
  try {
    const { matches = [] } = await BackendService.lookup(text);
    return await Promise.all(matches.slice(0, MOST_MATCHES).map(entryOf));
  } catch (failure) {
    logger.warn('lookup', failure);
    return [];
  }
}

type Match = NonNullable<Awaited<ReturnType<typeof BackendService.lookup>>['matches']>[number];

/** People know the owner of a payment pointer by their own name for the account. */
async function entryOf({ account: address, alias = '', source, tag, kycApproved }: Match): Promise<Entry> {
  const own = source === 'payid' ? await ResolverService.getAccountName(address, tag, true) : undefined;
  if (own?.name) return { name: own.name, address, tag, source: own.source };
  const name = alias === address ? '' : ResolverService.nameByOthers(address, alias);
  return { name: name ?? '', address, tag, source, kycApproved };
}
