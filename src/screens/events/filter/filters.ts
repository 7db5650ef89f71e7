/**
 * Filters the list of events by direction, type, asset and amount.
 */
import { Localize, type TranslationKey } from '#/base/localize';
import type { AmountValue } from '#/ledger/model/fields';
import { NormalizeCurrencyCode } from '#/ledger/model/monetary';
import { BigNumber } from '#/platform/decimal';
import type { LedgerEvent } from '#/screens/events/view-event';
import { isPoolToken } from '#/storage/models/trust-line';
import { TrustLineRepository } from '#/storage/repositories';

/** An empty field filters nothing. The chips have the order in which the fields were first set. */
export interface EventFilters {
  ExpenseType?: 'Income' | 'Outcome';
  TransactionType?: TransactionGroups;
  /** The currency code as the ledger writes it. */
  Currency?: string;
  AmountIndicator?: 'Smaller' | 'Bigger';
  /** In whole units, not in drops. */
  Amount?: string;
}

/** The types of transactions and open objects in each group. */
const groups = {
  Payment: ['Payment'],
  TrustSet: ['TrustSet'],
  Escrow: ['EscrowCancel', 'EscrowCreate', 'EscrowFinish', 'Escrow'],
  Offer: ['OfferCancel', 'OfferCreate', 'Offer', 'NFTokenOffer'],
  Check: ['CheckCancel', 'CheckCreate', 'CheckCash', 'Check'],
  NFT: [
    'NFTokenMint',
    'NFTokenModify',
    'NFTokenBurn',
    'NFTokenCreateOffer',
    'NFTokenAcceptOffer',
    'NFTokenCancelOffer',
    'NFTokenOffer',
  ],
  URIToken: ['URITokenMint', 'URITokenBuy', 'URITokenBurn', 'URITokenCreateSellOffer', 'URITokenCancelSellOffer'],
  AMM: ['AMMCreate', 'AMMDelete', 'AMMDeposit', 'AMMWithdraw', 'AMMBid', 'AMMVote'],
  Other: [
    'AccountSet',
    'PaymentChannelClaim',
    'PaymentChannelCreate',
    'PaymentChannelFund',
    'SetRegularKey',
    'SignerListSet',
    'TicketCreate',
    'DepositPreauth',
    'AccountDelete',
    'NFTokenAcceptOffer',
    'NFTokenBurn',
    'NFTokenCancelOffer',
    'NFTokenCreateOffer',
    'NFTokenMint',
    'NFTokenModify',
    'Ticket',
  ],
} satisfies Record<string, string[]>;

export type TransactionGroups = keyof typeof groups;
type ExpenseTypes = NonNullable<EventFilters['ExpenseType']>;
/** The groups in the order in which people see them. */
export const TransactionGroups = Object.keys(groups) as TransactionGroups[];

/** The text for each choice. */
export const choiceNames: Record<ExpenseTypes | TransactionGroups, TranslationKey> = {
  Income: 'global.income',
  Outcome: 'global.outcome',
  Payment: 'global.payment',
  TrustSet: 'global.trustset',
  Escrow: 'global.escrow',
  Offer: 'global.offer',
  Check: 'global.check',
  NFT: 'global.nft',
  URIToken: 'global.uritoken',
  AMM: 'global.amm',
  Other: 'global.other',
};

/** `false` if the filters have no effect. For example, an amount needs "smaller" or "bigger". */
export const isFiltering = (filters: EventFilters | undefined): filters is EventFilters =>
  Boolean(filters && chipsOf(filters).length > 0);

type Amounts = Partial<Record<'Amount' | 'DeliverMin' | 'SendMax' | 'TakerGets' | 'TakerPays', AmountValue>>;

/** Members that a type of event doesn't have are `undefined`. */
type Filtered = LedgerEvent & Amounts & { Destination?: string };

const amountsOf = ({ Amount, DeliverMin, SendMax, TakerGets, TakerPays }: Filtered): AmountValue[] =>
  [Amount, DeliverMin, SendMax, TakerGets, TakerPays].filter((amount) => amount !== undefined);

export function filterEvents<Item extends LedgerEvent>(items: Item[], filters: EventFilters, address: string): Item[] {
  const { ExpenseType, TransactionType, Currency, AmountIndicator, Amount } = filters;
  const types: string[] | undefined = TransactionType && groups[TransactionType];
  const isWithinBound = ({ value }: AmountValue) => {
    if (!Amount || !AmountIndicator) return true;
    return AmountIndicator === 'Bigger' ? new BigNumber(value).gte(Amount) : new BigNumber(value).lte(Amount);
  };
  const isMeant = (amount: AmountValue) => (!Currency || amount.currency === Currency) && isWithinBound(amount);
  const asksForAmount = Boolean(Currency || (Amount && AmountIndicator));

  return items.filter((item: Filtered) => {
    if (types && !types.includes(item.Type)) return false;
    if (asksForAmount && !amountsOf(item).some(isMeant)) return false;
    if (!ExpenseType) return true;
    return 'Destination' in item && (item.Destination === address) === (ExpenseType === 'Income');
  });
}

/** People know a pool's token by the two assets of the pool. Its code says nothing to them. */
export function assetName(code: string): string {
  const [line] = isPoolToken(code) ? TrustLineRepository.findBy('currency.currencyCode', code) : [];
  return line?.getFormattedCurrency() ?? NormalizeCurrencyCode(code);
}

export interface FilterChip {
  label: string;
  /** The fields that this chip removes. */
  fields: (keyof EventFilters)[];
}

/** Returns one chip for each filter. An amount, its comparison and its asset share a chip. */
export function chipsOf(filters: EventFilters): FilterChip[] {
  const { Amount, AmountIndicator, Currency } = filters;
  const comparesAmount = Boolean(Amount && AmountIndicator);
  return (Object.keys(filters) as (keyof EventFilters)[]).flatMap((field): FilterChip[] => {
    if (field === 'Amount') return [];
    if (field === 'AmountIndicator') {
      if (!comparesAmount) return [];
      const bound = `${AmountIndicator === 'Smaller' ? '<' : '>'} ${Amount}`;
      return Currency
        ? [{ label: `${bound} ${assetName(Currency)}`, fields: ['AmountIndicator', 'Amount', 'Currency'] }]
        : [{ label: bound, fields: ['AmountIndicator', 'Amount'] }];
    }
    if (field === 'Currency') {
      return comparesAmount || !Currency ? [] : [{ label: assetName(Currency), fields: [field] }];
    }
    const choice = filters[field];
    return choice ? [{ label: Localize.t(choiceNames[choice]), fields: [field] }] : [];
  });
}

export const withoutFields = (filters: EventFilters, fields: (keyof EventFilters)[]): EventFilters => ({
  ...filters,
  ...Object.fromEntries(fields.map((field) => [field, undefined])),
});
