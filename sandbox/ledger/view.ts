/**
 * Changes to a ledger that may still be dropped. Views lie on each other; what is kept goes down a layer.
 */
import type { Entry, EntryOf, EntryType } from './entries';

/** What can lie under a view: another one, or the entries themselves. */
export interface State {
  get(index: string): Entry | undefined;
  entries(): Iterable<[index: string, entry: Entry]>;
  set(index: string, entry: Entry): unknown;
  delete(index: string): unknown;
}

export class View implements State {
  /** Copies that may be changed, and what was deleted, as it last was. */
  private readonly copies = new Map<string, Entry>();
  private readonly deleted = new Set<string>();

  constructor(private readonly below: State) {}

  /** May be changed: it is this view's own. */
  get(index: string): Entry | undefined {
    if (this.deleted.has(index)) return undefined;
    const copy = this.copies.get(index) ?? structuredClone(this.below.get(index));
    if (copy) this.copies.set(index, copy);
    return copy;
  }

  find<Type extends EntryType>(type: Type, index: string): EntryOf<Type> | undefined {
    const entry = this.get(index);
    return entry?.LedgerEntryType === type ? (entry as EntryOf<Type>) : undefined;
  }

  /** To look at only. */
  *entries(): Iterable<[string, Entry]> {
    for (const [index, entry] of this.below.entries()) {
      if (!this.deleted.has(index)) yield [index, this.copies.get(index) ?? entry];
    }
    for (const [index, entry] of this.copies) {
      if (!this.deleted.has(index) && !this.below.get(index)) yield [index, entry];
    }
  }

  set(index: string, entry: Entry): void {
    this.deleted.delete(index);
    this.copies.set(index, entry);
  }

  delete(index: string): void {
    this.get(index);
    this.deleted.add(index);
  }

  /** What was touched, before and after. Of what was deleted, the last state is kept too. */
  *changes(): Iterable<{ index: string; before?: Entry; after: Entry; isDeleted: boolean }> {
    for (const [index, after] of this.copies) {
      yield { index, before: this.below.get(index), after, isDeleted: this.deleted.has(index) };
    }
  }

  keep(): void {
    for (const { index, after, isDeleted } of this.changes()) {
      // The layer below may have to tell how an entry was when it was deleted.
      this.below.set(index, after);
      if (isDeleted) this.below.delete(index);
    }
  }
}
