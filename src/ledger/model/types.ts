/**
 * The names by which the kinds of ledger data are told apart. A name belongs to a table when it is one of its keys.
 */

const tableOf = <Name extends string>(...names: Name[]) =>
  // Each name stands for itself.
  Object.fromEntries(names.map((name) => [name, name])) as { readonly [Each in Name]: Each };

/** Every transaction type that has a class of its own. */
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

/** What is signed like a transaction and never reaches the ledger as one. */
export const PseudoTransactionTypes = tableOf('SignIn', 'PaymentChannelAuthorize');
export type PseudoTransactionTypes = keyof typeof PseudoTransactionTypes;

/** The `Type` of a transaction without a class. Its JSON keeps the ledger's own name. */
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

/** The entries that the app shows by themselves. */
export type LedgerObjectTypes = 'Check' | 'Escrow' | 'NFTokenOffer' | 'Offer' | 'PayChannel' | 'Ticket' | 'URIToken';

export const InstanceTypes = tableOf('GenuineTransaction', 'FallbackTransaction', 'PseudoTransaction', 'LedgerObject');
export type InstanceTypes = keyof typeof InstanceTypes;

/** Whether something goes down or up. */
export const OperationActions = tableOf('DEC', 'INC');
export type OperationActions = keyof typeof OperationActions;

export const OfferStatus = tableOf('CREATED', 'PARTIALLY_FILLED', 'FILLED', 'CANCELLED', 'KILLED', 'UNKNOWN');
export type OfferStatus = keyof typeof OfferStatus;

export const ClaimRewardStatus = tableOf('OptIn', 'OptOut');
export type ClaimRewardStatus = keyof typeof ClaimRewardStatus;

/** How an amount touches the viewing account: at once, perhaps later, or not at all. */
export const MonetaryStatus = tableOf('IMMEDIATE_EFFECT', 'POTENTIAL_EFFECT', 'NO_EFFECT');
export type MonetaryStatus = keyof typeof MonetaryStatus;

export const AssetTypes = tableOf('NFToken', 'URIToken');
export type AssetTypes = keyof typeof AssetTypes;
