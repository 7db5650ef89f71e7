/**
 * Says for each type of transaction what it costs its sender at most, and what it brings. What people read before they
 * sign comes from this table, and so does the check whether they can also pay the service fee.
 */
import { DROPS_PER_UNIT } from '#/base/drops';
import type { TranslationKey } from '#/base/localize';
import { recordOf, recordsOf } from '#/base/unknown';
import { helpful } from '#/base/within';
import { transactionFlags } from '#/ledger/codec/definitions/transaction-flags';
import { line } from '#/ledger/model/explanation';
import { TransactionFactory } from '#/ledger/model/factory';
import type { AmountValue, Asset, Json } from '#/ledger/model/fields';
import { readAmount } from '#/ledger/model/fields/amount';
import { getNativeAsset, NormalizeCurrencyCode } from '#/ledger/model/monetary';
import type { BaseTransaction } from '#/ledger/model/transaction';
import type { PseudoTransactionTypes, TransactionTypes } from '#/ledger/model/types';
import { LedgerService } from '#/ledger/network/ledger-service';
import { NetworkService } from '#/ledger/network/network-service';
import { BigNumber } from '#/platform/decimal';
import type { AMMBid, AMMCreate, AMMDeposit, AMMWithdraw } from './amm';
import type { CheckCash, CheckCreate } from './checks';
import type { Clawback } from './clawback';
import type { EscrowCreate, EscrowFinish } from './escrows';
import { NFTokenAcceptOffer, type NFTokenCreateOffer } from './nftoken-offers';
import type { NFTokenMint } from './nftokens';
import type { OfferCreate } from './offers';
import type { Payment } from './payment';
import {
  type PaymentChannelClaim,
  type PaymentChannelCreate,
  type PaymentChannelFund,
  payChannelOf,
} from './payment-channels';
import type { SetHook } from './plain';
import type { PaymentChannelAuthorize } from './pseudo';
import type { Remit } from './remit';
import type { TicketCreate } from './ticket-create';
import type { TrustSet } from './trust-set';
import type { URITokenBuy, URITokenCreateSellOffer, URITokenMint } from './uri-tokens';

type Amounts = (AmountValue | undefined)[];

export interface Outlay {
  /** Amounts that may leave the account, now or later. Each is the most that can leave. */
  pays?: Amounts;
  /** Amounts that arrive, or that an escrow or a channel releases. */
  gets?: Amounts;
  /** Amounts that left the account earlier, and that now go to somebody else for good. */
  gives?: Amounts;
  /** `true` if the name of the type doesn't tell people which way its amounts go. */
  isTrade?: boolean;
  /** `true` if the issuers of the tokens take their fee in addition to what the sender pays. */
  isCharged?: boolean;
  /** The number of entries for which the sender may need a reserve. */
  entries?: number;
  /** The number of accounts that it may have to create. */
  accounts?: number;
}

const nothing: Outlay = {};
/** One new entry: an object of the sender, or the trust line for a received token. */
const entry: Outlay = { entries: 1 };

/** An amount that only the sender's balance limits. */
const all = ({ currency, issuer }: Asset = { currency: getNativeAsset() }): AmountValue => ({
  currency,
  ...(issuer && { issuer }),
  value: 'Infinity',
});

/** Returns the words in place of an amount that only the balance limits, and `undefined` for any other amount. */
export const wholeBalance = ({ value, currency }: AmountValue): string | undefined =>
  value === 'Infinity' ? line('payload.wholeBalance', { currency: NormalizeCurrencyCode(currency) }) : undefined;

/** Transactions don't name the shares of a pool if they leave the amount open. */
export const POOL_SHARES = 'LP Token';

const allShares = () => all({ currency: POOL_SHARES });

/** Flags are compared as numbers, because a node may send other names for them. */
const has = ({ _tx }: BaseTransaction, flag: number) => (Number(_tx.Flags) & flag) !== 0;

/** What is for sale belongs to the sender, who gets the price. */
const sale = ({ Amount }: NFTokenMint | URITokenMint | URITokenCreateSellOffer): Outlay => ({
  gets: [Amount],
  isTrade: true,
});

/** Declared as a method, because only then does the compiler accept the class of the type as the parameter. */
type Outlays = {
  readonly [Name in TransactionTypes | PseudoTransactionTypes]:
    | Outlay
    | { of(item: BaseTransaction & { readonly Type: Name }): Outlay }['of'];
};

