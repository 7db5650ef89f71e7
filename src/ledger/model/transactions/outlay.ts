/**
 * Says for each type of transaction what it costs its sender at most, what it brings, and who gets something by it. What
 * people read before they sign comes from this table, and so do the warnings of receivers, and the check whether people
 * can also pay the service fee.
 */
import type { TranslationKey } from '#/base/localize';
import { numberOf, recordOf, recordsOf, textOf } from '#/base/unknown';
import { transactionFlags } from '#/ledger/codec/definitions/transaction-flags';
import { TransactionFactory } from '#/ledger/model/factory';
import type { AmountValue, Asset, Json } from '#/ledger/model/fields';
import { readAmount } from '#/ledger/model/fields/amount';
import { getNativeAsset } from '#/ledger/model/monetary';
import type { BaseTransaction } from '#/ledger/model/transaction';
import type { FallbackTypes, PseudoTransactionTypes, TransactionTypes } from '#/ledger/model/types';
import { NetworkService } from '#/ledger/network/network-service';
import type { DepositPreauth, SetRegularKey } from './account-keys';
import type { AccountSet } from './account-set';
import type { AMMBid, AMMCreate, AMMDeposit, AMMWithdraw } from './amm';
import type { CheckCash, CheckCreate } from './checks';
import type { Clawback } from './clawback';
import { type EscrowCreate, type EscrowFinish, escrowIdOf } from './escrows';
import type { NFTokenAcceptOffer, NFTokenCreateOffer } from './nftoken-offers';
import type { NFTokenMint } from './nftokens';
import type { OfferCreate } from './offers';
import type { Payment } from './payment';
import {
  type PaymentChannelClaim,
  type PaymentChannelCreate,
  type PaymentChannelFund,
  payChannelOf,
} from './payment-channels';
import type { CredentialCreate, SetHook, SignerListSet } from './plain';
import type { PaymentChannelAuthorize } from './pseudo';
import type { Remit } from './remit';
import type { TicketCreate } from './ticket-create';
import type { TrustSet } from './trust-set';
import type { URITokenBuy, URITokenCreateSellOffer, URITokenMint } from './uri-tokens';

export type Amounts = (AmountValue | undefined)[];

export interface Receiver {
  address: string;
  tag?: number;
  /**
   * "money" includes tokens. "thing": an NFT or a URI token. "key": may pay with all the money of the account. "right":
   * any other right.
   */
  gets: 'money' | 'thing' | 'key' | 'right';
  /** How much a "key" counts, if it can only pay together with others. */
  weight?: number;
}

/** Somebody whom only an entry of the ledger names. */
interface Named {
  gets: 'money' | 'thing';
  /** The index of the entry. */
  index: string | undefined;
  member: 'Owner' | 'Destination';
}

/** The words before what leaves, and before what arrives. */
type TradeWords = readonly [TranslationKey, TranslationKey];

export interface Outlay {
  /** Amounts that may leave the account, now or later. Each is the most that can leave. */
  pays?: Amounts;
  /** Amounts that arrive, or that an escrow or a channel releases. */
  gets?: Amounts;
  /** Amounts that left the account earlier, and that now go to somebody else for good. */
  gives?: Amounts;
  /** Set if the name of the type doesn't tell people which way its amounts go. */
  trade?: TradeWords;
  /** `true` if the issuers of the tokens take their fee in addition to what the sender pays. */
  isCharged?: boolean;
  /** The number of entries for which the sender may need a reserve. */
  entries?: number;
  /** The number of accounts that it may have to create. */
  accounts?: number;
  /** Who gets something, the most important one first. Without it, the destination gets money. */
  receivers?: (Receiver | Named)[];
  /** The weight that keys need together. */
  quorum?: number;
}

/** For a price that is fixed, and for one that only has limits. */
const fixed: TradeWords = ['global.send', 'global.inExchangeForReceive'];
const limited: TradeWords = ['global.sendMax', 'global.inExchangeForAtLeastReceive'];

const nothing: Outlay = {};
/** One new entry: an object of the sender, or the trust line for a received token. */
const entry: Outlay = { entries: 1 };

