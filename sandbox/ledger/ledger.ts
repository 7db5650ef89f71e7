/**
 * The ledger of one network: its entries, the waiting transactions, and all ledgers since the start.
 */
import { isDeepStrictEqual } from 'node:util';
import { bytesToHex, hexToBytes, numberToBytes } from '#/ledger/codec/bytes';
import { sha512Half } from '#/ledger/codec/hashes';
import { EncodeCTID } from '#/ledger/model/identifiers';
import { findAccount } from './accounts';
import { type Applied, apply } from './apply';
import type { Entry } from './entries';
import { accountKey, amendmentsKey } from './keys';
import { type AffectedNodes, accountsIn, affectedNodes } from './metadata';
import type { NetworkRules } from './network-rules';
import type { Result } from './results';
import { readTransaction, type SignedTransaction } from './signed-transaction';
import { View } from './view';

const totalCoins = 10n ** 17n;
/** The number of closed ledgers whose entries are still known. */
const statesKept = 50;

export interface Metadata extends Record<string, unknown> {
  AffectedNodes: AffectedNodes;
  TransactionIndex: number;
  TransactionResult: Result;
}

export interface ValidatedTransaction extends SignedTransaction {
  ledger: ClosedLedger;
  ctid: string;
  meta: Metadata;
  /** All accounts that it affects. */
  accounts: Set<string>;
}

export interface ClosedLedger {
  index: number;
  hash: string;
  parentHash: string;
  /** Seconds since 2000. */
  closeTime: number;
  /** All drops that exist. Fees are destroyed. */
  totalCoins: bigint;
  transactions: ValidatedTransaction[];
}

export class Ledger {
  /** All entries of the last closed ledger. */
  readonly entries = new Map<string, Entry>();
  readonly closed: [ClosedLedger, ...ClosedLedger[]];
  readonly transactions = new Map<string, ValidatedTransaction>();
  /** All entries of earlier ledgers. The key is the ledger's index. */
  private readonly earlier = new Map<number, Map<string, Entry>>();
  private waiting: SignedTransaction[] = [];
  /** The entries with the changes of all waiting transactions. */
  open = new View(this.entries);

  constructor(
    readonly network: NetworkRules,
    closeTime: number,
  ) {
    const parentHash = '0'.repeat(64);
    this.closed = [{ index: network.firstLedger, hash: '', parentHash, closeTime, totalCoins, transactions: [] }];
    this.last.hash = hashOf(this.last);
    this.entries.set(amendmentsKey, { LedgerEntryType: 'Amendments', Flags: 0, Amendments: amendmentsOf(network) });
  }

  get last(): ClosedLedger {
    return this.closed.at(-1) ?? this.closed[0];
  }

  /** Returns the entries of a closed ledger, if they are still known. */
  stateOf(index: number): Map<string, Entry> | undefined {
    return index === this.last.index ? this.entries : this.earlier.get(index);
  }

  /** Makes the first account, which gets all drops. */
  found(address: string): void {
    this.entries.set(accountKey(address), {
      LedgerEntryType: 'AccountRoot',
      Account: address,
      Balance: String(totalCoins),
      Flags: 0,
      OwnerCount: 0,
      Sequence: 1,
    });
  }

  /**
   * Adds a transaction to the next ledger if it can succeed there or at least pay its fee. With `failHard`, it is only
   * added if it succeeds. The result is preliminary. A transaction that is submitted twice fails the second time,
   * because its sequence number is used up.
   */
  submit(blob: unknown, { isLost = false, failHard = false } = {}): SignedTransaction & { result: Result } {
    const transaction = readTransaction(blob, this.network);
    const { result, view } = this.apply(this.open, transaction);
    const isForgotten = isLost || (failHard && result !== 'tesSUCCESS');
    if (view && !isForgotten) {
      view.keep();
      this.waiting.push(transaction);
    }
    return { ...transaction, result };
  }

  /** Returns the sequence number for the account's next transaction, after those that wait. */
  nextSequence(account: string): number {
    return findAccount(this.open, account)?.Sequence ?? 0;
  }

  close(closeTime: number): ClosedLedger {
    const { index, hash, closeTime: lastTime, totalCoins } = this.last;
    const ledger: ClosedLedger = {
      index: index + 1,
      hash: '',
      parentHash: hash,
      closeTime: Math.max(closeTime, lastTime + 1),
      totalCoins,
      transactions: [],
    };
    this.earlier.set(index, new Map(this.entries));
    this.earlier.delete(index - statesKept);
    for (const transaction of this.waiting) this.include(transaction, ledger);
    ledger.hash = hashOf(ledger);
    this.closed.push(ledger);
    this.waiting = [];
    this.open = new View(this.entries);
    return ledger;
  }

  private apply(state: View | Map<string, Entry>, transaction: SignedTransaction): Applied {
    const { index, closeTime } = this.last;
    return apply(state, transaction, { network: this.network, ledgerIndex: index + 1, now: closeTime });
  }

  private include(transaction: SignedTransaction, ledger: ClosedLedger): void {
    const { result, view, outcome, hookExecutions } = this.apply(this.entries, transaction);
    if (!view) return;
    const TransactionIndex = ledger.transactions.length;
    const { delivered } = outcome;
    const AffectedNodes = affectedNodes(view, { hash: transaction.hash, ledgerIndex: ledger.index });
    const meta: Metadata = {
      AffectedNodes,
      ...(delivered && !isDeepStrictEqual(delivered, transaction.tx.Amount) && { DeliveredAmount: delivered }),
      ...(hookExecutions.length > 0 && { HookExecutions: hookExecutions }),
      TransactionIndex,
      TransactionResult: result,
      ...(delivered && { delivered_amount: delivered }),
      ...outcome.identifiers,
    };
    view.keep();
    const validated = {
      ...transaction,
      meta,
      ledger,
      ctid: EncodeCTID(ledger.index, TransactionIndex, this.network.id),
      accounts: accountsIn(transaction.tx, AffectedNodes),
    };
    ledger.transactions.push(validated);
    ledger.totalCoins -= BigInt(transaction.tx.Fee);
    this.transactions.set(transaction.hash, validated);
  }
}

/** A unique hash for the ledger. Unlike on public networks, it doesn't depend on the entries. */
function hashOf({ index, parentHash, closeTime, transactions }: ClosedLedger): string {
  const parts = [parentHash, ...transactions.map(({ hash }) => hash)].map(hexToBytes);
  return bytesToHex(sha512Half(numberToBytes(index, 4), numberToBytes(closeTime, 4), ...parts));
}

/** The id of an amendment is the hash of its name. */
function amendmentsOf({ hasHooks }: NetworkRules): string[] {
  const names = hasHooks ? ['Hooks', 'URIToken'] : ['Checks', 'NonFungibleTokensV1_1'];
  return names.map((name) => bytesToHex(sha512Half(new TextEncoder().encode(name))));
}
