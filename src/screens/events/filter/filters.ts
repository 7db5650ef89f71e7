/**
 * Filters the list of events by direction, type, asset and amount.
 */
import { Localize, type TranslationKey } from '#/base/localize';
import type { AmountValue } from '#/ledger/model/fields';
import { NormalizeCurrencyCode } from '#/ledger/model/monetary';
import type { LedgerObjectTypes, TransactionTypes } from '#/ledger/model/types';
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

/** In the order in which people see them. */
export const TransactionGroups = [
  'Payment',
  'TrustSet',
  'Escrow',
  'Offer',
  'Check',
  'NFT',
  'URIToken',
  'AMM',
  'Other',
] as const;
export type TransactionGroups = (typeof TransactionGroups)[number];
type ExpenseTypes = NonNullable<EventFilters['ExpenseType']>;

/**
 * The groups in which people find each type of transaction and open object. Types without a group are only in the
 * list without this filter. If a type is missing here, the compiler reports it.
 */
const groupsOf: Readonly<Record<string, readonly TransactionGroups[] | undefined>> = {
  Payment: ['Payment'],
  TrustSet: ['TrustSet'],
  AccountDelete: ['Other'],
  AccountSet: ['Other'],
  OfferCreate: ['Offer'],
  OfferCancel: ['Offer'],
  EscrowCreate: ['Escrow'],
  EscrowCancel: ['Escrow'],
  EscrowFinish: ['Escrow'],
  SetRegularKey: ['Other'],
  SignerListSet: ['Other'],
  DepositPreauth: ['Other'],
  CheckCreate: ['Check'],
  CheckCash: ['Check'],
  CheckCancel: ['Check'],
  TicketCreate: ['Other'],
  PaymentChannelCreate: ['Other'],
  PaymentChannelClaim: ['Other'],
  PaymentChannelFund: ['Other'],
  NFTokenModify: ['NFT', 'Other'],
  NFTokenMint: ['NFT', 'Other'],
  NFTokenBurn: ['NFT', 'Other'],
  NFTokenCreateOffer: ['NFT', 'Other'],
  NFTokenAcceptOffer: ['NFT', 'Other'],
  NFTokenCancelOffer: ['NFT', 'Other'],
  SetHook: [],
  ClaimReward: [],
  Invoke: [],
  Import: [],
  URITokenMint: ['URIToken'],
  URITokenBurn: ['URIToken'],
  URITokenBuy: ['URIToken'],
  URITokenCreateSellOffer: ['URIToken'],
  URITokenCancelSellOffer: ['URIToken'],
  GenesisMint: [],
  EnableAmendment: [],
  AMMBid: ['AMM'],
  AMMCreate: ['AMM'],
  AMMDelete: ['AMM'],
  AMMDeposit: ['AMM'],
  AMMVote: ['AMM'],
  AMMWithdraw: ['AMM'],
  Remit: [],
  Clawback: [],
  DIDDelete: [],
  DIDSet: [],
  OracleSet: [],
  OracleDelete: [],
  MPTokenIssuanceCreate: [],
  MPTokenIssuanceDestroy: [],
  MPTokenIssuanceSet: [],
  MPTokenAuthorize: [],
  CredentialCreate: [],
  CredentialAccept: [],
  CredentialDelete: [],
  SetRemarks: [],
  Check: ['Check'],
  Escrow: ['Escrow'],
  NFTokenOffer: ['Offer', 'NFT'],
  Offer: ['Offer'],
  PayChannel: [],
  Ticket: ['Other'],
  URIToken: [],
} satisfies Record<TransactionTypes | LedgerObjectTypes, TransactionGroups[]>;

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
  const isWithinBound = ({ value }: AmountValue) => {
    if (!Amount || !AmountIndicator) return true;
    return AmountIndicator === 'Bigger' ? new BigNumber(value).gte(Amount) : new BigNumber(value).lte(Amount);
  };
  const isMeant = (amount: AmountValue) => (!Currency || amount.currency === Currency) && isWithinBound(amount);
  const asksForAmount = Boolean(Currency || (Amount && AmountIndicator));

  return items.filter((item: Filtered) => {
    if (TransactionType && !groupsOf[item.Type]?.includes(TransactionType)) return false;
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
