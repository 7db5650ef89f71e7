/**
 * What a transaction type is made of: the fields that it takes, and what it does to the ledger. To add one, write such a
 * record and name it in `index.ts`.
 */
import type { Amount, TokenAmount } from '../amounts';
import type { AccountRoot, Issue, PriceData, Remark, SignerList } from '../entries';
import type { NetworkRules } from '../network-rules';
import type { View } from '../view';

/** Fields of all types, as the codec reads them. */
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

/** Fields that every type takes. */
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
  /** On networks with hooks only. */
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
  /** The number that names what the transaction makes: its own, or that of its ticket. */
  sequence: number;
  view: View;
  /** The sender, who has paid the fee. */
  account: AccountRoot;
  /** Whether the account signed with its own key, not one that it named. */
  isMasterKey: boolean;
  /** In drops, from before the fee was paid: the reserve may pay it. */
  balanceBefore: string;
  network: NetworkRules;
  ledgerIndex: number;
  /** In seconds since 2000, of the last closed ledger. */
  now: number;
  /** To be told in the metadata. */
  outcome: Outcome;
}

export interface Outcome {
  delivered?: Amount;
  /** Of what was made or changed hands, by the names that nodes give them, such as "nftoken_id". */
  identifiers?: Record<string, string>;
}

export interface TransactionType {
  required: readonly (keyof Fields)[];
  optional: readonly (keyof Fields)[];
  /** Code of the native asset of the networks that alone have it. */
  asset?: string;
  /** In drops, on top of the ordinary fee. */
  extraFee?(tx: Partial<Fields>, network: NetworkRules): number;
  apply(context: Context): void;
}

/** The body sees the type's own fields only, and those that are required without doubt. */
export function transactionType<Required extends keyof Fields = never, Optional extends keyof Fields = never>(
  type: Omit<TransactionType, 'apply' | 'required' | 'optional'> & {
    required?: readonly Required[];
    optional?: readonly Optional[];
    apply(context: Context<Pick<Fields, Required> & Partial<Pick<Fields, Optional>>>): void;
  },
): TransactionType {
  // Whoever calls it has checked that all required fields are there.
  return { required: [], optional: [], ...type, apply: type.apply as TransactionType['apply'] };
}
