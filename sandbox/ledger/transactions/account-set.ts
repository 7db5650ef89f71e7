/*
 * Changes the settings of the sending account. They arrive in three ways: as flags of the
 * transaction, as numbers in `SetFlag` and `ClearFlag`, and as fields that are copied to the
 * account. Two tables translate the first two into account flags, so the body has special cases
 * only for numbers that store a field or have a condition. All checks come before the first change
 * to the account.
 */
import { accountFlags, has, withFlag } from '../flags';
import { signerListKey } from '../keys';
import { demand } from '../results';
import { transactionType } from './transaction-type';

/** The key is the number that `SetFlag` and `ClearFlag` use. */
const settings = new Map([
  [1, accountFlags.requireDestinationTag],
  [2, accountFlags.requireAuthorization],
  [3, accountFlags.disallowIncomingXRP],
  [4, accountFlags.disableMasterKey],
  [6, accountFlags.noFreeze],
  [7, accountFlags.globalFreeze],
  [8, accountFlags.defaultRipple],
  [9, accountFlags.depositAuth],
  [12, accountFlags.disallowIncomingNFTokenOffer],
  [13, accountFlags.disallowIncomingCheck],
  [14, accountFlags.disallowIncomingPayChan],
  [15, accountFlags.disallowIncomingTrustline],
  [16, accountFlags.allowTrustLineClawback],
]);
/**
 * 5 and 10 are missing from `settings`, because they change a field of the account and not a flag.
 * 4 and 6 are in the map as well; they have names here for their extra conditions.
 */
const [disableMaster, accountTxnID, noFreeze, nftokenMinter] = [4, 5, 6, 10];

/** The older way to change a setting: a flag of the transaction to set it, and one to clear it. */
const flagPairs = [
  [0x0001_0000, 0x0002_0000, accountFlags.requireDestinationTag],
  [0x0004_0000, 0x0008_0000, accountFlags.requireAuthorization],
  [0x0010_0000, 0x0020_0000, accountFlags.disallowIncomingXRP],
] as const;

/** Fields that are stored unchanged. An empty text or 0 deletes the old value. */
const keptFields = ['Domain', 'EmailHash', 'MessageKey', 'TickSize', 'WalletLocator'] as const;
/**
 * Matches an empty text and any row of zeros, so after `String` one test serves for numbers and
 * texts.
 */
const emptyHash = /^0*$/;

const [leastRate, highestRate] = [1_000_000_000, 2_000_000_000];

export const accountSet = transactionType({
  // `WalletSize` has no effect.
  optional: [...keptFields, 'ClearFlag', 'NFTokenMinter', 'SetFlag', 'TransferRate', 'WalletSize'],
  apply({ tx, flags, view, account, isMasterKey }) {
    const { SetFlag, ClearFlag, TransferRate, TickSize } = tx;
    demand(!SetFlag || SetFlag !== ClearFlag, 'temINVALID_FLAG');
    demand(!TransferRate || (TransferRate >= leastRate && TransferRate <= highestRate), 'temBAD_TRANSFER_RATE');
    demand(!TickSize || (TickSize >= 3 && TickSize <= 16), 'temBAD_TICK_SIZE');

    // The transactions that remove a regular key or a signer list check the reverse case. A new
    // way to sign has to be considered in all three places, or an account could lose its last one.
    if (SetFlag === disableMaster) {
      demand(isMasterKey, 'tecNEED_MASTER_KEY');
      const hasOtherKey = account.RegularKey || view.find('SignerList', signerListKey(tx.Account));
      demand(hasOtherKey, 'tecNO_ALTERNATIVE_KEY');
    }
    for (const [set, clear, flag] of flagPairs) {
      if (has(flags, set)) account.Flags = withFlag(account.Flags, flag);
      if (has(flags, clear)) account.Flags = withFlag(account.Flags, flag, false);
    }
    // A missing number, or one that isn't in the map, gives 0, which contains no flag.
    account.Flags = withFlag(account.Flags, settings.get(SetFlag ?? 0) ?? 0);
    // An account that has given up freezing can't get it back.
    if (ClearFlag !== noFreeze) account.Flags = withFlag(account.Flags, settings.get(ClearFlag ?? 0) ?? 0, false);

    if (SetFlag === accountTxnID) account.AccountTxnID = '0'.repeat(64);
    if (ClearFlag === accountTxnID) account.AccountTxnID = undefined;
    if (SetFlag === nftokenMinter) account.NFTokenMinter = tx.NFTokenMinter;
    if (ClearFlag === nftokenMinter) account.NFTokenMinter = undefined;
    // The lowest rate means that there is no fee, so it deletes the field, as 0 does:
    // 1,000,000,000 is not stored, but 1,005,000,000 is.
    if (TransferRate !== undefined) account.TransferRate = TransferRate > leastRate ? TransferRate : undefined;
    for (const name of keptFields) {
      const value = tx[name];
      if (value !== undefined) Object.assign(account, { [name]: emptyHash.test(String(value)) ? undefined : value });
    }
  },
});