/** If a type is missing here, the compiler reports it. */
const outlays: Outlays = {
  Payment({ Account, Destination, Amount, SendMax, LeastDelivered }: Payment) {
    if (!SendMax) return { pays: [Amount] };
    // People exchange assets with a payment to themselves.
    return { pays: [SendMax], gets: Account === Destination ? [LeastDelivered] : [], isTrade: true };
  },
  TrustSet: ({ Swappable }: TrustSet) => ({ pays: [Swappable && all(Swappable)], entries: 1 }),
  AccountDelete: () => ({ pays: [all()] }),
  AccountSet: nothing,
  OfferCreate: ({ TakerGets, TakerPays }: OfferCreate) => ({
    pays: [TakerGets],
    gets: [TakerPays],
    isTrade: true,
    entries: TakerPays?.issuer ? 2 : 1,
  }),
  OfferCancel: nothing,
  EscrowCreate: ({ Amount }: EscrowCreate) => ({ pays: [Amount], entries: 1 }),
  EscrowCancel: nothing,
  EscrowFinish: ({ Escrow }: EscrowFinish) => ({ gets: [Escrow.Amount], entries: 1 }),
  SetRegularKey: nothing,
  SignerListSet: entry,
  DepositPreauth: entry,
  CheckCreate: ({ SendMax }: CheckCreate) => ({ pays: [SendMax], entries: 1 }),
  CheckCash: ({ CashAmount }: CheckCash) => ({ gets: [CashAmount], entries: 1 }),
  CheckCancel: nothing,
  TicketCreate: ({ TicketCount }: TicketCreate) => ({ entries: TicketCount }),
  PaymentChannelCreate: ({ Amount }: PaymentChannelCreate) => ({ pays: [Amount], entries: 1 }),
  PaymentChannelClaim: (item: PaymentChannelClaim) => ({
    // The owner of a channel can also use this type, and pays with it.
    [payChannelOf(item)?.Account === item.Account ? 'gives' : 'gets']: [item.ClaimedAmount],
    entries: 1,
  }),
  PaymentChannelFund: ({ Amount }: PaymentChannelFund) => ({ pays: [Amount] }),
  PaymentChannelAuthorize: ({ Amount }: PaymentChannelAuthorize) => ({ pays: [Amount] }),
  NFTokenModify: nothing,
  // One for a page of NFTs, and one for the offer to sell.
  NFTokenMint: (item: NFTokenMint) => ({ ...sale(item), entries: 2 }),
  NFTokenBurn: nothing,
  NFTokenCreateOffer: ({ isSellOffer, Amount }: NFTokenCreateOffer) => ({
    [isSellOffer ? 'gets' : 'pays']: [Amount],
    isTrade: true,
    isCharged: true,
    entries: 1,
  }),
  NFTokenAcceptOffer({ NFTokenSellOffer, NFTokenBuyOffer, NFTokenBrokerFee, Offer }: NFTokenAcceptOffer) {
    // A broker accepts an offer to sell together with an offer to buy. He pays nothing, and gets his fee.
    if (NFTokenSellOffer && NFTokenBuyOffer) return { gets: [NFTokenBrokerFee], entries: 1 };
    return { [NFTokenBuyOffer ? 'gets' : 'pays']: [Offer?.Amount], isTrade: true, isCharged: true, entries: 1 };
  },
  NFTokenCancelOffer: nothing,
  SetHook({ Hooks }: SetHook) {
    const hooks = recordsOf(Hooks).map(({ Hook }) => recordOf(Hook));
    const parts = hooks.flatMap(({ HookParameters, HookGrants }) => [HookParameters, HookGrants].flatMap(recordsOf));
    // The code of a hook can make any payment, and nobody has to sign that.
    const hasCode = hooks.some(({ CreateCode, HookHash }) => CreateCode || HookHash);
    return { pays: hasCode ? [all()] : [], entries: hooks.length + parts.length };
  },
  ClaimReward: nothing,
  Invoke: nothing,
  Import: nothing,
  URITokenMint: (item: URITokenMint) => ({ ...sale(item), entries: 1 }),
  URITokenBurn: nothing,
  URITokenBuy: ({ Amount }: URITokenBuy) => ({ pays: [Amount], isCharged: true, entries: 1 }),
  URITokenCreateSellOffer: (item: URITokenCreateSellOffer) => sale(item),
  URITokenCancelSellOffer: nothing,
  GenesisMint: nothing,
  EnableAmendment: nothing,
  AMMBid: ({ BidMax }: AMMBid) => ({ pays: [BidMax ?? allShares()] }),
  AMMCreate: ({ Amount, Amount2 }: AMMCreate) => ({ pays: [Amount, Amount2], entries: 1 }),
  AMMDelete: nothing,
  AMMDeposit(item: AMMDeposit) {
    const { Asset, Asset2, Amount, Amount2 } = item;
    const { tfLPToken, tfLimitLPToken } = transactionFlags.AMMDeposit;
    // The price of the shares decides what leaves. The amounts are only the least of it, or missing.
    if (has(item, tfLPToken)) return { pays: [all(Asset), all(Asset2)], entries: 1 };
    const isOpen = has(item, tfLimitLPToken) && Number(Amount?.value) === 0;
    return { pays: isOpen ? [all(Amount)] : [Amount, Amount2], entries: 1 };
  },
  AMMVote: nothing,
  AMMWithdraw(item: AMMWithdraw) {
    const { LPTokenIn, Amount, Amount2 } = item;
    // Two assets are paid out in the proportion of the pool, so the shares are worth what arrives.
    if (has(item, transactionFlags.AMMWithdraw.tfTwoAsset)) return { gets: [Amount, Amount2], entries: 2 };
    return { pays: [LPTokenIn ?? allShares()], gets: [Amount], isTrade: Amount !== undefined, entries: 2 };
  },
  /** The sender also pays the reserves for what is new at the receiver. */
  Remit({ Amounts = [], URITokenIDs = [], MintURIToken }: Remit) {
    const lines = Amounts.filter((amount) => amount?.issuer).length;
    const entries = lines + URITokenIDs.length + (MintURIToken ? 1 : 0);
    return { pays: Amounts, isCharged: true, entries, accounts: 1 };
  },
  Clawback: ({ Amount }: Clawback) => ({ gets: [Amount] }),
  DIDDelete: nothing,
  DIDSet: entry,
  // A long list of prices needs a second reserve.
  OracleSet: { entries: 2 },
  OracleDelete: nothing,
  MPTokenIssuanceCreate: entry,
  MPTokenIssuanceDestroy: nothing,
  MPTokenIssuanceSet: nothing,
  MPTokenAuthorize: entry,
  CredentialCreate: entry,
  CredentialAccept: entry,
  CredentialDelete: nothing,
  SetRemarks: nothing,
  SignIn: nothing,
};

