/**
 * Turns an event into plain data for its row and its details. Each event is only explained once for each account.
 */
import { AppConfig } from '#/base/constants';
import { Localize } from '#/base/localize';
import { LoggerService } from '#/base/logger';
import type { AssetDetails, Explainer, Factor, Participant } from '#/ledger/model/explanation';
import { ExplainerFactory } from '#/ledger/model/factory';
import type { AmountValue } from '#/ledger/model/fields';
import { NormalizeCurrencyCode } from '#/ledger/model/monetary';
import type { BaseLedgerObject } from '#/ledger/model/objects/ledger-object';
import { NFTokenOffer } from '#/ledger/model/objects/nftoken-offer';
import { Offer } from '#/ledger/model/objects/offer';
import { BaseTransaction } from '#/ledger/model/transaction';
import { OfferCreate } from '#/ledger/model/transactions/offers';
import { hasSwapped } from '#/ledger/model/transactions/outcome';
import { Payment } from '#/ledger/model/transactions/payment';
import type { OperationActions } from '#/ledger/model/types';
import { getLook } from '#/platform/look';

/** A transaction, or an object that is open on the ledger. */
export type LedgerEvent = BaseTransaction | BaseLedgerObject;

/** "gone" means that the object was used up, removed or sold while people were looking at its details. */
export type EventOutcome = 'success' | 'failed' | 'hook-rejected' | 'open' | 'planned' | 'gone';

export interface EventView {
  label: string;
  /** Sentences, each on its own line. */
  description: string;
  outcome: EventOutcome;
  parties: { start?: Participant; through?: Participant; end?: Participant };
  /**
   * The other party, which the row names. Without one, this is the account itself. The tag of a sender is his source
   * tag.
   */
  counterpart: Participant & { address: string };
  /** Shown instead of the other party's name if it describes the event better. */
  title?: string;
  sent: AmountValue[];
  received: AmountValue[];
  /** Amounts that may still move, or that have moved for others. Empty if a balance of the account has changed. */
  possible: Factor[];
  assets: AssetDetails[];
  /** The change of the account's reserve, as a number of ledger entries. */
  reserve?: { count: number; action: OperationActions };
  /** The id of the Kiplet that has created the transaction. */
  kiplet?: string;
  hasMemos: boolean;
}

const logger = LoggerService.createLogger('Events');

/** The last view of each event. `key` stands for the language and the account. */
const views = new WeakMap<LedgerEvent, { key: string; view: EventView }>();

export function viewEvent(item: LedgerEvent, address: string): EventView {
  const key = `${getLook()} ${address}`;
  const known = views.get(item);
  if (known?.key === key) return known.view;
  const view = explain(item, address);
  views.set(item, { key, view });
  return view;
}

/** Returns `fallback` if a part of an event can't be read. Otherwise one strange transaction could hide all others. */
function attempt<Result>(read: () => Result, fallback: Result): Result {
  try {
    return read();
  } catch (failure) {
    logger.error('A part of an event could not be read', failure);
    return fallback;
  }
}

function explain(item: LedgerEvent, address: string): EventView {
  const explainer = ExplainerFactory.fromInstance(item, { address });
  const transaction = item instanceof BaseTransaction ? item : undefined;
  const parties = attempt<EventView['parties']>(() => explainer.getParticipants(), {});
  const { start, end } = parties;
  const other = [start, end].find((party) => party?.address && party.address !== address);
  const counterpart = { ...other, address: other?.address ?? address };
  const moved = attempt(() => movements(item, explainer), { sent: [], received: [], possible: [] });
  return {
    label: attempt(() => explainer.getEventsLabel().trim(), '') || item.Type,
    description: attempt(() => explainer.generateDescription(), ''),
    outcome: outcomeOf(item),
    parties,
    counterpart,
    title: attempt(() => tradeOf(item, address, moved), undefined),
    ...moved,
    assets: attempt(() => explainer.getAssetDetails(), []),
    reserve: attempt(() => reserveOf(item, address), undefined),
    kiplet: attempt(() => transaction?.getKipletIdentifier(), undefined),
    hasMemos: attempt(() => Boolean(transaction?.Memos?.length), false),
  };
}

