/**
 * Shares the card reader, which can have only one session at a time. A new session replaces the one before it, and the
 * earlier one continues when the new one is closed. The last session stays open for a while, so that a card at the
 * phone can finish.
 */
import { Prompt } from '#/app/dialogs';
import { isCardAsked, TangemSdk, whenCardsAreFree } from '#/base/card';
import { Localize } from '#/base/localize';
import { LoggerService } from '#/base/logger';
import { AuthenticationService } from '#/services/authentication-service';

const logger = LoggerService.createLogger('CardSession');

/** Starts or restarts a session of the reader. */
type Begin = () => void;

/** All sessions that are still needed, the latest last. */
const wanted = new Set<Begin>();
/** The session that the reader has at the moment. */
let present: Begin | undefined;

function change(next?: Begin): void {
  present = next;
  if (next) next();
  else TangemSdk.stopSession().catch(failed);
}

const failed = (failure: unknown) => logger.warn('The reader did not follow', failure);

/**
 * Opens a session and returns a function that closes it after some milliseconds. It never throws: `complaint` is
 * logged, and the next command to the card reports the error.
 */
export function openCardSession(
  options?: Parameters<typeof TangemSdk.startSession>[0],
  complaint = 'Unexpected error TangemSDK startSession',
): (delay?: number) => void {
  const begin = () =>
    void TangemSdk.startSession(options).catch((failure) => LoggerService.recordError(complaint, failure));
  wanted.add(begin);
  change(begin);
  return (delay = 0) => {
    wanted.delete(begin);
    const end = () => {
      if (present === begin) change([...wanted].at(-1));
    };
    // If the session closed now, a card at work would be interrupted.
    if (wanted.size > 0) void whenCardsAreFree().then(end);
    else setTimeout(end, delay);
  };
}

/** Stops waiting for a card. If a card is already working, it finishes and its caller gets the result. */
export async function giveUpCards(): Promise<void> {
  if (!isCardAsked()) return;
  await TangemSdk.stopSession().catch(failed);
  await whenCardsAreFree();
  // The screen below may still need its session.
  present?.();
}

// A question for a card doesn't continue after the app was locked.
AuthenticationService.on('lockStateChange', () => void giveUpCards());

/** The errors after the user has closed the reader's dialog, or the app has done so. */
const givenUp = ['The user cancelled the operation', 'The card session has ended.'];

/**
 * Tells the user if he has used the wrong card. Returns `true` if he needs no further message, because he knows the
 * reason now, or has cancelled.
 */
export function settleFailure(failure: unknown): boolean {
  const reason = failure instanceof Error ? failure.message : '';
  if (reason === 'Wrong card') Prompt(Localize.t('global.error'), Localize.t('account.wrongCard'));
  return reason === 'Wrong card' || givenUp.includes(reason);
}
