/**
 * For tests: sends transactions on a ledger with the known accounts, and compares balances.
 */
import { BigNumber } from '#/platform/decimal';
import { accounts, type KnownAccount } from '../../fixtures/accounts';
import type { Ledger } from '../ledger';
import { type Draft, signFor } from '../signer';

/** Closes a ledger. Its time is `seconds` after the last one. */
export const pass = (ledger: Ledger, seconds = 1) => ledger.close(ledger.last.closeTime + seconds);

/**
 * Submits a signed draft, closes the ledger and returns the stored transaction. The ledger closes
 * even if the result is a failure, because the check comes after pass.
 */
export function validate(ledger: Ledger, account: KnownAccount, draft: Draft) {
  const { hash, result } = ledger.submit(signFor(ledger, account.seed ?? '', draft));
  pass(ledger);
  const transaction = ledger.transactions.get(hash);
  if (result !== 'tesSUCCESS' || !transaction) throw new Error(`${draft.TransactionType}: ${result}`);
  return transaction;
}

/** Returns the sequence number with which new entries are named. */
export const send = (ledger: Ledger, account: KnownAccount, draft: Draft) =>
  validate(ledger, account, draft).tx.Sequence;

const names = new Map(Object.entries(accounts).map(([name, { address }]) => [address, name]));
export type Balances = Map<string, BigNumber>;

/**
 * Sums up under one key per name and currency, whoever the issuer is: 5 USD of one issuer and 3 of
 * another give "alice USD" 8. Addresses outside the known accounts share the name "undefined".
 */
export function add(balances: Balances, address: string, currency: string, value: BigNumber | string): void {
  const key = `${names.get(address)} ${currency}`;
  balances.set(key, (balances.get(key) ?? new BigNumber(0)).plus(value));
}

/** Issuers have negative balances. */
export function balancesIn({ entries }: Ledger): Balances {
  const balances: Balances = new Map();
  for (const entry of entries.values()) {
    if (entry.LedgerEntryType === 'AccountRoot') {
      // Balances are in drops, so 1500000 becomes 1.5. The key says XRP on each network, whatever
      // its native asset is.
      add(balances, entry.Account, 'XRP', new BigNumber(entry.Balance).shiftedBy(-6));
    }
    if (entry.LedgerEntryType !== 'RippleState') continue;
    const { currency, value } = entry.Balance;
    // The entry states the balance as the low account sees it. A value of 7 gives the low side +7
    // and the high side -7, so a token's balances add up to zero.
    add(balances, entry.LowLimit.issuer, currency, value);
    add(balances, entry.HighLimit.issuer, currency, new BigNumber(value).negated());
  }
  return balances;
}

/** Returns texts such as "alice -5 XRP". */
export function told(changes: Balances): string[] {
  // Rounding comes before the zero filter, so a change of 0.000000001 disappears. The split needs
  // names without spaces.
  return [...changes]
    .map(([key, change]) => [key.split(' '), change.decimalPlaces(8)] as const)
    .filter(([, change]) => !change.isZero())
    .map(([[name, currency], change]) => `${name} ${change.gt(0) ? '+' : ''}${change.toFixed()} ${currency}`)
    .sort();
}

/**
 * Goes through the keys of both sides and takes a missing one as zero, so a trust line that was
 * deleted with a balance of 10 shows up as -10.
 */
export function differenceOf(before: Balances, after: Balances): Balances {
  const keys = new Set([...before.keys(), ...after.keys()]);
  const zero = new BigNumber(0);
  return new Map([...keys].map((key) => [key, (after.get(key) ?? zero).minus(before.get(key) ?? zero)]));
}
