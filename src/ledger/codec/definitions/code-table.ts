/**
 * A table of names that are written as numbers: field types, transaction types, ledger entry types and results.
 */
import type { BinaryParser } from '#/ledger/codec/binary-parser';
import { bytesToNumber, numberToBytes } from '#/ledger/codec/bytes';
import type { BytesSink } from '#/ledger/codec/bytes-list';

/** One row of a table. */
export class Bytes {
  constructor(
    readonly name: string,
    readonly code: number,
    readonly width: number,
  ) {}

  toBytes(): Uint8Array {
    return numberToBytes(this.code, this.width);
  }

  toBytesSink(sink: BytesSink): void {
    sink.put(this.toBytes());
  }

  toJSON(): string {
    return this.name;
  }
}

export class BytesLookup {
  private readonly byName = new Map<unknown, Bytes>();
  private readonly byCode = new Map<number, Bytes>();

  constructor(
    table: Record<string, number>,
    readonly width: number,
  ) {
    // If two names share a code, both rows can be found by name, but the code leads to the one
    // that was added last.
    for (const [name, code] of Object.entries(table)) {
      const row = new Bytes(name, code, width);
      this.byName.set(name, row);
      this.byCode.set(code, row);
    }
  }

  from(value: unknown): Bytes | undefined {
    // A row passes through unchanged, even one from another table. Any other value is looked up as
    // a name, so a number gives `undefined` even if a row has that code.
    return value instanceof Bytes ? value : this.byName.get(value);
  }

  fromParser(parser: BinaryParser): Bytes | undefined {
    // The width decides how far the parser moves on, so it has to be the one that `toBytes`
    // writes.
    return this.byCode.get(bytesToNumber(parser.read(this.width)));
  }
}
