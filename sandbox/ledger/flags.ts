/**
 * Published bits of entries and transactions, as far as the ledger here heeds them.
 */
export const accountFlags = {
  passwordSpent: 0x0001_0000,
  requireDestinationTag: 0x0002_0000,
  requireAuthorization: 0x0004_0000,
  disallowIncomingXRP: 0x0008_0000,
  disableMasterKey: 0x0010_0000,
  noFreeze: 0x0020_0000,
  globalFreeze: 0x0040_0000,
  defaultRipple: 0x0080_0000,
  depositAuth: 0x0100_0000,
  disallowIncomingNFTokenOffer: 0x0400_0000,
  disallowIncomingCheck: 0x0800_0000,
  disallowIncomingPayChan: 0x1000_0000,
  disallowIncomingTrustline: 0x2000_0000,
  allowTrustLineClawback: 0x8000_0000,
};

/** Of the low side. Those of the high side are the next bits. */
export const lineFlags = { reserve: 0x0001_0000, auth: 0x0004_0000, noRipple: 0x0010_0000, freeze: 0x0040_0000 };

export const offerFlags = { passive: 0x0001_0000, sell: 0x0002_0000 };

export const sellsNFToken = 1;

export const has = (flags: number, flag: number) => (flags & flag) !== 0;

/** Bits as the ledger writes them: the highest doesn't make a number negative. */
export const withFlag = (flags: number, flag: number, isSet = true) => (isSet ? flags | flag : flags & ~flag) >>> 0;
