/**
 * All transaction types that the ledger knows, by name. Others are answered with "temDISABLED".
 */
import { accountDelete } from './account-delete';
import { setRegularKey, signerListSet } from './account-keys';
import { accountSet } from './account-set';
import { checkCancel, checkCash, checkCreate } from './checks';
import { escrowCancel, escrowCreate, escrowFinish } from './escrows';
import { invoke } from './invoke';
import { nftokenAcceptOffer, nftokenCancelOffer, nftokenCreateOffer } from './nftoken-offers';
import { nftokenBurn, nftokenMint } from './nftokens';
import { offerCancel, offerCreate } from './offers';
import { payment } from './payment';
import { paymentChannelClaim, paymentChannelCreate, paymentChannelFund } from './payment-channels';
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

export const transactionTypes: Record<string, TransactionType | undefined> = {
  AccountDelete: accountDelete,
  AccountSet: accountSet,
  CheckCancel: checkCancel,
  CheckCash: checkCash,
  CheckCreate: checkCreate,
  EscrowCancel: escrowCancel,
  EscrowCreate: escrowCreate,
  EscrowFinish: escrowFinish,
  Invoke: invoke,
  NFTokenAcceptOffer: nftokenAcceptOffer,
  NFTokenBurn: nftokenBurn,
  NFTokenCancelOffer: nftokenCancelOffer,
  NFTokenCreateOffer: nftokenCreateOffer,
  NFTokenMint: nftokenMint,
  OfferCancel: offerCancel,
  OfferCreate: offerCreate,
  Payment: payment,
  PaymentChannelClaim: paymentChannelClaim,
  PaymentChannelCreate: paymentChannelCreate,
  PaymentChannelFund: paymentChannelFund,
  SetRegularKey: setRegularKey,
  SignerListSet: signerListSet,
  TicketCreate: ticketCreate,
  TrustSet: trustSet,
  URITokenBurn: uriTokenBurn,
  URITokenBuy: uriTokenBuy,
  URITokenCancelSellOffer: uriTokenCancelSellOffer,
  URITokenCreateSellOffer: uriTokenCreateSellOffer,
  URITokenMint: uriTokenMint,
};
