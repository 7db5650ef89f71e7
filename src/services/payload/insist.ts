/**
 * Repeats what must succeed in the end, such as a report to the backend or a search in the ledger. The pauses between
 * the attempts grow to a minute. News that makes another attempt promising ends the pause, and the pauses begin anew.
 */
import { LoggerService } from '#/base/logger';
import { NetworkService } from '#/ledger/network/network-service';
import { growingPause } from '#/platform/growing-pause';
import type { Message } from '#/platform/ledger-client';
import { AccountService } from '#/services/account-service';
import { BackendPresence } from '#/services/backend-presence';

const LONGEST_PAUSE_SECONDS = 60;
/**
 * Milliseconds. Connections may come and go all the time, and nobody must get a request for each. So news doesn't end
 * a pause before this time, and the first pause after it is about as long.
 */
const SHORTEST_REST = 3000;
const FAILURES_AFTER_NEWS = 2;
/** Milliseconds. The more is being repeated, the longer all of it rests, because the backend gets all of it. */
const REST_FOR_OTHERS = 300;

/** The number of things that are being repeated. */
let running = 0;

const logger = LoggerService.createLogger('Insist');

/** Repeats `attempt` until it returns a result. `hash` is the transaction that it searches for. */
export async function insist<Result>(attempt: () => Promise<Result | undefined>, hash?: string): Promise<Result> {
  let hasNews = false;
  let endPause = () => {};
  const hear = () => {
    hasNews = true;
    endPause();
  };
  const hearTransaction = (transaction: Message) => transaction.hash === hash && hear();
  NetworkService.on('connect', hear);
  BackendPresence.on('back', hear);
  if (hash) AccountService.on('transaction', hearTransaction).on('gap', hear);
  running += 1;
  try {
    for (let failures = 1; ; failures += 1) {
      hasNews = false;
      try {
        const result = await attempt();
        if (result !== undefined) return result;
      } catch (failure) {
        logger.warn('Trying again later', failure);
      }
      const pause = growingPause(failures, LONGEST_PAUSE_SECONDS);
      await rest(Math.min(pause, SHORTEST_REST) + (running - 1) * REST_FOR_OTHERS);
      if (pause > SHORTEST_REST && !hasNews) {
        const news = new Promise<void>((resolve) => {
          endPause = resolve;
        });
        await Promise.race([rest(pause - SHORTEST_REST), news]);
      }
      if (hasNews) failures = FAILURES_AFTER_NEWS;
    }
  } finally {
    running -= 1;
    NetworkService.off('connect', hear);
    BackendPresence.off('back', hear);
    AccountService.off('transaction', hearTransaction).off('gap', hear);
  }
}

const rest = (milliseconds: number) => new Promise<void>((resolve) => setTimeout(resolve, milliseconds));
