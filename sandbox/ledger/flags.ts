/**
 * The published flags of entries and transactions that this ledger uses.
 */
import { LedgerEntryFlags } from '#/ledger/model/ledger-entry-flags';

export { accountFlags } from '#/ledger/network/account-flags';

const { RippleState, Offer, NFTokenOffer } = LedgerEntryFlags;

/** Flags of the low account. Those of the high account are the next bits. */
export const lineFlags = {
  reserve: RippleState.lsfLowReserve,
  auth: RippleState.lsfLowAuth,
  noRipple: RippleState.lsfLowNoRipple,
  freeze: RippleState.lsfLowFreeze,
};

export const offerFlags = { passive: Offer.lsfPassive, sell: Offer.lsfSell };

export const sellsNFToken = NFTokenOffer.lsfSellNFToken;

export const has = (flags: number, flag: number) => (flags & flag) !== 0;

/** Keeps the result positive, as ledgers write it, also when the highest bit is set. */
export const withFlag = (flags: number, flag: number, isSet = true) => (isSet ? flags | flag : flags & ~flag) >>> 0;
