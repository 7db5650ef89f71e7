/**
 * Makes objects from the data of ledgers and sign requests, and finds the explanation and the checks for their type.
 */
import { term } from '#/base/foreign-text';
import { isRecord } from '#/base/unknown';
import { Explainer, type Explanation } from './explanation';
import { type Family, family, type Validation } from './family';
import type { Json } from './fields';
import { LedgerObjects } from './objects';
import type { BaseLedgerObject } from './objects/ledger-object';
import { SignMixin } from './sign';
import { BaseTransaction, FallbackTransaction } from './transaction';
import { GenuineTransactions, PseudoTransactions } from './transactions';
import type { PseudoTransactionTypes } from './types';

type TransactionClass = new (json: Json, metadata?: Json) => BaseTransaction;

/** A transaction that can be signed and submitted. */
export type SignableTransaction = InstanceType<ReturnType<typeof SignMixin<TransactionClass>>>;

const FallbackTransactionInfo: Explanation<FallbackTransaction> = {
  label: ({ TransactionType }) => term(TransactionType ?? ''),
  lines: ({ TransactionType }) => [TransactionType && `This is an ${term(TransactionType)} transaction`],
};

const fallback = family(FallbackTransaction, FallbackTransactionInfo);

function find<Item>(table: Record<string, Family<Item>>, type: unknown): Family<Item> | undefined {
  return typeof type === 'string' && Object.hasOwn(table, type) ? table[type] : undefined;
}

const everyFamily: Record<string, Family<BaseTransaction>> = { ...GenuineTransactions, ...PseudoTransactions };

const familyOf = ({ Type }: BaseTransaction) => find(everyFamily, Type) ?? fallback;

const signableClasses = new Map<TransactionClass, new (json: Json) => SignableTransaction>();

function signable({ model }: Family<BaseTransaction>) {
  const Signable = signableClasses.get(model) ?? SignMixin<TransactionClass>(model);
  signableClasses.set(model, Signable);
  return Signable;
}

export const TransactionFactory = {
  /** Makes a transaction to sign. It keeps the given JSON object itself, not a copy. */
  getTransaction(json: Json): SignableTransaction {
    if (!json?.TransactionType) throw new Error('getTransaction required TransactionType to be set in txJson!');
    return new (signable(find(GenuineTransactions, json.TransactionType) ?? fallback))(json);
  },

  /** Makes a request to sign that is no transaction. Its signature is returned to the requester. */
  getPseudoTransaction(json: Json, type: PseudoTransactionTypes): SignableTransaction {
    return new (signable(find(PseudoTransactions, type) ?? fallback))(json);
  },

  /** Makes a transaction that is in a ledger already. */
  fromLedger({ tx, meta }: { tx?: unknown; meta?: unknown }): BaseTransaction {
    if (!isRecord(tx) || !isRecord(meta)) {
      throw new Error('Provided item is not a valid Ledger transaction type!');
    }
    const { model } = find(GenuineTransactions, tx.TransactionType) ?? fallback;
    return new model(tx, meta);
  },
};

export const LedgerObjectFactory = {
  /** Returns `undefined` for entries that the app doesn't show. */
  fromLedger(entry: unknown): BaseLedgerObject | undefined {
    if (!isRecord(entry)) return undefined;
    const found = find(LedgerObjects, entry.LedgerEntryType);
    return found && new found.model(entry);
  },
};

export const ExplainerFactory = {
  /** `account` is the account that looks at the item. */
  fromInstance(item: BaseTransaction | BaseLedgerObject, account: { address: string }): Explainer {
    if (item instanceof BaseTransaction) return new Explainer(item, account, familyOf(item).explain);
    return new Explainer(item, account, LedgerObjects[item.Type].explain);
  },
};

export const ValidationFactory = {
  /** Most types have no checks. */
  fromTransaction(item: BaseTransaction): Validation<BaseTransaction> {
    return familyOf(item).validate ?? (async () => {});
  },
};
