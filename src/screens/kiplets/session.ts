/**
 * One visit to a Kiplet: from its launch to its page, for one account on one network. Another account, another network or
 * another Kiplet is a new launch, and only the newest may write down its answer.
 */

import EventEmitter from 'eventemitter3';
import { describeFailure } from '#/base/failure';
import { readableName } from '#/base/foreign-text';
import { Localize } from '#/base/localize';
import { NetworkService } from '#/ledger/network/network-service';
import type { Account } from '#/storage/models/account';
import { CoreRepository } from '#/storage/repositories';
import { findNetworks, type Opening, pageOf, requestLaunch } from './launch';

export interface Kiplet {
  identifier: string;
  /** By which its page is found, where that isn't the identifier. */
  appid?: string;
  title?: string;
  icon?: string;
  supportUrl?: string;
  /** In capitals. */
  commands?: string[];
  special?: string[];
  /** Keys. Unknown until the first launch. */
  networks?: string[];
  firstToken?: string;
}

/** Another Kiplet, and whatever it is to know. */
export interface Destination {
  kiplet: string;
  title?: string;
  [name: string]: unknown;
}

/** The document that has asked for something. */
export interface Asker {
  isHere(): boolean;
  /** Reaches that document or nobody. */
  answer(event: object): void;
  /**
   * Reaches whichever page of the same Kiplet is there, or comes next: the user may have switched the network on the way.
   * For what any of them may know.
   */
  report(event: object): void;
}

export type Phase = 'launching' | 'loading' | 'waiting' | 'ready' | 'failed';

const PATIENCE_MS = 10_000;
const ANSWER_DELAY_MS = 250;
const MOST_OF_A_TITLE = 40;

/** A title that nobody has vouched for. */
const oneLine = (text?: string) => (text && readableName(text).slice(0, MOST_OF_A_TITLE)) || undefined;

interface Events {
  change: [];
  /** For the page. */
  message: [text: string];
}

export class KipletSession extends EventEmitter<Events> {
  kiplet: Kiplet;
  phase: Phase = 'launching';
  /** The page has kept the user waiting for its word that it is ready. */
  isSlow = false;
  /** The Kiplet runs on the network in use. */
  isSupported = true;
  failure?: string;
  /** What the web view shows, and the number of its launch. */
  page?: ReturnType<typeof pageOf> & { launch: number };
  private launches = 0;
  private documents = 0;
  /** Kept until a launch succeeds. */
  private navigateData?: object;
  /** Until a page is ready for them. */
  private reports: object[] = [];
  private patience?: ReturnType<typeof setTimeout>;

  constructor(
    kiplet: Kiplet,
    public account: Account | undefined = CoreRepository.getDefaultAccount(),
    private readonly opening: Opening = {},
  ) {
    super();
    this.kiplet = { ...kiplet, title: oneLine(kiplet.title) };
    NetworkService.on('networkChange', this.followNetwork);
  }

  /** Nothing that was asked for comes true any more. */
  close(): void {
    NetworkService.off('networkChange', this.followNetwork);
    this.leavePage();
    this.removeAllListeners();
  }

  private leavePage(): void {
    this.launches += 1;
    this.documents += 1;
    this.page = undefined;
    this.phase = 'launching';
    this.failure = undefined;
    this.stopWaiting();
  }

  private stopWaiting(): void {
    clearTimeout(this.patience);
    this.isSlow = false;
  }

