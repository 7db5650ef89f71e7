/**
 * The kinds of texts that people can scan, paste or open.
 */
export const StringType = {
  VornPayloadReference: 'VornPayloadReference',
  VornPairingToken: 'VornPairingToken',
  VornTranslation: 'VornTranslation',
  XrplTransactionHash: 'XrplTransactionHash',
  XrplDestination: 'XrplDestination',
  XrplDestinationTag: 'XrplDestinationTag',
  XrplSignedTransaction: 'XrplSignedTransaction',
  XrplTransactionTemplate: 'XrplTransactionTemplate',
  XrplSecret: 'XrplSecret',
  PayId: 'PayId',
  XrplAltFamilySeedAlphabet: 'XrplAltFamilySeedAlphabet',
  VornFeature: 'VornFeature',
  VornKiplet: 'VornKiplet',
  Invalid: 'Invalid',
} as const;
/**
 * Each value repeats its key, so this is a union of literal strings, and comparing `reading.type`
 * with a member narrows a `Reading` to the fields of that kind.
 */
export type StringType = (typeof StringType)[keyof typeof StringType];

/**
 * Second discriminant beside `type`: it decides whether a secret carries `familySeed`,
 * `hexPrivateKey` or `mnemonic`.
 */
export const SecretType = {
  FamilySeed: 'FamilySeed',
  Hex: 'Hex',
  Mnemonic: 'Mnemonic',
} as const;
export type SecretType = (typeof SecretType)[keyof typeof SecretType];
