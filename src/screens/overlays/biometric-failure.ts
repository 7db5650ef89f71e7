/**
 * The messages after a fingerprint or face was refused.
 */
import { Localize } from '#/base/localize';
import { BiometricErrors } from '#/platform/modules/biometric';

/** Returns `undefined` if the user has closed the prompt. */
export function messageOfBiometricFailure(failure: unknown): string | undefined {
  const { name } = Object(failure) as { name?: string };
  if (name === BiometricErrors.ERROR_USER_CANCEL) return undefined;
  const isChanged = name === BiometricErrors.ERROR_BIOMETRIC_HAS_BEEN_CHANGED;
  return Localize.t(isChanged ? 'global.biometricChangeError' : 'global.invalidBiometryAuth');
}