/** An amount that only the sender's balance limits. */
export const unlimited = ({ currency, issuer }: Asset = { currency: getNativeAsset() }): AmountValue => ({
  currency,
  ...(issuer && { issuer }),
  value: 'Infinity',
});

/** Transactions don't name the shares of a pool if they leave the amount open. */
export const POOL_SHARES = 'LP Token';

const allShares = () => unlimited({ currency: POOL_SHARES });

/** Flags are compared as numbers, because a node may send other names for them. */
const has = ({ _tx }: BaseTransaction, flag: number) => (Number(_tx.Flags) & flag) !== 0;

const each = (gets: Receiver['gets'], ...addresses: unknown[]): Receiver[] =>
  addresses.flatMap((address) => (address ? { address: String(address), gets } : []));

const payee = ({ JsonForSigning: { Destination, DestinationTag } }: BaseTransaction): Receiver[] =>
  each('money', Destination).map((receiver) => ({ ...receiver, tag: numberOf(DestinationTag) }));

/** What is for sale belongs to the sender, who gets the price. Only the destination can accept the offer. */
const sale = (item: NFTokenMint | NFTokenCreateOffer | URITokenMint | URITokenCreateSellOffer): Outlay => ({
  gets: [item.Amount],
  trade: fixed,
  receivers: each('thing', item.Destination),
});

const payeeOfChannel = ({ _tx }: BaseTransaction): Named[] => [
  { gets: 'money', index: textOf(_tx.Channel), member: 'Destination' },
];

/** The destination gets nothing, but its hooks run, and may answer. */
const call = ({ _tx }: BaseTransaction): Outlay => ({ receivers: each('right', _tx.Destination) });

/** Money for a bridge goes to its door on this ledger, whoever gets as much on the other one. */
function doorOf({ TransactionType, XChainBridge, Amount }: Json): unknown {
  // The other types of bridges pay the door nothing.
  if (!String(TransactionType).endsWith('Commit')) return undefined;
  const { LockingChainDoor, LockingChainIssue, IssuingChainDoor } = recordOf(XChainBridge);
  // Tokens that the bridge doesn't lock go back to the door that issues them. Both sides can name the same issuer.
  return recordOf(LockingChainIssue).issuer === recordOf(Amount).issuer ? LockingChainDoor : IssuingChainDoor;
}

/** Names what somebody else may then sign for the account. Each right has the next number after that of its type. */
export function delegatedTypes({ _tx }: BaseTransaction): string[] {
  const { transactionNames, transactionType } = NetworkService.getNetworkDefinitions();
  const rights = recordsOf(_tx.Permissions).map(({ Permission }) => recordOf(Permission).PermissionValue);
  return transactionNames.filter((name) => rights.includes(Number(transactionType.from(name)?.code) + 1));
}

/** `true` if a transaction of this type can cost more than fees and reserves. */
function isCostly(TransactionType: string): boolean {
  const item = TransactionFactory.getTransaction({ TransactionType });
  return item.InstanceType === 'FallbackTransaction' || outlayOf(item).pays !== undefined;
}

/** Declared as a method, because only then does the compiler accept the class of the type as the parameter. */
type Outlays = {
  readonly [Name in TransactionTypes | PseudoTransactionTypes | FallbackTypes]:
    | Outlay
    | { of(item: BaseTransaction & { readonly Type: Name }): Outlay }['of'];
};

/**
 * Whoever trades with an order book or a pool deals with nobody in particular. Whoever may hold a token gets nothing
 * before it is paid. If a type is missing here, the compiler reports it.
 */
