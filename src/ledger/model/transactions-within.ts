/**
 * Transactions that others carry inside them: signed with the outer one, they do all that they would do alone.
 */
import { TransactionFactory } from './factory';
import type { BaseTransaction } from './transaction';

/** However deep they lie. */
export function transactionsWithin({ _tx: json }: Pick<BaseTransaction, '_tx'>): BaseTransaction[] {
  const found: BaseTransaction[] = [];
  const search = (value: unknown) => {
    if (typeof value !== 'object' || value === null) return;
    const { TransactionType } = value as Record<string, unknown>;
    if (value !== json && TransactionType) found.push(TransactionFactory.getTransaction({ ...value }));
    Object.values(value).forEach(search);
  };
  search(json);
  return found;
}
