/**
 * Whether the app's owner is there, by passcode or by sensor. One check at a time: a code that is finished twice, or
 * beside the sensor, does nothing twice. What comes after a lock counts for nothing.
 */
import type { RefObject } from 'react';
import { VibrateHapticFeedback } from '#/app/dialogs';
import { AuthenticationService } from '#/services/authentication-service';
import { CoreRepository } from '#/storage/repositories';
import type { SecurePinInput } from '#/ui/kit';
import { messageOfBiometricFailure } from './biometric-failure';

interface Proof {
  method: 'PIN' | 'BIOMETRIC';
  /** Opens the vaults of the level "Passcode". */
  encryptionKey: string;
}

interface Callbacks {
  /** Until it has ended, no other check begins. What it throws is told to `onFailure` as it is. */
  onSuccess: (proof: Proof) => unknown;
  /** The keypad is empty again. */
  onFailure: (failure: unknown) => void;
}

export class OwnerCheck {
  private isUnderWay = false;

  constructor(
    private readonly keypad: RefObject<SecurePinInput | null>,
    private readonly callbacks: Callbacks,
  ) {}

  takePasscode = (passcode: string): Promise<void> =>
    this.run('PIN', () => AuthenticationService.authenticatePasscode(passcode));

  /** The reason is shown by the sensor's own prompt. */
  askSensor = (reason: string): Promise<void> =>
    this.run('BIOMETRIC', async () => {
      await AuthenticationService.authenticateBiometrics(reason);
      return CoreRepository.getSettings().passcode ?? '';
    });

  private async run(method: Proof['method'], getKey: () => Promise<string>): Promise<void> {
    if (this.isUnderWay) return;
    this.isUnderWay = true;
    const { presence } = AuthenticationService;
    try {
      const encryptionKey = await getKey().catch((cause) => {
        throw method === 'PIN' ? cause : new SensorFailure(messageOfBiometricFailure(cause), { cause });
      });
      if (presence.aborted) return;
      await this.callbacks.onSuccess({ method, encryptionKey });
    } catch (failure) {
      if (presence.aborted) return;
      this.keypad.current?.clearInput();
      this.callbacks.onFailure(failure);
    } finally {
      this.isUnderWay = false;
    }
  }
}

/** Without a message when the user has closed the prompt himself. */
export class SensorFailure extends Error {}

/** The pulse that goes with a refusal. */
export function vibrateRefusal(): void {
  if (CoreRepository.getSettings().hapticFeedback) VibrateHapticFeedback('notificationError');
}
