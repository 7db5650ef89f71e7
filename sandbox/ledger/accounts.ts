/**
 * Accounts and their reserves.
 */
import { decimal } from './amounts';
import type { AccountRoot } from './entries';
import { accountFlags, has } from './flags';
import { accountKey } from './keys';
import type { NetworkRules } from './network-rules';
import { demand, type Result } from './results';
import type { Context } from './transactions/transaction-type';
import type { View } from './view';

export const findAccount = (view: View, address: string) => view.find('AccountRoot', accountKey(address));

export function createAccount({ view, network, ledgerIndex }: Context, address: string): void {
  const account: AccountRoot = {
    LedgerEntryType: 'AccountRoot',
    Account: address,
    Balance: '0',
    Flags: 0,
    OwnerCount: 0,
    // Starts at the ledger's index, so that no transaction of a deleted account with the same address is valid again.
    Sequence: ledgerIndex,
  };
  if (network.hasHooks) {
    const accounts = [...view.entries()].filter(([, entry]) => entry.LedgerEntryType === 'AccountRoot');
    account.AccountIndex = accounts.length.toString(16);
  }
  view.set(accountKey(address), account);
}

/** Returns drops. */
export function reserveOf({ baseReserve, ownerReserve }: NetworkRules, ownerCount: number) {
  return decimal(baseReserve).plus(decimal(ownerReserve).times(ownerCount));
}

/** Finds an account that may receive something. Fails with the ledger's result if there is none. */
export function findDestination({ view, tx }: Context, address: string): AccountRoot {
  const destination = findAccount(view, address);
  demand(destination, 'tecNO_DST');
  checkTag(destination, tx.DestinationTag);
  return destination;
}

function checkTag({ Flags }: AccountRoot, tag: number | undefined): void {
  demand(tag !== undefined || !has(Flags, accountFlags.requireDestinationTag), 'tecDST_TAG_NEEDED');
}

/** Adds a new entry to those that the sender owns. The sender must have its reserve. */
export function own(
  { account, balanceBefore, network }: Pick<Context, 'account' | 'balanceBefore' | 'network'>,
  count = 1,
  otherwise: Result = 'tecINSUFFICIENT_RESERVE',
): void {
  account.OwnerCount += count;
  demand(decimal(balanceBefore).gte(reserveOf(network, account.OwnerCount)), otherwise);
}

export function disown(view: View, address: string, count = 1): void {
  const account = findAccount(view, address);
  if (account) account.OwnerCount = Math.max(account.OwnerCount - count, 0);
}

/** `drops` may be negative. */
export function pay(account: AccountRoot, drops: string | number): void {
  account.Balance = decimal(account.Balance).plus(drops).toFixed();
}
