/**
 * Fingerprint and face recognition. A browser has no sensor that could stand for the passcode, so this one always
 * answers that there is none.
 */

/** Names of the errors by which callers tell failures apart. */
export const BiometricErrors = {
  APP_NOT_ACTIVE: 'APP_NOT_ACTIVE',
  ERROR_USER_CANCEL: 'ERROR_USER_CANCEL',
  /** Another finger or face was enrolled since. */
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
  /** Fails when no sensor can be used. */
  isSensorAvailable: (): Promise<Sensor> => noSensor(),
  refreshAuthenticationKey: (): Promise<void> => noSensor(),
  /** Shows the system's prompt with the reason. */
  authenticate: (_reason: string): Promise<Sensor> => noSensor(),
};
