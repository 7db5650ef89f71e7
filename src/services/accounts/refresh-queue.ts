/**
 * Refreshes addresses one after another, so that an older answer never replaces a newer one. Addresses that people wait
 * for come first, and the others follow when the node has time. A failed refresh is tried again later. A new connection
 * refreshes all addresses anyway.
 */
import { LoggerService } from '#/base/logger';
import { NetworkService } from '#/ledger/network/network-service';
import { NodeRefusal } from '#/ledger/network/node-refusal';
import { growingPause } from '#/platform/growing-pause';
import type { SendOptions } from '#/platform/ledger-client';
import { CoreRepository } from '#/storage/repositories';

const logger = LoggerService.createLogger('Account');

/** The options for a refresh's requests to the node. */
export type Sending = Required<Pick<SendOptions, 'canWait'>>;

/** Returns the milliseconds for which the address rests afterwards, if the refresh was expensive. */
type Refresh = (address: string, sending: Sending) => Promise<number | undefined>;

export class RefreshQueue {
  /**
   * The addresses to refresh, in order. An address may be added again while it is being refreshed. After a new
   * connection, the queue continues where it stopped.
   */
  private readonly due = new Set<string>();
  /** Addresses that a caller of `whenDone` waits for. */
  private readonly awaited = new Set<string>();
  /** Addresses that rest, with their timers. */
  private readonly resting = new Map<string, ReturnType<typeof setTimeout>>();
  /** Addresses that are refreshed once even if they rest. */
  private readonly restless = new Set<string>();
  private present?: { address: string; end: Promise<void> };
  /** Addresses whose last refresh has failed, and is tried again later. */
  private readonly failed = new Set<string>();
  /** The number of repetitions in a row, and the timer for the next one. */
  private failures = 0;
  private repetition?: ReturnType<typeof setTimeout>;

  /** `name` appears in the log. */
  constructor(
    private readonly name: string,
    private readonly refresh: Refresh,
  ) {}

  add(addresses: Iterable<string>): void {
    for (const address of addresses) this.due.add(address);
    if (!this.present) void this.run();
  }

  /** Resolves when the addresses are refreshed or rest. Until then they come before the others. */
  async whenDone(addresses: string[]): Promise<void> {
    for (const address of addresses) this.awaited.add(address);
    const isOpen = (address: string) => this.present?.address === address || this.ready().includes(address);
    while (this.present && addresses.some(isOpen)) await this.present.end;
    for (const address of addresses) this.awaited.delete(address);
  }

  /** Lets the addresses be refreshed once more, although they rest. */
  endRest(addresses: string[]): void {
    for (const address of addresses) this.restless.add(address);
  }

  private async run(): Promise<void> {
    try {
      for (let address = this.next(); address; address = this.next()) {
        this.present = { address, end: this.refreshNow(address) };
        await this.present.end;
      }
    } finally {
      this.present = undefined;
    }
    if (this.failed.size === 0) this.endRepetition();
    else this.repetition ??= setTimeout(() => this.repeat(), growingPause(this.failures + 1));
  }

  private endRepetition(): void {
    clearTimeout(this.repetition);
    this.repetition = undefined;
    this.failures = 0;
  }

  private repeat(): void {
    this.repetition = undefined;
    this.failures += 1;
    if (NetworkService.isConnected()) this.add(this.failed);
  }

  /** Never rejects: a failure is logged, and the address is tried again later. */
  private async refreshNow(address: string): Promise<void> {
    this.failed.delete(address);
    this.due.delete(address);
    this.restless.delete(address);
    try {
      // The requests are urgent if a caller waits for this address, or for one that comes later.
      const canWait = () => !this.urgent([address, ...this.ready()]);
      const rest = await this.refresh(address, { canWait });
      if (rest) this.leaveAlone(address, rest);
    } catch (failure) {
      logger.error(`Update ${this.name} [${address}]`, failure);
      if (!isFinal(failure)) this.failed.add(address);
    }
  }

  private leaveAlone(address: string, milliseconds: number): void {
    clearTimeout(this.resting.get(address));
    const end = () => {
      this.resting.delete(address);
      if (this.due.has(address)) this.add([]);
    };
    this.resting.set(address, setTimeout(end, milliseconds));
  }

  private next(): string | undefined {
    return this.urgent(this.ready()) ?? this.ready()[0];
  }

  private ready(): string[] {
    return [...this.due].filter((address) => !this.resting.has(address) || this.restless.has(address));
  }

  /** The account that is on the screen comes before all others. */
  private urgent(addresses: string[]): string | undefined {
    const shown = CoreRepository.getDefaultAccount()?.address;
    return addresses.find((address) => address === shown) ?? addresses.find((address) => this.awaited.has(address));
  }
}

/** `true` if another attempt can't succeed. */
const isFinal = (failure: unknown) => failure instanceof NodeRefusal && !failure.isPassing;
