/**
 * Refreshes addresses one after another, so that no older answer replaces a newer one. What people wait for comes first,
 * and the others follow as the node can bear it. What fails for now is tried again later, unless there is a new connection
 * by then: that refreshes all of them anyway.
 */
import { LoggerService } from '#/base/logger';
import { NetworkService } from '#/ledger/network/network-service';
import { NodeRefusal } from '#/ledger/network/node-refusal';
import { growingPause } from '#/platform/growing-pause';
import type { SendOptions } from '#/platform/ledger-client';
import { CoreRepository } from '#/storage/repositories';

const logger = LoggerService.createLogger('Account');

/** For what a refresh asks of the node. */
export type Sending = Required<Pick<SendOptions, 'canWait'>>;

/** Gives the milliseconds for which the address is left alone afterwards, if it took much. */
type Refresh = (address: string, sending: Sending) => Promise<number | undefined>;

export class RefreshQueue {
  /**
   * An address may be asked for again while it is being refreshed. One that is still due keeps its place: the next connection
   * goes on where this one ended.
   */
  private readonly due = new Set<string>();
  /** Those for which somebody waits. */
  private readonly awaited = new Set<string>();
  /** Left alone for a while. */
  private readonly resting = new Map<string, ReturnType<typeof setTimeout>>();
  /** Those that don't rest until they have been refreshed once more. */
  private readonly restless = new Set<string>();
  private present?: { address: string; end: Promise<void> };
  /** Runs in a row that left something undone, and the next one. */
  private failures = 0;
  private repetition?: ReturnType<typeof setTimeout>;

  /** The name is for the log. */
  constructor(
    private readonly name: string,
    private readonly refresh: Refresh,
  ) {}

  add(addresses: Iterable<string>): void {
    for (const address of addresses) this.due.add(address);
    if (!this.present) void this.run();
  }

  /** Settles when they are refreshed, or rest. Until then they go before the others. */
  async whenDone(addresses: string[]): Promise<void> {
    for (const address of addresses) this.awaited.add(address);
    const isOpen = (address: string) => this.present?.address === address || this.ready().includes(address);
    while (this.present && addresses.some(isOpen)) await this.present.end;
    for (const address of addresses) this.awaited.delete(address);
  }

  /** They are to be refreshed as soon as they are due. */
  endRest(addresses: string[]): void {
    for (const address of addresses) this.restless.add(address);
  }

  private async run(): Promise<void> {
    const failed: string[] = [];
    try {
      for (let address = this.next(); address; address = this.next()) {
        this.present = { address, end: this.refreshNow(address, failed) };
        await this.present.end;
      }
    } finally {
      this.present = undefined;
    }
    this.failures = failed.length > 0 ? this.failures + 1 : 0;
    clearTimeout(this.repetition);
    const repeat = () => void (NetworkService.isConnected() && this.add(failed));
    if (failed.length > 0) this.repetition = setTimeout(repeat, growingPause(this.failures));
  }

  /** Never rejects. */
  private async refreshNow(address: string, failed: string[]): Promise<void> {
    this.due.delete(address);
    this.restless.delete(address);
    try {
      // Whoever waits for the next one waits for this one, too.
      const canWait = () => !this.urgent([address, ...this.ready()]);
      const rest = await this.refresh(address, { canWait });
      if (rest) this.leaveAlone(address, rest);
    } catch (failure) {
      logger.error(`Update ${this.name} [${address}]`, failure);
      if (!isFinal(failure)) failed.push(address);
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

  /** The account that the user looks at doesn't wait for the others. */
  private urgent(addresses: string[]): string | undefined {
    const shown = CoreRepository.getDefaultAccount()?.address;
    return addresses.find((address) => address === shown) ?? addresses.find((address) => this.awaited.has(address));
  }
}

/** Whether it is useless to ask again. */
export const isFinal = (failure: unknown) => failure instanceof NodeRefusal && !failure.isPassing;
