/**
 * Sessions with the card reader. Screens leave theirs open for a while, so that a card that is still held to the phone
 * can finish; whoever opens the next one in that time must not lose it.
 */
import { Prompt } from '#/app/dialogs';
import { TangemSdk } from '#/base/card';
import { Localize } from '#/base/localize';
import { LoggerService } from '#/base/logger';

const logger = LoggerService.createLogger('CardSession');

let newest = 0;

/** Never fails: the command that follows says what is wrong. Gives what closes the session, after some milliseconds. */
export function openCardSession(options?: Parameters<typeof TangemSdk.startSession>[0]): (delay?: number) => void {
  newest += 1;
  const session = newest;
  const failed = (failure: unknown) => logger.warn('The reader did not follow', failure);
  TangemSdk.startSession(options).catch(failed);
  return (delay = 0) => {
    setTimeout(() => session === newest && TangemSdk.stopSession().catch(failed), delay);
  };
}

/**
 * Whether the user knows why the card did nothing: he has closed the reader's dialog, or held another card to the phone,
 * which he is told here.
 */
export function isUnderstood(failure: unknown): boolean {
  const reason = failure instanceof Error ? failure.message : undefined;
  if (reason === 'Wrong card') Prompt(Localize.t('global.error'), Localize.t('account.wrongCard'));
  return reason === 'Wrong card' || reason === 'The user cancelled the operation';
}