/** Returns `undefined` for a type that the app doesn't know. It may cost anything. */
export function outlayOf(item: BaseTransaction): Outlay | undefined {
  if (!Object.hasOwn(outlays, item.Type)) return undefined;
  const row = outlays[item.Type as keyof Outlays];
  // The compiler doesn't know that this row belongs to the type of this item.
  return typeof row === 'function' ? (row as (item: BaseTransaction) => Outlay)(item) : row;
}

/** Reads a member of any transaction. Returns `undefined` if it is no amount. */
export const memberAmount = (name: string, value: unknown): AmountValue | undefined =>
  NetworkService.getNetworkDefinitions().field.get(name)?.type.name === 'Amount' ? readAmount(value) : undefined;

interface Move {
  /** Words before the amounts that tell which way they go. Without them, the name of the type tells it. */
  direction?: TranslationKey;
  amounts: AmountValue[];
}

/** Returns what leaves the account, and then what arrives. `spent` is given if it is known better what leaves. */
export function movesOf(item: BaseTransaction, spent?: AmountValue): Move[] {
  const { Fee: _, ...members } = item._tx;
  // Nobody can tell which way the amounts go in a type that the app doesn't know.
  const outlay = outlayOf(item) ?? { gets: Object.entries(members).map((member) => memberAmount(...member)) };
  const { pays = [], gets = [], gives = [], isTrade } = spent ? { ...outlay, pays: [spent] } : outlay;
  const known = (amounts: Amounts) => amounts.filter((amount) => amount !== undefined);
  const isOpen = known(pays).some(wholeBalance);
  const moves: Move[] = [
    { direction: isTrade || isOpen ? 'global.sendMax' : undefined, amounts: known(pays) },
    { direction: 'global.sendMax', amounts: known(gives) },
    { direction: isTrade ? 'global.inExchangeForReceive' : undefined, amounts: known(gets) },
  ];
  return moves.filter(({ amounts }) => amounts.length > 0);
}

/** The words before the first amount that tell whether the sender pays or receives it. */
export const directionOf = (item: BaseTransaction): TranslationKey | undefined => movesOf(item)[0]?.direction;

/** Offers for NFTs, by network and index. They never change. */
const offers = new Map<string, Json>();

/** Asks only once for each offer. Another question could fail after people have seen the cost. */
async function findOffer(index: string): Promise<Json | undefined> {
  const key = `${NetworkService.network?.key} ${index}`;
  if (!offers.has(key)) {
    const { node } = await helpful(LedgerService.getLedgerEntry({ index })).catch(() => ({ node: undefined }));
    if (recordOf(node).Amount === undefined) return undefined;
    offers.set(key, recordOf(node));
  }
  return offers.get(key);
}

/** In drops, including the fee. The result is infinite if the cost can't be calculated. */
export async function highestOutlay(json: Json): Promise<BigNumber> {
  const transaction = TransactionFactory.getTransaction({ ...json });
  if (transaction instanceof NFTokenAcceptOffer && !transaction.NFTokenBuyOffer) {
    const { NFTokenSellOffer: index = '' } = transaction;
    const offer = await findOffer(index);
    if (!offer) return new BigNumber(Number.POSITIVE_INFINITY);
    transaction.NamedEntries.set(index, offer);
  }
  const { pays = [], entries = 0, accounts = 0 } = outlayOf(transaction) ?? { pays: [all()] };
  const { BaseReserve, OwnerReserve } = NetworkService.getNetworkReserve();
  const native = [transaction.Fee, ...pays].filter((amount) => amount?.currency === getNativeAsset());
  const reserves = new BigNumber(BaseReserve).times(accounts).plus(new BigNumber(OwnerReserve).times(entries));
  return BigNumber.sum(reserves, ...native.map((amount) => amount?.value ?? 0)).times(DROPS_PER_UNIT);
}
