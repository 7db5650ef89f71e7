/**
 * Published bits of entries and transactions, as far as the ledger here heeds them.
 */
import { LedgerEntryFlags } from '#/ledger/model/ledger-entry-flags';

export { accountFlags } from '#/ledger/network/account-flags';

const { RippleState, Offer, NFTokenOffer } = LedgerEntryFlags;

/** Of the low side. Those of the high side are the next bits. */
export const lineFlags = {
  reserve: RippleState.lsfLowReserve,
  auth: RippleState.lsfLowAuth,
  noRipple: RippleState.lsfLowNoRipple,
  freeze: RippleState.lsfLowFreeze,
};

export const offerFlags = { passive: Offer.lsfPassive, sell: Offer.lsfSell };

export const sellsNFToken = NFTokenOffer.lsfSellNFToken;

export const has = (flags: number, flag: number) => (flags & flag) !== 0;

/** Bits as the ledger writes them: the highest doesn't make a number negative. */
export const withFlag = (flags: number, flag: number, isSet = true) => (isSet ? flags | flag : flags & ~flag) >>> 0;
