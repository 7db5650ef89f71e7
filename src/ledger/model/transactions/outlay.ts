/**
 * Calculates the largest amount of the native asset that a transaction may cost its sender. This includes the reserves
 * for new entries in the ledger.
 */
import { DROPS_PER_UNIT } from '#/base/drops';
import { recordOf, recordsOf } from '#/base/unknown';
import { helpful } from '#/base/within';
import { transactionFlags } from '#/ledger/codec/definitions/transaction-flags';
import type { Json } from '#/ledger/model/fields';
import type { TransactionTypes } from '#/ledger/model/types';
import { LedgerService } from '#/ledger/network/ledger-service';
import { NetworkService } from '#/ledger/network/network-service';
import { BigNumber } from '#/platform/decimal';

interface Outlay {
  /** Amounts that may leave the account, now or later. Tokens are ignored. */
  amounts?: unknown[];
  /** The number of entries for which the sender may need a reserve. */
  entries?: number;
  /** The number of accounts that it may have to create. */
  accounts?: number;
}

const nothing: Outlay = {};
/** One new entry: an object of the sender, or the trust line for a received token. */
const entry: Outlay = { entries: 1 };
/** The cost can't be calculated. */
const everything: Outlay = { amounts: ['Infinity'] };

const isToken = (amount: unknown) => typeof amount === 'object';
const has = (flags: unknown, flag: number) => (Number(flags) & flag) !== 0;

/** If a type is missing here, the compiler reports it. */
const outlays: Readonly<Record<TransactionTypes, Outlay | ((tx: Json) => Outlay | Promise<Outlay>)>> = {
  Payment: ({ Amount, SendMax = Amount }) => ({ amounts: [SendMax] }),
  TrustSet: entry,
  AccountDelete: everything,
  AccountSet: nothing,
  OfferCreate: ({ TakerGets, TakerPays }) => ({ amounts: [TakerGets], entries: isToken(TakerPays) ? 2 : 1 }),
  OfferCancel: nothing,
  EscrowCreate: ({ Amount }) => ({ amounts: [Amount], entries: 1 }),
  EscrowCancel: nothing,
  EscrowFinish: entry,
  SetRegularKey: nothing,
  SignerListSet: entry,
  DepositPreauth: entry,
  CheckCreate: ({ SendMax }) => ({ amounts: [SendMax], entries: 1 }),
  CheckCash: entry,
  CheckCancel: nothing,
  TicketCreate: ({ TicketCount }) => ({ entries: Number(TicketCount) }),
  PaymentChannelCreate: ({ Amount }) => ({ amounts: [Amount], entries: 1 }),
  PaymentChannelClaim: entry,
  PaymentChannelFund: ({ Amount }) => ({ amounts: [Amount] }),
  NFTokenModify: nothing,
  // One for a page of NFTs, and one for the offer to sell.
  NFTokenMint: { entries: 2 },
  NFTokenBurn: nothing,
  NFTokenCreateOffer: ({ Flags, Amount }) => ({
    amounts: has(Flags, transactionFlags.NFTokenCreateOffer.tfSellToken) ? [] : [Amount],
    entries: 1,
  }),
  NFTokenAcceptOffer: async ({ NFTokenSellOffer, NFTokenBuyOffer }) => {
    // A broker pays nothing.
    if (!NFTokenSellOffer || NFTokenBuyOffer) return entry;
    const Amount = await priceOf(String(NFTokenSellOffer));
    return Amount === undefined ? everything : { amounts: [Amount], entries: 1 };
  },
  NFTokenCancelOffer: nothing,
  SetHook: ({ Hooks }) => {
    const hooks = recordsOf(Hooks).map(({ Hook }) => recordOf(Hook));
    const parts = hooks.flatMap(({ HookParameters, HookGrants }) => [HookParameters, HookGrants].flatMap(recordsOf));
    return { entries: hooks.length + parts.length };
  },
  ClaimReward: nothing,
  Invoke: nothing,
  Import: nothing,
  URITokenMint: entry,
  URITokenBurn: nothing,
  URITokenBuy: ({ Amount }) => ({ amounts: [Amount], entries: 1 }),
  URITokenCreateSellOffer: nothing,
  URITokenCancelSellOffer: nothing,
  GenesisMint: nothing,
  EnableAmendment: nothing,
  AMMBid: nothing,
  AMMCreate: ({ Amount, Amount2 }) => ({ amounts: [Amount, Amount2], entries: 1 }),
  AMMDelete: nothing,
  AMMDeposit: ({ Flags, Amount, Amount2 }) => {
    // With these flags, the amount depends on the price of the shares.
    const { tfLPToken, tfLimitLPToken } = transactionFlags.AMMDeposit;
    const isOpen = has(Flags, tfLPToken) || (has(Flags, tfLimitLPToken) && Amount === '0');
    return isOpen ? everything : { amounts: [Amount, Amount2], entries: 1 };
  },
  AMMVote: nothing,
  AMMWithdraw: { entries: 2 },
  /** The sender also pays the reserves for what is new at the receiver. */
  Remit: ({ Amounts, URITokenIDs, MintURIToken }) => {
    const amounts = recordsOf(Amounts).map(({ AmountEntry }) => recordOf(AmountEntry).Amount);
    const tokens = Array.isArray(URITokenIDs) ? URITokenIDs.length : 0;
    return { amounts, entries: amounts.filter(isToken).length + tokens + (MintURIToken ? 1 : 0), accounts: 1 };
  },
  Clawback: nothing,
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
};

/** The prices of offers, by network and index. They never change. */
const prices = new Map<string, unknown>();

/** Asks only once for each offer. Another question could fail after people have seen the cost. */
async function priceOf(index: string): Promise<unknown> {
  const key = `${NetworkService.network?.key} ${index}`;
  if (!prices.has(key)) {
    const { node } = await helpful(LedgerService.getLedgerEntry({ index }));
    const { Amount } = recordOf(node);
    if (Amount === undefined) return undefined;
    prices.set(key, Amount);
  }
  return prices.get(key);
}

/** In drops, including the fee. The result is infinite if the cost can't be calculated. */
export async function highestOutlay(transaction: Json): Promise<BigNumber> {
  const { TransactionType: type, Fee } = transaction;
  const row = typeof type === 'string' && Object.hasOwn(outlays, type) ? outlays[type as TransactionTypes] : everything;
  const outlay = typeof row === 'function' ? await Promise.resolve(row(transaction)).catch(() => everything) : row;
  const { amounts = [], entries = 0, accounts = 0 } = outlay;
  const { BaseReserve, OwnerReserve } = NetworkService.getNetworkReserve();
  const reserves = new BigNumber(BaseReserve).times(accounts).plus(new BigNumber(OwnerReserve).times(entries));
  const native = [Fee, ...amounts].filter((amount) => typeof amount === 'string');
  return BigNumber.sum(reserves.times(DROPS_PER_UNIT), ...native);
}
