/**
 * Describes a transaction type: its fields, and what it does to the ledger. To add a type, write such a record and name
 * it in `index.ts`.
 */
import type { Amount, TokenAmount } from '../amounts';
import type { AccountRoot, Issue, PriceData, Remark, SignerList } from '../entries';
import type { NetworkRules } from '../network-rules';
import type { View } from '../view';

/** The fields of all transaction types, with the types of values that the codec returns. */
export interface Fields {
  Amount: Amount;
  Amount2: Amount;
  Amounts: { AmountEntry: { Amount: Amount } }[];
  Asset: Issue;
  Asset2: Issue;
  AssetClass: string;
  AssetScale: number;
  AuthAccounts: unknown;
  Authorize: string;
  BidMax: TokenAmount;
  BidMin: TokenAmount;
  Blob: string;
  Balance: string;
  CancelAfter: number;
  Channel: string;
  CheckID: string;
  ClearFlag: number;
  Condition: string;
  CredentialType: string;
  Data: string;
  DeliverMin: Amount;
  Destination: string;
  DestinationTag: number;
  DIDDocument: string;
  Digest: string;
  Domain: string;
  EscrowID: string;
  EmailHash: string;
  Expiration: number;
  FinishAfter: number;
  Fulfillment: string;
  Holder: string;
  Hooks: { Hook: Record<string, unknown> }[];
  Inform: string;
  InvoiceID: string;
  Issuer: string;
  LastUpdateTime: number;
  LimitAmount: TokenAmount;
  LPTokenIn: TokenAmount;
  MaximumAmount: string;
  MessageKey: string;
  MintURIToken: { URI: string; Digest?: string; Flags?: number };
  MPTokenIssuanceID: string;
  MPTokenMetadata: string;
  NFTokenBrokerFee: Amount;
  NFTokenBuyOffer: string;
  NFTokenID: string;
  NFTokenMinter: string;
  NFTokenOffers: string[];
  NFTokenSellOffer: string;
  NFTokenTaxon: number;
  ObjectID: string;
  OfferID: string;
  OfferSequence: number;
  OracleDocumentID: number;
  Owner: string;
  Paths: { account?: string; currency?: string; issuer?: string }[][];
  PriceDataSeries: { PriceData: PriceData }[];
  Provider: string;
  PublicKey: string;
  QualityIn: number;
  QualityOut: number;
  RegularKey: string;
  Remarks: { Remark: Remark }[];
  SendMax: Amount;
  SetFlag: number;
  SettleDelay: number;
  Signature: string;
  SignerEntries: SignerList['SignerEntries'];
  SignerQuorum: number;
  Subject: string;
  TakerGets: Amount;
  TakerPays: Amount;
  TickSize: number;
  TicketCount: number;
  TradingFee: number;
  TransferFee: number;
  TransferRate: number;
  Unauthorize: string;
  URI: string;
  URITokenID: string;
  URITokenIDs: string[];
  WalletLocator: string;
  WalletSize: number;
}

/** Fields that every transaction may have. */
export interface SharedFields {
  TransactionType: string;
  Account: string;
  Fee: string;
  Sequence: number;
  SigningPubKey: string;
  Flags?: number;
  TicketSequence?: number;
  LastLedgerSequence?: number;
  AccountTxnID?: string;
  NetworkID?: number;
  SourceTag?: number;
  TxnSignature?: string;
  Signers?: { Signer: { Account: string; SigningPubKey: string; TxnSignature: string } }[];
  Memos?: unknown;
  /** Networks with hooks only. */
  HookParameters?: unknown;
  OperationLimit?: number;
  PreviousTxnID?: string;
}

export const sharedFields = new Set<string>([
  'TransactionType',
  'Account',
  'Fee',
  'Sequence',
  'SigningPubKey',
  'Flags',
  'TicketSequence',
  'LastLedgerSequence',
  'AccountTxnID',
  'NetworkID',
  'SourceTag',
  'TxnSignature',
  'Signers',
  'Memos',
  'OperationLimit',
  'PreviousTxnID',
] satisfies (keyof SharedFields)[]);

export interface Context<Own = Partial<Fields>> {
  tx: SharedFields & Own;
  flags: number;
  /** Identifies what the transaction makes: its sequence number or that of its ticket. */
  sequence: number;
  view: View;
  /** The sender's account, after it has paid the fee. */
  account: AccountRoot;
  /** `true` if the account signed with its own key, `false` for any other key that may sign for it. */
  isMasterKey: boolean;
  /** In drops, before the fee was paid. The fee may be paid from the reserve. */
  balanceBefore: string;
  network: NetworkRules;
  ledgerIndex: number;
  /** The close time of the last ledger, in seconds since 2000. */
  now: number;
  /** Added to the metadata. */
  outcome: Outcome;
}

export interface Outcome {
  delivered?: Amount;
  /** The ids of what was made or traded, with the names that nodes use, such as "nftoken_id". */
  identifiers?: Record<string, string>;
}

export interface TransactionType {
  required: readonly (keyof Fields)[];
  optional: readonly (keyof Fields)[];
  /** The native asset, if only networks with this one have the type. */
  asset?: string;
  /** Drops in addition to the usual fee. */
  extraFee?(tx: Partial<Fields>, network: NetworkRules): number;
  apply(context: Context): void;
}

/** `apply` sees the type's own fields only. Required fields are never `undefined` there. */
export function transactionType<Required extends keyof Fields = never, Optional extends keyof Fields = never>(
  type: Omit<TransactionType, 'apply' | 'required' | 'optional'> & {
    required?: readonly Required[];
    optional?: readonly Optional[];
    apply(context: Context<Pick<Fields, Required> & Partial<Pick<Fields, Optional>>>): void;
  },
): TransactionType {
  // The caller has checked that all required fields are present.
  return { required: [], optional: [], ...type, apply: type.apply as TransactionType['apply'] };
}
