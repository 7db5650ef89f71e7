/**
 * Refreshes addresses one after another, so that no older answer replaces a newer one. What fails for now is tried again
 * later, unless there is a new connection by then: that refreshes all of them anyway.
 */
import { LoggerService } from '#/base/logger';
import { NetworkService } from '#/ledger/network/network-service';
import { NodeRefusal } from '#/ledger/network/node-refusal';
import { growingPause } from '#/platform/growing-pause';
import { CoreRepository } from '#/storage/repositories';

const logger = LoggerService.createLogger('Account');

export class RefreshQueue {
  /** An address may be asked for again while it is being refreshed. */
  private readonly due = new Set<string>();
  private running?: Promise<void>;
  /** Runs in a row that left something undone, and the next one. */
  private failures = 0;
  private repetition?: ReturnType<typeof setTimeout>;

  /** The name is for the log. */
  constructor(
    private readonly name: string,
    private readonly refresh: (address: string) => Promise<void>,
  ) {}

  /** Settles when everything that was asked for is done. */
  add(addresses: Iterable<string>): Promise<void> {
    for (const address of addresses) this.due.add(address);
    this.running ??= this.run().finally(() => {
      this.running = undefined;
    });
    return this.running;
  }

  private async run(): Promise<void> {
    const failed: string[] = [];
    for (let address = this.next(); address; address = this.next()) {
      this.due.delete(address);
      await this.refresh(address).catch((failure) => {
        logger.error(`Update ${this.name} [${address}]`, failure);
        if (!isFinal(failure)) failed.push(address);
      });
    }
    this.failures = failed.length > 0 ? this.failures + 1 : 0;
    clearTimeout(this.repetition);
    const repeat = () => void (NetworkService.isConnected() && this.add(failed));
    if (failed.length > 0) this.repetition = setTimeout(repeat, growingPause(this.failures));
  }

  /** The account that the user looks at doesn't wait for the others. */
  private next(): string | undefined {
    const shown = CoreRepository.getDefaultAccount()?.address;
    return shown !== undefined && this.due.has(shown) ? shown : this.due.values().next().value;
  }
}

/** Whether it is useless to ask again. */
export const isFinal = (failure: unknown) => failure instanceof NodeRefusal && !failure.isPassing;