function outcomeOf(item: LedgerEvent): EventOutcome {
  if (!(item instanceof BaseTransaction)) return item.Type === 'Escrow' ? 'planned' : 'open';
  const { success, code } = item.TransactionResult;
  if (success) return 'success';
  return code === 'tecHOOK_REJECTED' ? 'hook-rejected' : 'failed';
}

type Movements = Pick<EventView, 'sent' | 'received' | 'possible'>;

function movements(item: LedgerEvent, explainer: Explainer): Movements {
  const { mutate, factor = [] } = explainer.getMonetaryDetails();
  if (mutate.DEC.length + mutate.INC.length > 0) return { sent: mutate.DEC, received: mutate.INC, possible: [] };
  const amounts = factor.map((amount) => ({ ...amount, currency: amount.mpt_issuance_id ?? amount.currency }));
  // The balances in the metadata don't include multi-purpose tokens or payments into a channel. These amounts have
  // moved as well.
  const hasMoved = ({ effect, action }: Factor) =>
    item instanceof BaseTransaction && effect === 'IMMEDIATE_EFFECT' && action !== undefined;
  const moved = amounts.filter(hasMoved);
  return {
    sent: moved.filter(({ action }) => action === 'DEC'),
    received: moved.filter(({ action }) => action === 'INC'),
    possible: amounts.filter((amount) => !hasMoved(amount)),
  };
}

/** Returns the sign for an amount that leaves the account. Zero has none. */
export const minusOf = ({ value }: AmountValue): string | undefined => (Number(value) === 0 ? undefined : '-');

/** Only the owner of an open object must keep a reserve for it. */
function reserveOf(item: LedgerEvent, address: string): EventView['reserve'] {
  if (item instanceof BaseTransaction) {
    const change = item.OwnerCountChange(address);
    return change && { count: change.value, action: change.action };
  }
  return isOwnObject(item, address) ? { count: 1, action: 'INC' } : undefined;
}

export function isOwnObject(item: LedgerEvent, address: string): boolean {
  if (item instanceof BaseTransaction) return false;
  const { Account: owner }: BaseLedgerObject & { Account?: string } = item;
  return owner === address;
}

const tradeText = (given?: AmountValue, wanted?: AmountValue): string | undefined =>
  given &&
  wanted &&
  `${Localize.formatNumber(given.value)} ${NormalizeCurrencyCode(given.currency)}/${NormalizeCurrencyCode(wanted.currency)}`;

/**
 * Returns what was given for what, such as "5 USD/XRP", or the id of an offered NFT. This is what people remember of
 * offers and exchanges.
 */
function tradeOf(item: LedgerEvent, address: string, { sent, received }: Movements): string | undefined {
  if (item instanceof NFTokenOffer) return item.NFTokenID;
  const traded = tradeText(sent[0], received[0]);
  if (item instanceof Payment) {
    const isParty = item.Account === address || item.Destination === address;
    return !isParty && hasSwapped(item, address) ? traded : undefined;
  }
  if (item instanceof OfferCreate) {
    const hasTraded = ['FILLED', 'PARTIALLY_FILLED'].includes(item.GetOfferStatus(address));
    return (hasTraded && traded) || tradeText(item.TakerGets, item.TakerPays);
  }
  return item instanceof Offer ? tradeText(item.TakerGets, item.TakerPays) : undefined;
}

/**
 * `true` if the payment is the app's own fee for another transaction. Such a fee is paid in the native asset, and its
 * `InvoiceID` names the other transaction. For the account that receives it, it is an ordinary payment.
 */
export function isServiceFee(item: unknown, address: string): boolean {
  const { feeAccount } = AppConfig;
  if (!(item instanceof Payment) || !feeAccount || item.Destination !== feeAccount || address === feeAccount)
    return false;
  return typeof item._meta.delivered_amount === 'string' && item.InvoiceID !== undefined;
}