  readonly launch = async (): Promise<void> => {
    this.leavePage();
    this.emit('change');
    const number = this.launches;
    const { account, navigateData, kiplet } = this;
    const { identifier, firstToken } = kiplet;
    try {
      const network = NetworkService.getNetwork();
      const networks = await findNetworks(identifier);
      if (number !== this.launches) return;
      this.kiplet = { ...kiplet, networks };
      this.isSupported = networks.includes(network.key);
      this.emit('change');

      const launch = { ...this.opening, identifier, account, network, navigateData, firstToken };
      const { ott, permissions, ...answer } = await requestLaunch(launch);
      if (number !== this.launches) return;
      const appid = answer.appid ?? kiplet.appid;
      this.kiplet = {
        identifier,
        appid,
        networks,
        title: answer.kipletTitle ?? kiplet.title,
        icon: answer.icon,
        supportUrl: answer.kipletSupportUrl,
        firstToken: firstToken ?? ott,
        ...permissions,
      };
      this.navigateData = undefined;
      this.page = { ...pageOf(appid ?? identifier, ott), launch: number };
      this.phase = 'loading';
      this.emit('change');
    } catch (failure) {
      if (number === this.launches) this.fail(describeFailure(failure));
    }
  };

  private fail(message: string): void {
    this.leavePage();
    this.phase = 'failed';
    this.failure = message;
    this.emit('change');
  }

  changeAccount(account: Account): void {
    if (account.address === this.account?.address) return;
    this.account = account;
    void this.launch();
  }

  /** Its page is told of another network, and goes on. Others begin anew. */
  get followsNetworks(): boolean {
    return this.kiplet.special?.includes('NETWORK_SWITCH_EVENT_NO_RELOAD') ?? false;
  }

  private readonly followNetwork = (): void => {
    const { key } = NetworkService.getNetwork();
    this.isSupported = this.kiplet.networks?.includes(key) ?? true;
    const goesOn = this.followsNetworks && this.phase === 'ready';
    if (this.isSupported && !goesOn) {
      void this.launch();
      return;
    }
    if (this.isSupported) this.getAsker().answer({ method: 'networkSwitch', network: key });
    else if (!this.followsNetworks) this.leavePage();
    this.emit('change');
  };

  /** The Kiplet gets all that stands in the data. */
  readonly navigateTo = (data: Destination): void => {
    const { __ott, command, ...navigateData } = data;
    this.kiplet = { identifier: data.kiplet, title: oneLine(data.title) };
    this.navigateData = navigateData;
    this.reports = [];
    this.isSupported = true;
    void this.launch();
  };

  // What the web view tells

  /** Also for a link inside the Kiplet. */
  readonly startDocument = (): void => {
    if (!this.page) return;
    this.documents += 1;
    this.stopWaiting();
    this.phase = 'loading';
    this.emit('change');
  };

  readonly endLoad = (): void => {
    // The page may have said long before that it is ready.
    if (this.phase !== 'loading') return;
    if (!this.kiplet.commands?.includes('READY')) {
      this.setReady();
      return;
    }
    this.phase = 'waiting';
    this.patience = setTimeout(() => {
      this.isSlow = true;
      this.emit('change');
    }, PATIENCE_MS);
    this.emit('change');
  };

  readonly failLoad = (description?: string): void => {
    if (this.phase !== 'launching') this.fail(description || 'An error occurred while loading Kiplet.');
  };

  readonly setReady = (): void => {
    if (!this.page || this.phase === 'ready') return;
    this.stopWaiting();
    this.phase = 'ready';
    this.emit('change');
    setTimeout(this.tellReports, ANSWER_DELAY_MS);
  };

  private readonly tellReports = (): void => {
    if (this.phase !== 'ready') return;
    for (const event of this.reports.splice(0)) this.emit('message', JSON.stringify(event));
  };

  getAsker(): Asker {
    const asking = this.documents;
    const isHere = () => asking === this.documents;
    const answer = (event: object) => {
      setTimeout(() => {
        if (isHere()) this.emit('message', JSON.stringify(event));
      }, ANSWER_DELAY_MS);
    };
    const { identifier } = this.kiplet;
    const report = (event: object) => {
      if (identifier !== this.kiplet.identifier) return;
      this.reports.push(event);
      setTimeout(this.tellReports, ANSWER_DELAY_MS);
    };
    return { isHere, answer, report };
  }

  get shownTitle(): string {
    return this.kiplet.title ?? Localize.t('global.kiplet');
  }
}
