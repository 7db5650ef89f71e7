/**
 * Finds out what people can do with an event, and builds the transactions for it.
 */
import type { TranslationKey } from '#/base/localize';
import type { AmountValue, Json } from '#/ledger/model/fields';
import { writeAmount } from '#/ledger/model/fields/amount';
import { getNativeAsset } from '#/ledger/model/monetary';
import { Check } from '#/ledger/model/objects/check';
import { Escrow } from '#/ledger/model/objects/escrow';
import { NFTokenOffer } from '#/ledger/model/objects/nftoken-offer';
import { Offer } from '#/ledger/model/objects/offer';
import { Ticket } from '#/ledger/model/objects/ticket';
import { URIToken } from '#/ledger/model/objects/uri-token';
import { Payment } from '#/ledger/model/transactions/payment';
import type { LedgerEvent } from '#/screens/events/view-event';
import { findLine } from '#/services/payments/available-amount';
import type { Account } from '#/storage/models/account';
import type { TrustLine } from '#/storage/models/trust-line';

interface Look {
  label: TranslationKey;
  isSecondary?: boolean;
}

export const ActionTypes = {
  NEW_PAYMENT: { label: 'events.newPayment' },
  CANCEL_OFFER: { label: 'events.cancelOffer', isSecondary: true },
  ACCEPT_NFTOKEN_OFFER: { label: 'events.acceptOffer', isSecondary: true },
  SELL_NFTOKEN: { label: 'events.sellMyNFT', isSecondary: true },
  ACCEPT_URITOKEN_OFFER: { label: 'events.acceptOffer', isSecondary: true },
  CANCEL_ESCROW: { label: 'events.cancelEscrow', isSecondary: true },
  FINISH_ESCROW: { label: 'events.finishEscrow' },
  CANCEL_CHECK: { label: 'events.cancelCheck' },
  CASH_CHECK: { label: 'events.cashCheck' },
  CANCEL_TICKET: { label: 'events.cancelTicket' },
} satisfies Record<string, Look>;
export type ActionTypes = keyof typeof ActionTypes;

export interface Action {
  type: ActionTypes;
  /** The transaction, still without its `Account`. `undefined` if there is nothing to sign. */
  transaction?: Json;
}

type Actor = Pick<Account, 'address' | 'lines'>;

/** If `item` is an object on the ledger, it must be its newest version. */
export function actionsFor(item: LedgerEvent, account: Actor): Action[] {
  const { address } = account;
  if (item instanceof Payment) return canPayAgain(item, account) ? [{ type: 'NEW_PAYMENT' }] : [];
  if (item instanceof Offer) {
    return [{ type: 'CANCEL_OFFER', transaction: { TransactionType: 'OfferCancel', OfferSequence: item.Sequence } }];
  }
  if (item instanceof NFTokenOffer) return actionsForOfferedNFT(item, address);
  if (item instanceof URIToken) return actionsForOfferedURIToken(item, address);
  if (item instanceof Escrow) return actionsForEscrow(item);
  if (item instanceof Check) return actionsForCheck(item, address);
  if (item instanceof Ticket) {
    const { TicketSequence } = item;
    // This transaction only uses up the ticket. It changes nothing else.
    return [{ type: 'CANCEL_TICKET', transaction: { TransactionType: 'AccountSet', Sequence: 0, TicketSequence } }];
  }
  return [];
}

/** `true` if the account has sent the payment, and still has some of the asset. */
function canPayAgain({ Account, Destination, DeliveredAmount }: Payment, account: Actor): boolean {
  // A payment to oneself was an exchange of tokens.
  if (Account !== account.address || Destination === Account || !DeliveredAmount) return false;
  return DeliveredAmount.currency === getNativeAsset() || Number(lineFor(DeliveredAmount, account)?.balance) > 0;
}

/** Returns `undefined` for the native asset. */
export const lineFor = ({ currency, issuer }: AmountValue, account: Actor): TrustLine | undefined =>
  issuer === undefined ? undefined : findLine(account, { currency, issuer });

function actionsForOfferedNFT(
  { Owner, Destination, isExpired, Index, isSellOffer }: NFTokenOffer,
  address: string,
): Action[] {
  if (Owner === address) {
    return [{ type: 'CANCEL_OFFER', transaction: { TransactionType: 'NFTokenCancelOffer', NFTokenOffers: [Index] } }];
  }
  if ((Destination && Destination !== address) || isExpired) return [];
  const TransactionType = 'NFTokenAcceptOffer';
  return isSellOffer
    ? [{ type: 'ACCEPT_NFTOKEN_OFFER', transaction: { TransactionType, NFTokenSellOffer: Index } }]
    : [{ type: 'SELL_NFTOKEN', transaction: { TransactionType, NFTokenBuyOffer: Index } }];
}

function actionsForOfferedURIToken({ Owner, Destination, URITokenID, Amount }: URIToken, address: string): Action[] {
  // Without a price, the token isn't for sale.
  if (!Amount) return [];
  if (Owner === address) {
    return [{ type: 'CANCEL_OFFER', transaction: { TransactionType: 'URITokenCancelSellOffer', URITokenID } }];
  }
  if (Destination && Destination !== address) return [];
  const transaction = { TransactionType: 'URITokenBuy', URITokenID, Amount: writeAmount(Amount) };
  return [{ type: 'ACCEPT_URITOKEN_OFFER', transaction }];
}

/**
 * The ledger identifies an escrow by the number of the transaction that has created it. Older entries only have the
 * hash of this transaction.
 */
function actionsForEscrow(item: Escrow): Action[] {
  const { Account: Owner, PreviousTxnID, Sequence: OfferSequence, Condition, isExpired, canFinish } = item;
  const escrow = { Owner, PreviousTxnID, ...(OfferSequence !== undefined && { OfferSequence }) };
  if (isExpired) return [{ type: 'CANCEL_ESCROW', transaction: { TransactionType: 'EscrowCancel', ...escrow } }];
  if (!canFinish) return [];
  const transaction = Condition ? undefined : { TransactionType: 'EscrowFinish', ...escrow };
  return [{ type: 'FINISH_ESCROW', transaction }];
}

function actionsForCheck({ Destination, Index: CheckID, isExpired }: Check, address: string): Action[] {
  if (isExpired) return [];
  const cancel: Action = { type: 'CANCEL_CHECK', transaction: { TransactionType: 'CheckCancel', CheckID } };
  if (Destination !== address) return [cancel];
  return [{ type: 'CASH_CHECK', transaction: { TransactionType: 'CheckCash', CheckID } }, cancel];
}
