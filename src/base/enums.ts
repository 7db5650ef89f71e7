/**
 * Kinds of accounts, biometrics and networks. The values are stored in the database: they never change.
 */

export const AccountTypes = {
  Regular: 'Regular',
  /** The key lives on a card. */
  Tangem: 'Tangem',
} as const;
export type AccountTypes = (typeof AccountTypes)[keyof typeof AccountTypes];

/** How an account's secret is protected. */
export const EncryptionLevels = {
  /** On a card. */
  Physical: 'Physical',
  /** In a vault with a passphrase of its own. */
  Passphrase: 'Passphrase',
  /** In a vault that opens with the app's passcode. */
  Passcode: 'Passcode',
  /** The app holds no secret. */
  None: 'None',
} as const;
export type EncryptionLevels = (typeof EncryptionLevels)[keyof typeof EncryptionLevels];

export const AccessLevels = {
  Full: 'Full',
  Readonly: 'Readonly',
} as const;
export type AccessLevels = (typeof AccessLevels)[keyof typeof AccessLevels];

export const BiometryType = {
  FaceID: 'FaceID',
  TouchID: 'TouchID',
  Biometrics: 'Biometrics',
  None: 'None',
} as const;
export type BiometryType = (typeof BiometryType)[keyof typeof BiometryType];

export const NetworkType = {
  Main: 'Mainnet',
  Test: 'Testnet',
  Dev: 'Devnet',
  Custom: 'Custom',
} as const;
export type NetworkType = (typeof NetworkType)[keyof typeof NetworkType];

/** How the backend's list of networks and nodes may differ from the stored one. */
export const NetworkRailsChangesType = {
  AddedNetwork: 'AddedNetwork',
  RemovedNetwork: 'RemovedNetwork',
  AddedNode: 'AddedNode',
  RemovedNode: 'RemovedNode',
  ChangedProperty: 'ChangedProperty',
} as const;
export type NetworkRailsChangesType = (typeof NetworkRailsChangesType)[keyof typeof NetworkRailsChangesType];
