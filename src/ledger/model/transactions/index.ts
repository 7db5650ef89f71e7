/**
 * The table of all transaction types. If a type is missing or has the wrong name, the table doesn't compile.
 */
import { factor } from '#/ledger/model/explanation';
import { type Families, family } from '#/ledger/model/family';
import type { BaseTransaction } from '#/ledger/model/transaction';
import type { PseudoTransactionTypes, TransactionTypes } from '#/ledger/model/types';
import { AccountDelete, AccountDeleteInfo } from './account-delete';
import { AccountDeleteValidation } from './account-delete-validation';
import { DepositPreauth, DepositPreauthInfo, SetRegularKey, SetRegularKeyInfo } from './account-keys';
import { AccountSet, AccountSetInfo } from './account-set';
import * as amm from './amm';
import { CheckCancelValidation, CheckCashValidation, CheckCreateValidation } from './check-validation';
import { CheckCancel, CheckCancelInfo, CheckCash, CheckCashInfo, CheckCreate, CheckCreateInfo } from './checks';
import { Clawback, ClawbackInfo } from './clawback';
import {
  EscrowCancel,
  EscrowCancelInfo,
  EscrowCreate,
  EscrowCreateInfo,
  EscrowFinish,
  EscrowFinishInfo,
} from './escrows';
import { ClaimReward, ClaimRewardInfo, Import, ImportInfo, Invoke, InvokeInfo } from './hooks';
import * as nftOffers from './nftoken-offers';
import * as nfts from './nftokens';
import { OfferCancel, OfferCancelInfo, OfferCreate, OfferCreateInfo } from './offers';
import { Payment, PaymentInfo } from './payment';
import * as channels from './payment-channels';
import { PaymentValidation } from './payment-validation';
import * as plain from './plain';
import { PaymentChannelAuthorize, SignIn } from './pseudo';
import { Remit, RemitInfo } from './remit';
import { TicketCreate, TicketCreateInfo } from './ticket-create';
import { TrustSet, TrustSetInfo } from './trust-set';
import * as uriTokens from './uri-tokens';

/**
 * Each key is the name of a transaction type, and `family` joins its class with its explanation.
 * The third argument, a validation, is there for payments, account deletions and the three types
 * for checks. Where a type needs little more than a name in the list, its explanation is written
 * here and its class comes from `plain`. A new member of `TransactionTypes` needs an entry here,
 * and also a row in `outlays` in outlay.ts, which is keyed by the same names. Without either of
 * them the compiler reports an error.
 */
