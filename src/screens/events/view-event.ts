/**
 * What people are told of an event, as plain data for its row and its details. Each event is explained once for the account
 * that looks at it.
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

/** What the ledger tells: something that happened, or that is open. */
export type LedgerEvent = BaseTransaction | BaseLedgerObject;

export type Outcome = 'success' | 'failed' | 'hook-rejected' | 'open' | 'planned';

export interface EventView {
  label: string;
  /** Sentences, each on a line of its own. */
  description: string;
  outcome: Outcome;
  parties: { start?: Participant; through?: Participant; end?: Participant };
  /** Who a row names: the other side, or the account itself when there is none. The tag is that of a recipient. */
  counterpart: Participant & { address: string };
  /** Takes the place of the counterpart's name where something else tells the event apart. */
  title?: string;
  sent: AmountValue[];
  received: AmountValue[];
  /** What may still move, or has moved for others. Only as long as no balance of the account has changed. */
  possible: Factor[];
  assets: AssetDetails[];
  /** How many entries the account has to keep a reserve for, more or fewer than before. */
  reserve?: { count: number; action: OperationActions };
  /** Names the Kiplet that has made the transaction. */
  kiplet?: string;
  hasMemos: boolean;
}

const logger = LoggerService.createLogger('Events');

/** The words change with the language, and with the account that looks. */
const views = new WeakMap<LedgerEvent, { key: string; view: EventView }>();

export function viewEvent(item: LedgerEvent, address: string): EventView {
  const key = `${getLook()} ${address}`;
  const known = views.get(item);
  if (known?.key === key) return known.view;
  const view = explain(item, address);
  views.set(item, { key, view });
  return view;
}

/** What can't be read is left out: one odd transaction must not take the others from the user. */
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
  // The tag of a sender doesn't say who it is.
  const other = [{ address: start?.address }, end].find((party) => party?.address && party.address !== address);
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

function outcomeOf(item: LedgerEvent): Outcome {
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
  // No balance tells of multi-purpose tokens, or of what goes into a channel. It has moved all the same.
  const hasMoved = ({ effect, action }: Factor) =>
    item instanceof BaseTransaction && effect === 'IMMEDIATE_EFFECT' && action !== undefined;
  const moved = amounts.filter(hasMoved);
  return {
    sent: moved.filter(({ action }) => action === 'DEC'),
    received: moved.filter(({ action }) => action === 'INC'),
    possible: amounts.filter((amount) => !hasMoved(amount)),
  };
}

/** What stands before an amount that leaves. Zero has no sign. */
export const minusOf = ({ value }: AmountValue): string | undefined => (Number(value) === 0 ? undefined : '-');

/** For an open object its owner alone keeps one. */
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

/** Offers and exchanges are told apart by what was given for what. */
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
 * The app's own fee for another transaction: it is paid in the native asset, and names what it is for. For whoever gets it,
 * it is income like any other.
 */
export function isServiceFee(item: unknown, address: string): boolean {
  const { feeAccount } = AppConfig;
  if (!(item instanceof Payment) || !feeAccount || item.Destination !== feeAccount || address === feeAccount)
    return false;
  return typeof item._meta.delivered_amount === 'string' && item.InvoiceID !== undefined;
}
