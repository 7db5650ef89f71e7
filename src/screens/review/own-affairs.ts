/**
 * Tells for which requests it matters whose account signs.
 */
import type { SignableTransaction } from '#/ledger/model/factory';
import type { PseudoTransactionTypes, TransactionTypes } from '#/ledger/model/types';

type Request = SignableTransaction['_tx'];

/**
 * `true` if the request names an account. Otherwise people choose one, also if a Kiplet asks: a new trust line or token
 * can belong to any account, and a check or channel tells whose it is.
 */
const ifNamed = ({ Account }: Request) => Account !== undefined;

/**
 * `true` if the transaction changes the account's own keys, settings or numbers, or makes or removes something in its
 * name. With another account, it could lock people out, or do nothing for the account that was meant and still be
 * reported as a success. `false` if another account can do the same: pay, trade, or remove what has ended. If a type is
 * missing here, the compiler reports it.
 */
const ownAffairs: Readonly<Record<TransactionTypes | PseudoTransactionTypes, boolean | ((tx: Request) => boolean)>> = {
  Payment: false,
  TrustSet: ifNamed,
  AccountDelete: true,
  AccountSet: true,
  // It can replace an earlier offer. Another account may have an offer with the same number.
  OfferCreate: ({ OfferSequence }) => OfferSequence !== undefined,
  OfferCancel: true,
  EscrowCreate: false,
  EscrowCancel: false,
  EscrowFinish: false,
  SetRegularKey: true,
  SignerListSet: true,
  DepositPreauth: true,
  CheckCreate: false,
  CheckCash: ifNamed,
  CheckCancel: false,
  TicketCreate: true,
  PaymentChannelCreate: false,
  PaymentChannelClaim: ifNamed,
  PaymentChannelFund: ifNamed,
  NFTokenModify: true,
  NFTokenMint: ifNamed,
  NFTokenBurn: true,
  // Without an owner or an offer to sell, the account sells its own token.
  NFTokenCreateOffer: ({ Owner }) => Owner === undefined,
  NFTokenAcceptOffer: ({ NFTokenSellOffer }) => NFTokenSellOffer === undefined,
  NFTokenCancelOffer: false,
  SetHook: true,
  ClaimReward: true,
  Invoke: true,
  Import: true,
  URITokenMint: ifNamed,
  URITokenBurn: true,
  URITokenBuy: false,
  URITokenCreateSellOffer: true,
  URITokenCancelSellOffer: true,
  GenesisMint: true,
  EnableAmendment: true,
  AMMBid: true,
  AMMCreate: false,
  AMMDelete: false,
  AMMDeposit: false,
  AMMVote: true,
  AMMWithdraw: true,
  Remit: (tx) => tx.MintURIToken !== undefined && ifNamed(tx),
  Clawback: true,
  DIDDelete: true,
  DIDSet: true,
  OracleSet: true,
  OracleDelete: true,
  MPTokenIssuanceCreate: ifNamed,
  MPTokenIssuanceDestroy: true,
  MPTokenIssuanceSet: true,
  MPTokenAuthorize: ifNamed,
  CredentialCreate: true,
  CredentialAccept: true,
  CredentialDelete: true,
  SetRemarks: true,
  SignIn: false,
  PaymentChannelAuthorize: false,
};

/** Transactions of a type that the app doesn't know count as the account's own affair. */
export function isOwnAffair({ Type, _tx }: SignableTransaction): boolean {
  const row = Object.hasOwn(ownAffairs, Type) ? ownAffairs[Type as keyof typeof ownAffairs] : true;
  return typeof row === 'function' ? row(_tx) : row;
}
