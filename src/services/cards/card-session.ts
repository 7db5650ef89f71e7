/**
 * Sessions with the card reader, which has one at a time. Whoever opens the next one must not lose it to the one before, and
 * a screen that lies beneath has its own again afterwards. The last one stays open for a while, so that a card that is still
 * held to the phone can finish.
 */
import { Prompt } from '#/app/dialogs';
import { isCardAsked, TangemSdk, whenCardsAreFree } from '#/base/card';
import { Localize } from '#/base/localize';
import { LoggerService } from '#/base/logger';
import { AuthenticationService } from '#/services/authentication-service';

const logger = LoggerService.createLogger('CardSession');

/** Begins the reader's session, also anew. */
type Begin = () => void;

/** Of all that somebody still wants, the newest last. */
const wanted = new Set<Begin>();
/** The one that the reader has. */
let present: Begin | undefined;

function change(next?: Begin): void {
  present = next;
  if (next) next();
  else TangemSdk.stopSession().catch(failed);
}

const failed = (failure: unknown) => logger.warn('The reader did not follow', failure);

/**
 * Never fails: the command that follows says what is wrong, and the log has it by the given text. Gives what closes the
 * session, after some milliseconds.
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
    // A card at work would be lost with its session.
    if (wanted.size > 0) void whenCardsAreFree().then(end);
    else setTimeout(end, delay);
  };
}

/** Nobody waits for a card any longer. One that is at work finishes first, and whoever has asked gets its result. */
export async function giveUpCards(): Promise<void> {
  if (!isCardAsked()) return;
  await TangemSdk.stopSession().catch(failed);
  await whenCardsAreFree();
  // The screen that has opened it may ask again.
  present?.();
}

// Also what was begun beneath the lock isn't asked once it is open.
AuthenticationService.on('lockStateChange', () => void giveUpCards());

/** The user has closed the reader's dialog, or it was taken away. */
const givenUp = ['The user cancelled the operation', 'The card session has ended.'];

/**
 * Whether the user knows why the card did nothing: it was given up, or he has held another card to the phone, which he is
 * told here.
 */
export function isUnderstood(failure: unknown): boolean {
  const reason = failure instanceof Error ? failure.message : '';
  if (reason === 'Wrong card') Prompt(Localize.t('global.error'), Localize.t('account.wrongCard'));
  return reason === 'Wrong card' || givenUp.includes(reason);
}
