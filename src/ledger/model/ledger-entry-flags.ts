/**
 * The published flags of ledger entries.
 */
export const LedgerEntryFlags = {
  AccountRoot: {
    lsfAllowTrustLineClawback: 0x80000000,
    lsfDefaultRipple: 0x00800000,
    lsfDepositAuth: 0x01000000,
    lsfDisableMaster: 0x00100000,
    lsfDisallowIncomingCheck: 0x08000000,
    lsfDisallowIncomingNFTokenOffer: 0x04000000,
    lsfDisallowIncomingPayChan: 0x10000000,
    lsfDisallowIncomingTrustline: 0x20000000,
    lsfDisallowXRP: 0x00080000,
    lsfGlobalFreeze: 0x00400000,
    lsfNoFreeze: 0x00200000,
    lsfPasswordSpent: 0x00010000,
    lsfRequireAuth: 0x00040000,
    lsfRequireDestTag: 0x00020000,
  },
  RippleState: {
    lsfLowReserve: 0x00010000,
    lsfHighReserve: 0x00020000,
    lsfLowAuth: 0x00040000,
    lsfHighAuth: 0x00080000,
    lsfLowNoRipple: 0x00100000,
    lsfHighNoRipple: 0x00200000,
    lsfLowFreeze: 0x00400000,
    lsfHighFreeze: 0x00800000,
  },
  SignerList: { lsfOneOwnerCount: 0x00010000 },
  NFTokenOffer: { lsfSellNFToken: 0x00000001 },
  Offer: { lsfPassive: 0x00010000, lsfSell: 0x00020000 },
  URIToken: { lsfBurnable: 0x00000001 },
};
