/**
 * The types of accounts, biometrics and networks. Never change their values, because they are stored in the database.
 */

export const AccountTypes = {
  Regular: 'Regular',
  Tangem: 'Tangem',
} as const;
export type AccountTypes = (typeof AccountTypes)[keyof typeof AccountTypes];

/** How the secret of an account is protected. */
export const EncryptionLevels = {
  /** On a card. */
  Physical: 'Physical',
  /** In a vault with its own password. */
  Passphrase: 'Passphrase',
  /** In a vault that opens with the app's passcode. */
  Passcode: 'Passcode',
  /** The app has no secret for this account. */
  None: 'None',
} as const;
export type EncryptionLevels = (typeof EncryptionLevels)[keyof typeof EncryptionLevels];

export const AccessLevels = {
  Full: 'Full',
  Readonly: 'Readonly',
} as const;
export type AccessLevels = (typeof AccessLevels)[keyof typeof AccessLevels];

const bringsKey: Record<AccessLevels, boolean> = { Full: true, Readonly: false };

/** Returns `true` if the app has the account's own key, or knows the card that has it. */
export const hasOwnKey = ({ accessLevel }: { accessLevel?: AccessLevels }): boolean =>
  accessLevel !== undefined && bringsKey[accessLevel];

/** Where the key of each kind of account is kept. */
const keyPlaces: Record<AccountTypes, 'vault' | 'card'> = { Regular: 'vault', Tangem: 'card' };

/** Returns `true` if the account's key is on a card. */
export const isOnCard = ({ type }: { type?: AccountTypes }): boolean =>
  type !== undefined && keyPlaces[type] === 'card';

/** Returns `true` if the account's key is in a vault on the phone. */
export const hasVault = (account: { accessLevel?: AccessLevels; type?: AccountTypes }): boolean =>
  hasOwnKey(account) && keyPlaces[account.type ?? AccountTypes.Regular] === 'vault';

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

/** The possible differences between the backend's list of networks and the stored one. */
export const NetworkRailsChangesType = {
  AddedNetwork: 'AddedNetwork',
  RemovedNetwork: 'RemovedNetwork',
  AddedNode: 'AddedNode',
  RemovedNode: 'RemovedNode',
  ChangedProperty: 'ChangedProperty',
} as const;
export type NetworkRailsChangesType = (typeof NetworkRailsChangesType)[keyof typeof NetworkRailsChangesType];
