/**
 * The settings of an account, with the names that nodes use.
 */
import { LedgerEntryFlags } from '#/ledger/model/ledger-entry-flags';

/**
 * Pairs each name with its bit in the flags of an account, and `readAccountFlags` uses the pairs
 * to turn a number into one boolean for each name.
 */
const { AccountRoot } = LedgerEntryFlags;

/**
 * The keys become the keys of the result, so they must match the names in a node's own answer. The
 * test is `!== 0` because `&` gives a negative number for the highest of 32 bits.
 */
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

/** For nodes that only send the flags as a number. */
export const readAccountFlags = (bits: number): Record<string, boolean> =>
  Object.fromEntries(Object.entries(accountFlags).map(([name, flag]) => [name, (bits & flag) !== 0]));
