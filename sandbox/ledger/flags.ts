/**
 * Published bits of entries and transactions, as far as the ledger here heeds them.
 */
import { LedgerEntryFlags } from '#/ledger/model/ledger-entry-flags';

const { AccountRoot, RippleState, Offer, NFTokenOffer } = LedgerEntryFlags;

export const accountFlags = {
  passwordSpent: AccountRoot.lsfPasswordSpent,
  requireDestinationTag: AccountRoot.lsfRequireDestTag,
  requireAuthorization: AccountRoot.lsfRequireAuth,
  disallowIncomingXRP: AccountRoot.lsfDisallowXRP,
  disableMasterKey: AccountRoot.lsfDisableMaster,
  noFreeze: AccountRoot.lsfNoFreeze,
  globalFreeze: AccountRoot.lsfGlobalFreeze,
  defaultRipple: AccountRoot.lsfDefaultRipple,
  depositAuth: AccountRoot.lsfDepositAuth,
  disallowIncomingNFTokenOffer: AccountRoot.lsfDisallowIncomingNFTokenOffer,
  disallowIncomingCheck: AccountRoot.lsfDisallowIncomingCheck,
  disallowIncomingPayChan: AccountRoot.lsfDisallowIncomingPayChan,
  disallowIncomingTrustline: AccountRoot.lsfDisallowIncomingTrustline,
  allowTrustLineClawback: AccountRoot.lsfAllowTrustLineClawback,
};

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