const outlays: Outlays = {
  Payment({ Account, Destination, Amount, SendMax, LeastDelivered }: Payment) {
    if (!SendMax) return { pays: [Amount] };
    // People exchange assets with a payment to themselves.
    return { pays: [SendMax], gets: Account === Destination ? [LeastDelivered] : [], trade: limited };
  },
  TrustSet: ({ Swappable, Issuer }: TrustSet) =>
    Swappable ? { pays: [unlimited(Swappable)], entries: 1, receivers: each('right', Issuer) } : entry,
  AccountDelete: () => ({ pays: [unlimited()] }),
  AccountSet: ({ NFTokenMinter }: AccountSet) => ({ receivers: each('right', NFTokenMinter) }),
  OfferCreate: (item: OfferCreate) => ({
    pays: [item.TakerGets],
    gets: [item.TakerPays],
    trade: has(item, transactionFlags.OfferCreate.tfSell) ? limited : ['global.sendMax', 'global.inExchangeForReceive'],
    entries: item.TakerPays?.issuer ? 2 : 1,
  }),
  OfferCancel: nothing,
  EscrowCreate: ({ Amount }: EscrowCreate) => ({ pays: [Amount], entries: 1 }),
  EscrowCancel: nothing,
  EscrowFinish: (item: EscrowFinish) => ({
    gets: [item.Escrow.Amount],
    entries: 1,
    // Anybody can finish an escrow, but only its owner pays.
    receivers: item.Owner === item.Account ? [{ gets: 'money', index: escrowIdOf(item), member: 'Destination' }] : [],
  }),
  SetRegularKey: ({ RegularKey }: SetRegularKey) => ({ receivers: each('key', RegularKey) }),
  SignerListSet: ({ SignerEntries = [], SignerQuorum }: SignerListSet) => ({
    entries: 1,
    receivers: SignerEntries.flatMap(({ Account, SignerWeight: weight }) =>
      each('key', Account).map((receiver) => ({ ...receiver, weight })),
    ),
    quorum: SignerQuorum,
  }),
  DepositPreauth: ({ Authorize, AuthorizeCredentials = [] }: DepositPreauth) => ({
    entries: 1,
    receivers: each('right', Authorize, ...AuthorizeCredentials.map(({ Issuer }) => Issuer)),
  }),
  CheckCreate: ({ SendMax }: CheckCreate) => ({ pays: [SendMax], entries: 1 }),
  CheckCash: ({ CashAmount }: CheckCash) => ({ gets: [CashAmount], entries: 1 }),
  CheckCancel: nothing,
  TicketCreate: ({ TicketCount }: TicketCreate) => ({ entries: TicketCount }),
  PaymentChannelCreate: ({ Amount }: PaymentChannelCreate) => ({ pays: [Amount], entries: 1 }),
  PaymentChannelClaim: (item: PaymentChannelClaim) => ({
    // The owner of a channel can also use this type, and pays with it.
    [payChannelOf(item)?.Account === item.Account ? 'gives' : 'gets']: [item.ClaimedAmount],
    entries: 1,
    receivers: payeeOfChannel(item),
  }),
  PaymentChannelFund: (item: PaymentChannelFund) => ({ pays: [item.Amount], receivers: payeeOfChannel(item) }),
  PaymentChannelAuthorize: (item: PaymentChannelAuthorize) => ({
    pays: [item.Amount],
    receivers: payeeOfChannel(item),
  }),
  NFTokenModify: nothing,
  // One for a page of NFTs, and one for the offer to sell.
  NFTokenMint: (item: NFTokenMint) => ({ ...sale(item), entries: 2 }),
  NFTokenBurn: nothing,
  NFTokenCreateOffer(item: NFTokenCreateOffer) {
    if (item.isSellOffer) return { ...sale(item), entries: 1 };
    // The owner is paid for a bid, and so is a broker who accepts it.
    const receivers = each('money', item.Owner, item.Destination);
    return { pays: [item.Amount], trade: fixed, isCharged: true, entries: 1, receivers };
  },
  NFTokenAcceptOffer({ NFTokenSellOffer, NFTokenBuyOffer, NFTokenBrokerFee, Offer }: NFTokenAcceptOffer) {
    if (!NFTokenBuyOffer) {
      const receivers: Named[] = [{ gets: 'money', index: NFTokenSellOffer, member: 'Owner' }];
      return { pays: [Offer?.Amount], trade: fixed, isCharged: true, entries: 1, receivers };
    }
    const receivers: Named[] = [{ gets: 'thing', index: NFTokenBuyOffer, member: 'Owner' }];
    // A broker accepts an offer to sell together with an offer to buy. He pays nothing, and gets his fee.
    if (NFTokenSellOffer) return { gets: [NFTokenBrokerFee], entries: 1, receivers };
    return { gets: [Offer?.Amount], trade: fixed, entries: 1, receivers };
  },
  NFTokenCancelOffer: nothing,
  SetHook({ Hooks }: SetHook) {
    const hooks = recordsOf(Hooks).map(({ Hook }) => recordOf(Hook));
    const parts = hooks.flatMap(({ HookParameters, HookGrants }) => [HookParameters, HookGrants].flatMap(recordsOf));
    // The code of a hook can make any payment, and nobody has to sign that.
    const hasCode = hooks.some(({ CreateCode, HookHash }) => CreateCode || HookHash);
    const grants = parts.map(({ HookGrant }) => recordOf(HookGrant).Authorize);
    return {
      pays: hasCode ? [unlimited()] : [],
      entries: hooks.length + parts.length,
      receivers: each('right', ...grants),
    };
  },
  ClaimReward: nothing,
  Invoke: call,
  Import: call,
  URITokenMint: (item: URITokenMint) => ({ ...sale(item), entries: 1 }),
  URITokenBurn: nothing,
  URITokenBuy: ({ Amount, URITokenID: index }: URITokenBuy) => ({
    pays: [Amount],
    isCharged: true,
    entries: 1,
    receivers: [{ gets: 'money', index, member: 'Owner' }],
  }),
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
    if (has(item, tfLPToken)) return { pays: [unlimited(Asset), unlimited(Asset2)], entries: 1 };
    const isOpen = has(item, tfLimitLPToken) && Number(Amount?.value) === 0;
    return { pays: isOpen ? [unlimited(Amount)] : [Amount, Amount2], entries: 1 };
  },
  AMMVote: nothing,
  AMMWithdraw(item: AMMWithdraw) {
    const { LPTokenIn, Amount, Amount2 } = item;
    // Two assets are paid out in the proportion of the pool, so the shares are worth what arrives.
    if (has(item, transactionFlags.AMMWithdraw.tfTwoAsset)) return { gets: [Amount, Amount2], entries: 2 };
    return { pays: [LPTokenIn ?? allShares()], gets: [Amount], trade: Amount && limited, entries: 2 };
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
  // It may allow the subject to pay into the account.
  CredentialCreate: ({ Subject }: CredentialCreate) => ({ entries: 1, receivers: each('right', Subject) }),
  CredentialAccept: entry,
  CredentialDelete: nothing,
  SetRemarks: nothing,
  SignIn: nothing,
  /** All types that the app doesn't know. These members always mean the same, but amounts may go either way. */
  __fallback_transactions(item) {
    const { Fee: _, ...members } = item._tx;
    const { Authorize, Permissions, OtherChainDestination } = members;
    // An empty list takes away the permissions that somebody had.
    const isRevoked = Array.isArray(Permissions) && Permissions.length === 0;
    return {
      gets: Object.entries(members).map((member) => memberAmount(...member)),
      receivers: [
        ...each('money', doorOf(members)),
        ...payee(item),
        ...each('money', OtherChainDestination),
        ...each(delegatedTypes(item).some(isCostly) ? 'key' : 'right', isRevoked ? undefined : Authorize),
      ],
    };
  },
};

export function outlayOf(item: BaseTransaction): Outlay {
  const row = outlays[item.Type];
  // The compiler doesn't know that this row belongs to the type of this item.
  const outlay = typeof row === 'function' ? (row as (item: BaseTransaction) => Outlay)(item) : row;
  return { receivers: payee(item), ...outlay };
}

/** Reads a member of any transaction. Returns `undefined` if it is no amount. */
export const memberAmount = (name: string, value: unknown): AmountValue | undefined =>
  NetworkService.getNetworkDefinitions().field.get(name)?.type.name === 'Amount' ? readAmount(value) : undefined;
