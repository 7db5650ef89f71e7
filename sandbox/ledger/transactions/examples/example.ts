/**
 * For tests: what a transaction type is good for, on a ledger with the known accounts.
 */
import { accounts, type KnownAccount } from '../../../fixtures/accounts';
import type { Ledger } from '../../ledger';
import type { Draft } from '../../signer';

interface Expected {
  /** What changed hands, the sender's fee apart. */
  moves?: string[];
  entries?: string[];
  /** Of the sender's account. */
  account?: object;
}

/** Makes what has to be there before, and gives what is to be sent. */
type Prepare = (
  ledger: Ledger,
) => [sender: Required<Pick<KnownAccount, 'address' | 'seed'>>, draft: Omit<Draft, 'TransactionType'>];

export type Example = [type: string, what: string, prepare: Prepare, expected: Expected];

export const dollars = (value: string) => ({ currency: 'USD', issuer: accounts.bank.address, value });