export const GenuineTransactions: Families<TransactionTypes, BaseTransaction> = {
  Payment: family(Payment, PaymentInfo, PaymentValidation),
  TrustSet: family(TrustSet, TrustSetInfo),
  AccountDelete: family(AccountDelete, AccountDeleteInfo, AccountDeleteValidation),
  AccountSet: family(AccountSet, AccountSetInfo),
  OfferCreate: family(OfferCreate, OfferCreateInfo),
  OfferCancel: family(OfferCancel, OfferCancelInfo),
  EscrowCreate: family(EscrowCreate, EscrowCreateInfo),
  EscrowCancel: family(EscrowCancel, EscrowCancelInfo),
  EscrowFinish: family(EscrowFinish, EscrowFinishInfo),
  SetRegularKey: family(SetRegularKey, SetRegularKeyInfo),
  SignerListSet: family(plain.SignerListSet, { label: 'events.setSignerList' }),
  DepositPreauth: family(DepositPreauth, DepositPreauthInfo),
  CheckCreate: family(CheckCreate, CheckCreateInfo, CheckCreateValidation),
  CheckCash: family(CheckCash, CheckCashInfo, CheckCashValidation),
  CheckCancel: family(CheckCancel, CheckCancelInfo, CheckCancelValidation),
  TicketCreate: family(TicketCreate, TicketCreateInfo),
  PaymentChannelCreate: family(channels.PaymentChannelCreate, channels.PaymentChannelCreateInfo),
  PaymentChannelClaim: family(channels.PaymentChannelClaim, channels.PaymentChannelClaimInfo),
  PaymentChannelFund: family(channels.PaymentChannelFund, channels.PaymentChannelFundInfo),
  NFTokenModify: family(nfts.NFTokenModify, nfts.NFTokenModifyInfo),
  NFTokenMint: family(nfts.NFTokenMint, nfts.NFTokenMintInfo),
  NFTokenBurn: family(nfts.NFTokenBurn, nfts.NFTokenBurnInfo),
  NFTokenCreateOffer: family(nftOffers.NFTokenCreateOffer, nftOffers.NFTokenCreateOfferInfo),
  NFTokenAcceptOffer: family(nftOffers.NFTokenAcceptOffer, nftOffers.NFTokenAcceptOfferInfo),
  NFTokenCancelOffer: family(nftOffers.NFTokenCancelOffer, nftOffers.NFTokenCancelOfferInfo),
  SetHook: family(plain.SetHook, { label: 'events.setHooks' }),
  ClaimReward: family(ClaimReward, ClaimRewardInfo),
  Invoke: family(Invoke, InvokeInfo),
  Import: family(Import, ImportInfo),
  URITokenMint: family(uriTokens.URITokenMint, uriTokens.URITokenMintInfo),
  URITokenBurn: family(uriTokens.URITokenBurn, uriTokens.URITokenBurnInfo),
  URITokenBuy: family(uriTokens.URITokenBuy, uriTokens.URITokenBuyInfo),
  URITokenCreateSellOffer: family(uriTokens.URITokenCreateSellOffer, uriTokens.URITokenCreateSellOfferInfo),
  URITokenCancelSellOffer: family(uriTokens.URITokenCancelSellOffer, uriTokens.URITokenCancelSellOfferInfo),
  GenesisMint: family(plain.GenesisMint, { label: 'events.genesisMint' }),
  EnableAmendment: family(plain.EnableAmendment, { label: 'events.enableAmendment' }),
  AMMBid: family(amm.AMMBid, amm.AMMBidInfo),
  AMMCreate: family(amm.AMMCreate, { label: 'events.ammCreate' }),
  AMMDelete: family(amm.AMMDelete, { label: 'events.ammDelete' }),
  AMMDeposit: family(amm.AMMDeposit, amm.AMMDepositInfo),
  AMMVote: family(amm.AMMVote, amm.AMMVoteInfo),
  AMMWithdraw: family(amm.AMMWithdraw, amm.AMMWithdrawInfo),
  Remit: family(Remit, RemitInfo),
  Clawback: family(Clawback, ClawbackInfo),
  DIDDelete: family(plain.DIDDelete, { label: 'events.didDelete' }),
  DIDSet: family(plain.DIDSet, { label: 'events.didSet' }),
  OracleSet: family(plain.OracleSet, { label: 'events.oracleSet' }),
  OracleDelete: family(plain.OracleDelete, { label: 'events.oracleDelete' }),
  MPTokenIssuanceCreate: family(plain.MPTokenIssuanceCreate, { label: 'events.mpTokenIssuanceCreate' }),
  MPTokenIssuanceDestroy: family(plain.MPTokenIssuanceDestroy, { label: 'events.mpTokenIssuanceDestroy' }),
  MPTokenIssuanceSet: family(plain.MPTokenIssuanceSet, { label: 'events.mpTokenIssuanceSet' }),
  MPTokenAuthorize: family(plain.MPTokenAuthorize, { label: 'events.mpTokenAuthorize' }),
  CredentialCreate: family(plain.CredentialCreate, {
    label: 'events.credentialCreate',
    // The issuer sends this type, so the sender is already the issuer and the other party is the
    // subject. The two types below name the issuer instead.
    end: ({ Subject }) => ({ address: Subject }),
  }),
  CredentialAccept: family(plain.CredentialAccept, {
    label: 'events.credentialAccept',
    // Here the subject is the sender, because only the subject can accept a credential. The issuer
    // is therefore the other party.
    end: ({ Issuer }) => ({ address: Issuer }),
  }),
  CredentialDelete: family(plain.CredentialDelete, {
    label: 'events.credentialDelete',
    // The subject and the issuer can both delete a credential. The issuer is named whoever sends
    // it, so if the issuer sends the transaction and fills in this field, both ends are the same
    // account.
    end: ({ Issuer }) => ({ address: Issuer }),
  }),
  SetRemarks: family(plain.SetRemarks, { label: 'events.setRemarks' }),
};

/**
 * These are requests to sign something that is no transaction type of the XRP Ledger, so they have
 * a table and a union of names of their own. `EnableAmendment` stays in the table above although
 * validators create it and no account signs it, because it does appear in ledgers. `outlays` in
 * outlay.ts covers the names of both tables, so a type added here needs a row there too.
 */
export const PseudoTransactions: Families<PseudoTransactionTypes, BaseTransaction> = {
  SignIn: family(SignIn, { label: 'global.signIn' }),
  PaymentChannelAuthorize: family(PaymentChannelAuthorize, {
    label: 'global.paymentChannelAuthorize',
    // A signed claim lets the receiver take up to this amount from the channel, but nothing moves
    // at the time of signing. That is why the effect is only potential. The viewer isn't looked
    // at: for an amount of 5, anybody who views the request sees a possible decrease of 5. The
    // inner `factor` is the imported function, not this member.
    factor: ({ Amount }) => [factor(Amount, 'POTENTIAL_EFFECT', 'DEC')],
  }),
};
