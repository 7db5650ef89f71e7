/**
 * One visit to a Kiplet, from the launch to its page. Each launch is for one account on one network, so a change of
 * either starts a new launch. Only the answer to the newest launch is used.
 */

import EventEmitter from 'eventemitter3';
import { ErrorMessages } from '#/base/constants';
import { describeFailure } from '#/base/failure';
import { readableName } from '#/base/foreign-text';
import { Localize } from '#/base/localize';
import { NetworkService } from '#/ledger/network/network-service';
import type { Account } from '#/storage/models/account';
import { CoreRepository } from '#/storage/repositories';
import { findNetworks, type KipletOpening, pageOf, requestLaunch } from './launch';

export interface Kiplet {
  identifier: string;
  /** The name in the page's address, if it isn't the identifier. */
  appid?: string;
  title?: string;
  icon?: string;
  supportUrl?: string;
  /** The commands that the page may send, in capitals. */
  commands?: string[];
  special?: string[];
  /** The keys of the networks on which the Kiplet runs. `undefined` until the first launch. */
  networks?: string[];
  firstToken?: string;
}

/** Another Kiplet, and the data that it gets. */
export interface KipletDestination {
  kiplet: string;
  title?: string;
  [name: string]: unknown;
}

/** The page that has sent a command. */
export interface Asker {
  isHere(): boolean;
  /** Sends an event to this page. If it has been left, nobody gets the event. */
  answer(event: object): void;
  /**
   * Sends an event to the current or the next page of the same Kiplet, because a change of the network may have opened
   * a new one. All of them may know what the event says.
   */
  report(event: object): void;
}

export type Phase = 'launching' | 'loading' | 'waiting' | 'ready' | 'failed';

const PATIENCE_MS = 10_000;
const LAUNCH_PATIENCE_MS = 20_000;
const ANSWER_DELAY_MS = 250;
const MOST_OF_A_TITLE = 40;

/** The title comes from a stranger, so it is shortened to one line. */
const oneLine = (text?: string) => (text && readableName(text, MOST_OF_A_TITLE)) || undefined;

interface Events {
  change: [];
  /** A message for the page. */
  message: [text: string];
}

export class KipletSession extends EventEmitter<Events> {
  kiplet: Kiplet;
  phase: Phase = 'launching';
  /** `true` if the page takes long to say that it is ready. */
  isSlow = false;
  /** `true` if the Kiplet runs on the current network. */
  isSupported = true;
  failure?: string;
  /** The page in the web view, and the number of its launch. */
  page?: ReturnType<typeof pageOf> & { launch: number };
  private launches = 0;
  private documents = 0;
  /** Data for the next successful launch. */
  private navigateData?: object;
  /** Events that wait for a page that is ready. */
  private reports: object[] = [];
  private patience?: ReturnType<typeof setTimeout>;

  constructor(
    kiplet: Kiplet,
    public account: Account | undefined = CoreRepository.getDefaultAccount(),
    private readonly opening: KipletOpening = {},
  ) {
    super();
    this.kiplet = { ...kiplet, title: oneLine(kiplet.title) };
    NetworkService.on('networkChange', this.followNetwork);
  }

  /** Ends the visit. Answers that arrive later are ignored. */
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

  readonly launchApp = async (): Promise<void> => {
    this.leavePage();
    this.emit('change');
    const number = this.launches;
    const { account, navigateData, kiplet } = this;
    const { identifier, firstToken } = kiplet;
    // A late answer still opens the Kiplet.
    this.patience = setTimeout(() => this.showFailure(ErrorMessages.timeout), LAUNCH_PATIENCE_MS);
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
      this.stopWaiting();
      this.page = { ...pageOf(appid ?? identifier, ott), launch: number };
      this.phase = 'loading';
      this.emit('change');
    } catch (failure) {
      if (number === this.launches) this.fail(describeFailure(failure));
    }
  };

  private fail(message: string): void {
    this.leavePage();
    this.showFailure(message);
  }

  private showFailure(message: string): void {
    this.phase = 'failed';
    this.failure = message;
    this.emit('change');
  }

  changeAccount(account: Account): void {
    if (account.address === this.account?.address) return;
    this.account = account;
    void this.launchApp();
  }

  /** `true` if the page only gets an event when the network changes. Other Kiplets are launched again. */
  get followsNetworks(): boolean {
    return this.kiplet.special?.includes('NETWORK_SWITCH_EVENT_NO_RELOAD') ?? false;
  }

  private readonly followNetwork = (): void => {
    const { key } = NetworkService.getNetwork();
    this.isSupported = this.kiplet.networks?.includes(key) ?? true;
    // A page that isn't ready yet was launched for the network that the app has just left.
    const goesOn = this.followsNetworks && this.phase === 'ready';
    if (goesOn && this.isSupported) this.getAsker().answer({ method: 'networkSwitch', network: key });
    else if (this.isSupported) return void this.launchApp();
    else if (!goesOn) this.leavePage();
    this.emit('change');
  };

  /** Opens another Kiplet, which gets all the data except `__ott` and `command`. */
  readonly navigateTo = (data: KipletDestination): void => {
    const { __ott, command, ...navigateData } = data;
    this.kiplet = { identifier: data.kiplet, title: oneLine(data.title) };
    this.navigateData = navigateData;
    this.reports = [];
    this.isSupported = true;
    void this.launchApp();
  };

  // Events of the web view

  /** Also called for links inside the Kiplet. */
  readonly startDocument = (): void => {
    if (!this.page) return;
    this.documents += 1;
    this.stopWaiting();
    this.phase = 'loading';
    this.emit('change');
  };

  readonly endLoad = (): void => {
    // The page may already have said that it is ready.
    if (this.phase !== 'loading') return;
    if (!this.kiplet.commands?.includes('READY')) {
      this.setAppReady();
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

  readonly setAppReady = (): void => {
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
