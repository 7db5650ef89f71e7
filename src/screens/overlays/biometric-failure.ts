/**
 * What the user is told when a fingerprint or face was refused.
 */
import { Localize } from '#/base/localize';
import { BiometricErrors } from '#/platform/modules/biometric';

/** Nothing for a prompt that the user closed. */
export function messageOfBiometricFailure(failure: unknown): string | undefined {
  const { name } = Object(failure) as { name?: string };
  if (name === BiometricErrors.ERROR_USER_CANCEL) return undefined;
  const isChanged = name === BiometricErrors.ERROR_BIOMETRIC_HAS_BEEN_CHANGED;
  return Localize.t(isChanged ? 'global.biometricChangeError' : 'global.invalidBiometryAuth');
}
