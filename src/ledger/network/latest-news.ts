/**
 * Recognises answers that are older than the latest news about the user's accounts. Several servers may share one
 * address, and some of them get each ledger a little later than the others.
 */
import { isRecent } from '#/base/is-recent';
import { numberOf } from '#/base/unknown';
import type { Message } from '#/platform/ledger-client';
import { AccountRepository } from '#/storage/repositories';
import type { Reply } from './reply';

/** In milliseconds. The app leaves nodes that are later than this. */
const LONGEST_DELAY = 60_000;

export class LatestNews {
  /** The ledger of the latest transaction, or the one before which others may have been missed. */
  private ledger = 0;
  private heardAt = 0;

  /** Call it with the present ledger when there are news, or may have been. */
  hear(ledger: number): void {
    if (ledger >= this.getLedger()) Object.assign(this, { ledger, heardAt: Date.now() });
  }

  /** Returns 0 if the news are so old that every answer includes them. */
  private getLedger(): number {
    return isRecent(Date.now() - this.heardAt, LONGEST_DELAY) ? this.ledger : 0;
  }

  /** Returns what to ask if the reply is older than the news, and `undefined` otherwise. */
  nextQuestion(question: Message, reply: Reply): Message | undefined {
    const ledger = this.getLedger();
    if (ledger === 0 || isAboutStranger(question)) return undefined;
    const told = ledgerOf(question, reply);
    // Some servers don't say in which ledger they have found nothing. They must look in the right one.
    if (told === 'unknown') return { ...question, ledger_index: ledger };
    return told < ledger ? question : undefined;
  }
}

/** Entries of the ledger, such as checks and trust lines, are asked for without an account. They may be the user's. */
const isAboutStranger = ({ account }: Message) =>
  typeof account === 'string' && AccountRepository.findOne({ address: account }) === undefined;

/** Answers about a ledger that the request names are never too old. */
function ledgerOf({ command, ledger_index, ledger_index_max, marker }: Message, reply: Reply): number | 'unknown' {
  const isHistory = command === 'account_tx' && ledger_index_max === undefined && marker === undefined;
  if (isHistory) return numberOf(reply.ledger_index_max) ?? Number.POSITIVE_INFINITY;
  if (ledger_index !== 'validated') return Number.POSITIVE_INFINITY;
  return numberOf(reply.ledger_index) ?? ('error' in reply ? 'unknown' : Number.POSITIVE_INFINITY);
}
