/**
 * Error messages that may be needed before the translations are loaded, or that only developers read. The start-up
 * recognises a refused device by comparing these texts, so all of them must be different.
 */
export const ErrorMessages = {
  default: 'Something went wrong. Please try again.',
  partMissing: 'A part of Kelvo did not arrive. Check your connection and try again.',
  storageDecryptionFailed:
    'Kelvo could not open its encrypted storage. Try again later. If this keeps happening, you can wipe Kelvo and import your accounts again.',
  appAlreadyRunningInDifferentProcess:
    'Kelvo is already running elsewhere on this device. Look there first, because it may ask you something. Then close it, and open Kelvo again.',
  runningOnRootedDevice: 'Kelvo does not run on rooted devices, because your secrets would not be safe there.',
  runningOnJailBrokenDevice: 'Kelvo does not run on jailbroken devices, because your secrets would not be safe there.',
  timeout: 'The server took too long to answer. Please try again.',
  invalidJson: 'The server sent an answer that Kelvo could not read.',
  unexpectedValidationError: 'The transaction could not be checked because of an unexpected error.',
} as const;
