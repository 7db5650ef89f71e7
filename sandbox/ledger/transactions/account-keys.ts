/**
 * Transactions that change who may sign for an account.
 */
import { disown, own } from '../accounts';
import { accountFlags, has } from '../flags';
import { signerListKey } from '../keys';
import { demand } from '../results';
import { transactionType } from './transaction-type';

/**
 * Without `RegularKey`, the transaction removes the stored key, because the missing value is
 * assigned like any other.
 */
export const setRegularKey = transactionType({
  optional: ['RegularKey'],
  apply({ tx, view, account }) {
    demand(tx.RegularKey !== tx.Account, 'temBAD_REGKEY');
    // After a removal there must still be a way to sign: the master key, unless it is disabled, or
    // a signer list.
    const hasOtherKey =
      !has(account.Flags, accountFlags.disableMasterKey) || view.find('SignerList', signerListKey(tx.Account));
    demand(tx.RegularKey || hasOtherKey, 'tecNO_ALTERNATIVE_KEY');
    account.RegularKey = tx.RegularKey;
  },
});

const mostSigners = 32;
const countsAsOneEntry = 0x0001_0000;

export const signerListSet = transactionType({
  required: ['SignerQuorum'],
  optional: ['SignerEntries'],
  apply(context) {
    const { tx, view, account } = context;
    const { Account, SignerQuorum, SignerEntries = [] } = tx;
    const index = signerListKey(Account);
    const isThere = view.find('SignerList', index) !== undefined;

    // A quorum of 0 stands for deleting the list. An account whose master key is disabled then
    // needs a regular key.
    if (SignerQuorum === 0) {
      demand(SignerEntries.length === 0, 'temMALFORMED');
      const hasOtherKey = !has(account.Flags, accountFlags.disableMasterKey) || account.RegularKey;
      demand(hasOtherKey, 'tecNO_ALTERNATIVE_KEY');
      if (!isThere) return;
      view.delete(index);
      disown(view, Account);
      return;
    }

    const signers = new Set(SignerEntries.map(({ SignerEntry }) => SignerEntry.Account));
    const weight = SignerEntries.reduce((sum, { SignerEntry }) => sum + SignerEntry.SignerWeight, 0);
    demand(SignerEntries.length > 0 && SignerEntries.length <= mostSigners, 'temMALFORMED');
    // The set is smaller than the array if an account is named twice.
    demand(signers.size === SignerEntries.length && !signers.has(Account), 'temBAD_SIGNER');
    // If all signers together couldn't reach the quorum, the list would be useless. Weights of 1,
    // 1 and 2 allow a quorum of 4, but not of 5.
    demand(weight >= SignerQuorum, 'temBAD_QUORUM');
    // A new list overwrites the old one under the same key, so only the first one calls `own`. The
    // deletion above calls `disown` once in return.
    if (!isThere) own(context);
    view.set(index, {
      LedgerEntryType: 'SignerList',
      Flags: countsAsOneEntry,
      OwnerNode: '0',
      SignerEntries,
      SignerListID: 0,
      SignerQuorum,
    });
  },
});
