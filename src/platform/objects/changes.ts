/**
 * Records what a write changes, so that it can be undone.
 */
import type { Row } from './row';

export class Changes {
  /** The values that each row had before, or `undefined` for a new row. */
  private readonly former = new Map<Row, Row['values'] | undefined>();

  /** Call it for each new row. */
  addNew(row: Row): void {
    this.former.set(row, undefined);
  }

  /** Call it before you change or delete a row. */
  keepFormer(row: Row): void {
    if (!this.former.has(row)) this.former.set(row, row.values);
  }

  /** Leaves out rows that were made and deleted in the same write. */
  rows(): Row[] {
    return [...this.former].flatMap(([row, values]) => (row.isValid || values ? row : []));
  }

  undo(): void {
    const deleted: Row[] = [];
    for (const [row, values] of this.former) {
      if (!values) {
        row.table.remove(row);
        continue;
      }
      row.values = values;
      if (!row.isValid) deleted.push(row);
    }
    // Keys may have changed even if no row was deleted.
    for (const table of new Set([...this.former.keys()].map(({ table }) => table))) {
      table.restore(deleted.filter((row) => row.table === table));
    }
  }
}
