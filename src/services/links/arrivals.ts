/**
 * Links and push messages that the user has opened. They wait while the app is locked or a signature is under way; then
 * they act once, in order.
 */
import { LoggerService } from '#/base/logger';
import { AuthenticationService, LockStatus } from '#/services/authentication-service';

const logger = LoggerService.createLogger('Arrivals');
const waiting: (() => Promise<void>)[] = [];
let signatures = 0;
let isActing = false;

const mayAct = () => signatures === 0 && AuthenticationService.getLockStatus() === LockStatus.UNLOCKED;

async function actInOrder(): Promise<void> {
  if (isActing) return;
  isActing = true;
  while (mayAct()) {
    const act = waiting.shift();
    if (!act) break;
    await act().catch((failure) => logger.error('What was opened failed', failure));
  }
  isActing = false;
}

AuthenticationService.on('lockStateChange', () => void actInOrder());

export const Arrivals = {
  add(act: () => Promise<void>): void {
    waiting.push(act);
    void actInOrder();
  },

  /** Nothing acts until the given function is called. */
  holdForSignature(): () => void {
    signatures += 1;
    let isHeld = true;
    return () => {
      if (!isHeld) return;
      isHeld = false;
      signatures -= 1;
      void actInOrder();
    };
  },
};
