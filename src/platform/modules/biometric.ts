/**
 * Fingerprint and face recognition. Browsers offer no sensor that could replace the passcode, so these functions always
 * report that there is none.
 */

/** Callers tell errors apart by these names. */
export const BiometricErrors = {
  APP_NOT_ACTIVE: 'APP_NOT_ACTIVE',
  ERROR_USER_CANCEL: 'ERROR_USER_CANCEL',
  /** A new finger or face was added since the last use. */
  ERROR_BIOMETRIC_HAS_BEEN_CHANGED: 'ERROR_BIOMETRIC_HAS_BEEN_CHANGED',
  ERROR_NOT_AVAILABLE: 'ERROR_NOT_AVAILABLE',
} as const;

type Sensor = 'FaceID' | 'TouchID' | 'Biometrics';

async function noSensor(): Promise<never> {
  const error = new Error('This device has no biometric sensor.');
  error.name = BiometricErrors.ERROR_NOT_AVAILABLE;
  throw error;
}

export const BiometricModule = {
  /** Rejects if no sensor can be used. */
  isSensorAvailable: (): Promise<Sensor> => noSensor(),
  refreshAuthenticationKey: (): Promise<void> => noSensor(),
  /** Shows the system's question, with the reason. */
  authenticate: (_reason: string): Promise<Sensor> => noSensor(),
};
