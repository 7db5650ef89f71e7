/**
 * All transaction types that this ledger knows, by name. It answers "temDISABLED" to others.
 */
import type { TransactionTypes } from '#/ledger/model/types';
import { accountDelete } from './account-delete';
import { setRegularKey, signerListSet } from './account-keys';
import { accountSet } from './account-set';
import { checkCancel, checkCash, checkCreate } from './checks';
import { clawback } from './clawback';
import { depositPreauth } from './deposit-preauth';
import { escrowCancel, escrowCreate, escrowFinish } from './escrows';
import { claimReward, invoke, setHook, setRemarks } from './hooks';
import * as identity from './identity';
import * as mpt from './multi-purpose-tokens';
import { nftokenAcceptOffer, nftokenCancelOffer, nftokenCreateOffer } from './nftoken-offers';
import { nftokenBurn, nftokenMint, nftokenModify } from './nftokens';
import { offerCancel, offerCreate } from './offers';
import { oracleDelete, oracleSet } from './oracles';
import { payment } from './payment';
import { paymentChannelClaim, paymentChannelCreate, paymentChannelFund } from './payment-channels';
import * as pools from './pools';
import { remit } from './remit';
import { ticketCreate } from './tickets';
import type { TransactionType } from './transaction-type';
import { trustSet } from './trust-set';
import {
  uriTokenBurn,
  uriTokenBuy,
  uriTokenCancelSellOffer,
  uriTokenCreateSellOffer,
  uriTokenMint,
} from './uri-tokens';

/**
 * The only types of the wallet that may be missing below. The network itself makes the first two, and an import needs
 * the ledger from which it comes.
 */
type Absent = 'EnableAmendment' | 'GenesisMint' | 'Import';

/**
 * Keys are the names as transactions spell them, such as AMMBid, while the values are the
 * implementations. The annotation allows a lookup with any string and makes the caller handle
 * undefined. The satisfies clause at the end checks the literal more strictly: each type of the
 * wallet except those in Absent needs an entry, and a misspelled or unknown key is an error. A
 * type that is added to TransactionTypes therefore stops the type check until it is either entered
 * here or listed in Absent.
 */
export const transactionTypes: Record<string, TransactionType | undefined> = {
  AccountDelete: accountDelete,
  AccountSet: accountSet,
  AMMBid: pools.ammBid,
  AMMCreate: pools.ammCreate,
  AMMDelete: pools.ammDelete,
  AMMDeposit: pools.ammDeposit,
  AMMVote: pools.ammVote,
  AMMWithdraw: pools.ammWithdraw,
  CheckCancel: checkCancel,
  CheckCash: checkCash,
  CheckCreate: checkCreate,
  ClaimReward: claimReward,
  Clawback: clawback,
  CredentialAccept: identity.credentialAccept,
  CredentialCreate: identity.credentialCreate,
  CredentialDelete: identity.credentialDelete,
  DepositPreauth: depositPreauth,
  DIDDelete: identity.didDelete,
  DIDSet: identity.didSet,
  EscrowCancel: escrowCancel,
  EscrowCreate: escrowCreate,
  EscrowFinish: escrowFinish,
  Invoke: invoke,
  MPTokenAuthorize: mpt.mptAuthorize,
  MPTokenIssuanceCreate: mpt.mptIssuanceCreate,
  MPTokenIssuanceDestroy: mpt.mptIssuanceDestroy,
  MPTokenIssuanceSet: mpt.mptIssuanceSet,
  NFTokenAcceptOffer: nftokenAcceptOffer,
  NFTokenBurn: nftokenBurn,
  NFTokenCancelOffer: nftokenCancelOffer,
  NFTokenCreateOffer: nftokenCreateOffer,
  NFTokenMint: nftokenMint,
  NFTokenModify: nftokenModify,
  OfferCancel: offerCancel,
  OfferCreate: offerCreate,
  OracleDelete: oracleDelete,
  OracleSet: oracleSet,
  Payment: payment,
  PaymentChannelClaim: paymentChannelClaim,
  PaymentChannelCreate: paymentChannelCreate,
  PaymentChannelFund: paymentChannelFund,
  Remit: remit,
  SetHook: setHook,
  SetRegularKey: setRegularKey,
  SetRemarks: setRemarks,
  SignerListSet: signerListSet,
  TicketCreate: ticketCreate,
  TrustSet: trustSet,
  URITokenBurn: uriTokenBurn,
  URITokenBuy: uriTokenBuy,
  URITokenCancelSellOffer: uriTokenCancelSellOffer,
  URITokenCreateSellOffer: uriTokenCreateSellOffer,
  URITokenMint: uriTokenMint,
} satisfies Record<Exclude<TransactionTypes, Absent>, TransactionType>;
