/**
 * The names of all types. A name is valid if it is a key of its table.
 */

const tableOf = <Name extends string>(...names: Name[]) =>
  // Each name has itself as its value.
  Object.fromEntries(names.map((name) => [name, name])) as { readonly [Each in Name]: Each };

/** All transaction types that have a class. */
export const TransactionTypes = tableOf(
  'Payment',
  'TrustSet',
  'AccountDelete',
  'AccountSet',
  'OfferCreate',
  'OfferCancel',
  'EscrowCreate',
  'EscrowCancel',
  'EscrowFinish',
  'SetRegularKey',
  'SignerListSet',
  'DepositPreauth',
  'CheckCreate',
  'CheckCash',
  'CheckCancel',
  'TicketCreate',
  'PaymentChannelCreate',
  'PaymentChannelClaim',
  'PaymentChannelFund',
  'NFTokenModify',
  'NFTokenMint',
  'NFTokenBurn',
  'NFTokenCreateOffer',
  'NFTokenAcceptOffer',
  'NFTokenCancelOffer',
  'SetHook',
  'ClaimReward',
  'Invoke',
  'Import',
  'URITokenMint',
  'URITokenBurn',
  'URITokenBuy',
  'URITokenCreateSellOffer',
  'URITokenCancelSellOffer',
  'GenesisMint',
  'EnableAmendment',
  'AMMBid',
  'AMMCreate',
  'AMMDelete',
  'AMMDeposit',
  'AMMVote',
  'AMMWithdraw',
  'Remit',
  'Clawback',
  'DIDDelete',
  'DIDSet',
  'OracleSet',
  'OracleDelete',
  'MPTokenIssuanceCreate',
  'MPTokenIssuanceDestroy',
  'MPTokenIssuanceSet',
  'MPTokenAuthorize',
  'CredentialCreate',
  'CredentialAccept',
  'CredentialDelete',
  'SetRemarks',
);
export type TransactionTypes = keyof typeof TransactionTypes;

/** Requests to sign that aren't transactions. */
export const PseudoTransactionTypes = tableOf('SignIn', 'PaymentChannelAuthorize');
export type PseudoTransactionTypes = keyof typeof PseudoTransactionTypes;

/** The `Type` of transactions without a class. Their JSON has the ledger's name of the type. */
export const FallbackTypes = { FallbackTransaction: '__fallback_transactions' } as const;
export type FallbackTypes = (typeof FallbackTypes)[keyof typeof FallbackTypes];

export const LedgerEntryTypes = tableOf(
  'AccountRoot',
  'Amendments',
  'AMM',
  'Check',
  'DepositPreauth',
  'DirectoryNode',
  'Escrow',
  'FeeSettings',
  'LedgerHashes',
  'NegativeUNL',
  'NFTokenOffer',
  'URIToken',
  'NFTokenPage',
  'Offer',
  'Ticket',
  'PayChannel',
  'RippleState',
  'SignerList',
  'EmittedTxn',
  'Oracle',
);
export type LedgerEntryTypes = keyof typeof LedgerEntryTypes;

/** The entries that the app shows. */
export type LedgerObjectTypes = 'Check' | 'Escrow' | 'NFTokenOffer' | 'Offer' | 'PayChannel' | 'Ticket' | 'URIToken';

export const InstanceTypes = tableOf('GenuineTransaction', 'FallbackTransaction', 'PseudoTransaction', 'LedgerObject');
export type InstanceTypes = keyof typeof InstanceTypes;

/** Tells whether something decreases or increases. */
export const OperationActions = tableOf('DEC', 'INC');
export type OperationActions = keyof typeof OperationActions;

export const OfferStatus = tableOf('CREATED', 'PARTIALLY_FILLED', 'FILLED', 'CANCELLED', 'KILLED', 'UNKNOWN');
export type OfferStatus = keyof typeof OfferStatus;

export const ClaimRewardStatus = tableOf('OptIn', 'OptOut');
export type ClaimRewardStatus = keyof typeof ClaimRewardStatus;

/** Tells whether an amount changes the viewer's balance: now, maybe later, or never. */
export const MonetaryStatus = tableOf('IMMEDIATE_EFFECT', 'POTENTIAL_EFFECT', 'NO_EFFECT');
export type MonetaryStatus = keyof typeof MonetaryStatus;

export const AssetTypes = tableOf('NFToken', 'URIToken');
export type AssetTypes = keyof typeof AssetTypes;
