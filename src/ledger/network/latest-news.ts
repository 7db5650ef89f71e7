/**
 * Recognises answers that are older than the latest news about the user's accounts, and asks again. Several servers may
 * share one address, and some of them get each ledger a little later than the others.
 */
import { isRecent } from '#/base/is-recent';
import { numberOf } from '#/base/unknown';
import { growingPause } from '#/platform/growing-pause';
import type { Message } from '#/platform/ledger-client';
import { AccountRepository } from '#/storage/repositories';
import type { Reply } from './reply';

/** In milliseconds. The app leaves nodes that are later than this. */
const LONGEST_DELAY = 60_000;
const MOST_ATTEMPTS = 3;

export class LatestNews {
  /** The ledger of the latest transaction, or the one before which others may have been missed. */
  private ledger = 0;
  private heardAt = 0;

  /** `onLack` is called when an older answer had to do, because a newer one will come later. */
  constructor(private readonly onLack: () => void) {}

  /** Call it with the present ledger when there are news, or may have been. */
  hear(ledger: number): void {
    if (ledger >= this.getLedger()) Object.assign(this, { ledger, heardAt: Date.now() });
  }

  /** Returns 0 if the news are so old that every answer includes them. */
  private getLedger(): number {
    return isRecent(Date.now() - this.heardAt, LONGEST_DELAY) ? this.ledger : 0;
  }

  /**
   * Resolves to an answer that includes the latest news. If there is none for a while, an older one is better than none.
   */
  async answer(request: Message, ask: (question: Message) => Promise<Reply>, isWanted: () => boolean): Promise<Reply> {
    let reply = await ask(request);
    const ledger = this.getLedger();
    if (ledger === 0 || !isAboutUser(request)) return reply;
    for (let attempt = 1; isWanted(); attempt += 1) {
      const told = ledgerOf(request, reply);
      // Some servers don't say in which ledger they have found nothing. They must look in the right one.
      if (told === 'unknown') return ask({ ...request, ledger_index: ledger }).catch(() => this.makeDoWith(reply));
      if (told >= ledger) return reply;
      if (attempt === MOST_ATTEMPTS) return this.makeDoWith(reply);
      await new Promise((resolve) => setTimeout(resolve, growingPause(attempt)));
      reply = await ask(request).catch(() => reply);
    }
    return reply;
  }

  private makeDoWith(reply: Reply): Reply {
    this.onLack();
    return reply;
  }
}

const isAboutUser = ({ account }: Message) =>
  typeof account === 'string' && AccountRepository.findOne({ address: account }) !== undefined;

/** Answers about a ledger that the request names are never too old. */
function ledgerOf({ command, ledger_index, ledger_index_max, marker }: Message, reply: Reply): number | 'unknown' {
  const isHistory = command === 'account_tx' && ledger_index_max === undefined && marker === undefined;
  if (isHistory) return numberOf(reply.ledger_index_max) ?? Number.POSITIVE_INFINITY;
  if (ledger_index !== 'validated') return Number.POSITIVE_INFINITY;
  return numberOf(reply.ledger_index) ?? ('error' in reply ? 'unknown' : Number.POSITIVE_INFINITY);
}
