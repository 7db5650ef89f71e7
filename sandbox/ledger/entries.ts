/**
 * The types of all ledger entries. Their members are those that nodes send.
 */
import type { Amount, TokenAmount } from './amounts';

interface Common {
  Flags: number;
  /** The last transaction that changed the entry. */
  PreviousTxnID?: string;
  PreviousTxnLgrSeq?: number;
  /** Notes of the owner. Only networks with hooks have them. */
  Remarks?: { Remark: Remark }[];
}

export interface Remark {
  RemarkName: string;
  RemarkValue?: string;
  Flags?: number;
}

/** One of the two assets of a pool. The native asset has no issuer. */
export interface Issue {
  currency: string;
  issuer?: string;
}

export interface AccountRoot extends Common {
  LedgerEntryType: 'AccountRoot';
  Account: string;
  Balance: string;
  Sequence: number;
  OwnerCount: number;
  AccountTxnID?: string;
  /** Set if this is the account of a pool. */
  AMMID?: string;
  RegularKey?: string;
  Domain?: string;
  EmailHash?: string;
  MessageKey?: string;
  TransferRate?: number;
  TickSize?: number;
  TicketCount?: number;
  WalletLocator?: string;
  NFTokenMinter?: string;
  MintedNFTokens?: number;
  BurnedNFTokens?: number;
  FirstNFTokenSequence?: number;
  /** Numbers the accounts, on networks with hooks. */
  AccountIndex?: string;
  /** Ledgers and times (in seconds) since which the account takes part in rewards. */
  RewardLgrFirst?: number;
  RewardLgrLast?: number;
  RewardTime?: number;
  RewardAccumulator?: string;
}

export interface RippleState extends Common {
  LedgerEntryType: 'RippleState';
  /** The balance as the low account sees it. Its `issuer` has no meaning. */
  Balance: TokenAmount;
  LowLimit: TokenAmount;
  HighLimit: TokenAmount;
  LowNode: string;
  HighNode: string;
  LowQualityIn?: number;
  LowQualityOut?: number;
  HighQualityIn?: number;
  HighQualityOut?: number;
}

/** The ledger here has no owner directories, so these page numbers are always "0". */
interface Owned extends Common {
  OwnerNode: string;
}

export interface Offer extends Owned {
  LedgerEntryType: 'Offer';
  Account: string;
  Sequence: number;
  TakerPays: Amount;
  TakerGets: Amount;
  BookDirectory: string;
  BookNode: string;
  Expiration?: number;
}

export interface Check extends Owned {
  LedgerEntryType: 'Check';
  Account: string;
  Destination: string;
  DestinationNode: string;
  DestinationTag?: number;
  SourceTag?: number;
  SendMax: Amount;
  Sequence: number;
  Expiration?: number;
  InvoiceID?: string;
}

export interface Escrow extends Owned {
  LedgerEntryType: 'Escrow';
  Account: string;
  Destination: string;
  DestinationNode: string;
  DestinationTag?: number;
  SourceTag?: number;
  Amount: string;
  Condition?: string;
  CancelAfter?: number;
  FinishAfter?: number;
}

export interface PayChannel extends Owned {
  LedgerEntryType: 'PayChannel';
  Account: string;
  Destination: string;
  DestinationNode: string;
  DestinationTag?: number;
  SourceTag?: number;
  Amount: string;
  Balance: string;
  PublicKey: string;
  SettleDelay: number;
  Expiration?: number;
  CancelAfter?: number;
}

export interface Ticket extends Owned {
  LedgerEntryType: 'Ticket';
  Account: string;
  TicketSequence: number;
}

export interface SignerList extends Owned {
  LedgerEntryType: 'SignerList';
  SignerEntries: { SignerEntry: { Account: string; SignerWeight: number } }[];
  SignerListID: number;
  SignerQuorum: number;
}

export interface NFTokenPage extends Common {
  LedgerEntryType: 'NFTokenPage';
  NFTokens: { NFToken: { NFTokenID: string; URI?: string } }[];
}

export interface NFTokenOffer extends Owned {
  LedgerEntryType: 'NFTokenOffer';
  Owner: string;
  NFTokenID: string;
  NFTokenOfferNode: string;
  Amount: Amount;
  Destination?: string;
  Expiration?: number;
}

export interface URIToken extends Owned {
  LedgerEntryType: 'URIToken';
  Owner: string;
  Issuer: string;
  URI: string;
  Digest?: string;
  Amount?: Amount;
  Destination?: string;
}

export interface AMM extends Owned {
  LedgerEntryType: 'AMM';
  Account: string;
  Asset: Issue;
  Asset2: Issue;
  LPTokenBalance: TokenAmount;
  TradingFee: number;
  AuctionSlot?: {
    Account: string;
    AuthAccounts?: unknown;
    DiscountedFee: number;
    Expiration: number;
    Price: TokenAmount;
  };
}

export interface Credential extends Common {
  LedgerEntryType: 'Credential';
  Subject: string;
  Issuer: string;
  CredentialType: string;
  Expiration?: number;
  URI?: string;
  IssuerNode: string;
  SubjectNode: string;
}

export interface DepositPreauth extends Owned {
  LedgerEntryType: 'DepositPreauth';
  Account: string;
  Authorize: string;
}

export interface DID extends Owned {
  LedgerEntryType: 'DID';
  Account: string;
  Data?: string;
  DIDDocument?: string;
  URI?: string;
}

export interface Oracle extends Owned {
  LedgerEntryType: 'Oracle';
  Owner: string;
  Provider: string;
  AssetClass: string;
  URI?: string;
  /** Seconds since 1970. */
  LastUpdateTime: number;
  PriceDataSeries: { PriceData: PriceData }[];
}

export interface PriceData {
  BaseAsset: string;
  QuoteAsset: string;
  AssetPrice?: string;
  Scale?: number;
}

/** A multi-purpose token, with the settings of its issuer. */
export interface MPTokenIssuance extends Owned {
  LedgerEntryType: 'MPTokenIssuance';
  Issuer: string;
  Sequence: number;
  OutstandingAmount: string;
  AssetScale?: number;
  MaximumAmount?: string;
  MPTokenMetadata?: string;
  TransferFee?: number;
}

/** The right of an account to hold a multi-purpose token. */
export interface MPToken extends Owned {
  LedgerEntryType: 'MPToken';
  Account: string;
  MPTokenIssuanceID: string;
}

export interface Hook extends Owned {
  LedgerEntryType: 'Hook';
  Account: string;
  Hooks: { Hook: Record<string, unknown> }[];
}

export interface Amendments extends Common {
  LedgerEntryType: 'Amendments';
  Amendments: string[];
}

export type Entry =
  | AccountRoot
  | AMM
  | Amendments
  | Check
  | Credential
  | DepositPreauth
  | DID
  | Escrow
  | Hook
  | MPToken
  | MPTokenIssuance
  | NFTokenOffer
  | NFTokenPage
  | Offer
  | Oracle
  | PayChannel
  | RippleState
  | SignerList
  | Ticket
  | URIToken;

export type EntryType = Entry['LedgerEntryType'];
export type EntryOf<Type extends EntryType> = Extract<Entry, { LedgerEntryType: Type }>;
