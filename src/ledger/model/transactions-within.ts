/**
 * Finds transactions that are contained in another one. When the outer one is signed, they have the same effect as if
 * each were signed alone.
 */
import { type SignableTransaction, TransactionFactory } from './factory';
import type { BaseTransaction } from './transaction';

/** Also finds those that are nested more deeply. */
export function transactionsWithin({ _tx: json, NamedEntries }: BaseTransaction): SignableTransaction[] {
  const found: SignableTransaction[] = [];
  const search = (value: unknown) => {
    if (typeof value !== 'object' || value === null) return;
    const { TransactionType } = value as Record<string, unknown>;
    if (value !== json && TransactionType) {
      const inner = TransactionFactory.getTransaction({ ...value });
      inner.NamedEntries = NamedEntries;
      found.push(inner);
    }
    Object.values(value).forEach(search);
  };
  search(json);
  return found;
}

/** Leaves out those of other accounts, which cost this one nothing. `signer` may sign for another account. */
export const ownTransactionsWithin = (transaction: BaseTransaction, signer: string): SignableTransaction[] =>
  transactionsWithin(transaction).filter(({ Account }) => [undefined, transaction.Account, signer].includes(Account));
