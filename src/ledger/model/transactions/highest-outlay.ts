/**
 * Calculates what a transaction costs at most in the native asset.
 */
import { DROPS_PER_UNIT } from '#/base/drops';
import { recordOf } from '#/base/unknown';
import { helpful } from '#/base/within';
import { TransactionFactory } from '#/ledger/model/factory';
import type { Json } from '#/ledger/model/fields';
import { getNativeAsset } from '#/ledger/model/monetary';
import type { BaseTransaction } from '#/ledger/model/transaction';
import { LedgerService } from '#/ledger/network/ledger-service';
import { NetworkService } from '#/ledger/network/network-service';
import { BigNumber } from '#/platform/decimal';
import { NFTokenAcceptOffer } from './nftoken-offers';
import { outlayOf } from './outlay';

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
  // The app doesn't know this type, so it may cost anything.
  if (transaction.InstanceType === 'FallbackTransaction') return new BigNumber(Number.POSITIVE_INFINITY);
  if (transaction instanceof NFTokenAcceptOffer && !transaction.NFTokenBuyOffer) {
    const { NFTokenSellOffer: index = '' } = transaction;
    const offer = await findOffer(index);
    if (!offer) return new BigNumber(Number.POSITIVE_INFINITY);
    transaction.NamedEntries.set(index, offer);
  }
  return nativeOutlay(transaction)
    .plus(transaction.Fee?.value ?? 0)
    .times(DROPS_PER_UNIT);
}

/** What a known type costs at most in the native asset, with the reserves, and without the fee. */
export function nativeOutlay(item: BaseTransaction): BigNumber {
  const { pays = [], entries = 0, accounts = 0 } = outlayOf(item);
  const { BaseReserve, OwnerReserve } = NetworkService.getNetworkReserve();
  // The code of a hook can only pay later.
  const native = item.Type === 'SetHook' ? [] : pays.filter((amount) => amount?.currency === getNativeAsset());
  const reserves = new BigNumber(BaseReserve).times(accounts).plus(new BigNumber(OwnerReserve).times(entries));
  return BigNumber.sum(reserves, ...native.map((amount) => amount?.value ?? 0));
}
