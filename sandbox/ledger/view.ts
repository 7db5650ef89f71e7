/**
 * A set of changes to a ledger that can be kept or dropped. A view can lie on top of another one; keeping it passes its
 * changes to the layer below.
 */
import type { Entry, EntryOf, EntryType } from './entries';

/** The layer below a view: another view, or the entries themselves. */
export interface State {
  get(index: string): Entry | undefined;
  entries(): Iterable<[index: string, entry: Entry]>;
  set(index: string, entry: Entry): unknown;
  delete(index: string): unknown;
}

export class View implements State {
  /** Copies of the changed entries. Deleted entries stay here in their last state. */
  private readonly copies = new Map<string, Entry>();
  private readonly deleted = new Set<string>();

  constructor(private readonly below: State) {}

  /** Returns a copy that the caller may change. The changes belong to this view. */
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

  /** The entries are read-only. */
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

  /** Lists the changed entries before and after. For a deleted entry, `after` is its last state. */
  *changes(): Iterable<{ index: string; before?: Entry; after: Entry; isDeleted: boolean }> {
    for (const [index, after] of this.copies) {
      yield { index, before: this.below.get(index), after, isDeleted: this.deleted.has(index) };
    }
  }

  keep(): void {
    for (const { index, after, isDeleted } of this.changes()) {
      // The layer below needs the last state of a deleted entry, too.
      this.below.set(index, after);
      if (isDeleted) this.below.delete(index);
    }
  }
}
