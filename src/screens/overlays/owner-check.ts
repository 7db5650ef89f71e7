/**
 * Checks that the app's owner is there, by passcode or by sensor. Only one check runs at a time, so nothing happens
 * twice if people enter a code twice or use the sensor as well. Answers don't count after the app has locked.
 */
import type { RefObject } from 'react';
import { VibrateHapticFeedback } from '#/app/dialogs';
import { AuthenticationService } from '#/services/authentication-service';
import { CoreRepository } from '#/storage/repositories';
import type { SecurePinInput } from '#/ui/kit';
import { messageOfBiometricFailure } from './biometric-failure';

interface Proof {
  method: 'PIN' | 'BIOMETRIC';
  /** Opens the vaults with the encryption level "Passcode". */
  encryptionKey: string;
}

interface Callbacks {
  /** No other check begins until this has finished. If it fails, `onFailure` gets the error. */
  onSuccess: (proof: Proof) => unknown;
  /** Called after the keypad was cleared. */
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

  /** The prompt of the sensor shows `reason`. */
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

/** Has no message if the user has closed the prompt. */
export class SensorFailure extends Error {}

/** Vibrates to show that an answer was refused, unless the user has turned vibration off. */
export function vibrateRefusal(): void {
  if (CoreRepository.getSettings().hapticFeedback) VibrateHapticFeedback('notificationError');
}
