/**
 * What a write has changed, and the way back.
 */
import type { Row } from './row';

export class Changes {
  /** The values that rows had before; none for new ones. */
  private readonly former = new Map<Row, Row['values'] | undefined>();

  /** To be called for a new row. */
  addNew(row: Row): void {
    this.former.set(row, undefined);
  }

  /** To be called before a row changes or goes. */
  keepFormer(row: Row): void {
    if (!this.former.has(row)) this.former.set(row, row.values);
  }

  /** Without those that came and went. */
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
    // Also where none was deleted: keys may have changed.
    for (const table of new Set([...this.former.keys()].map(({ table }) => table))) {
      table.restore(deleted.filter((row) => row.table === table));
    }
  }
}
