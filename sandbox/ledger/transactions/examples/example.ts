/**
 * For tests: an example of a transaction, with the effects that it must have.
 */
import { accounts, type KnownAccount } from '../../../fixtures/accounts';
import type { Ledger } from '../../ledger';
import type { Draft } from '../../signer';

interface Expected {
  /** The expected changes of balances, without the sender's fee. */
  moves?: string[];
  entries?: string[];
  /** The expected members of the sender's account. */
  account?: object;
}

/** Prepares the ledger and returns the transaction to send. */
type Prepare = (
  ledger: Ledger,
) => [sender: Required<Pick<KnownAccount, 'address' | 'seed'>>, draft: Omit<Draft, 'TransactionType'>];

export type Example = [type: string, what: string, prepare: Prepare, expected: Expected];

export const dollars = (value: string) => ({ currency: 'USD', issuer: accounts.bank.address, value });
