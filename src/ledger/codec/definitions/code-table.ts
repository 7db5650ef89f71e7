/**
 * Names that have a number in binary form: types, transaction types, ledger entry types and results.
 */
import type { BinaryParser } from '#/ledger/codec/binary-parser';
import type { BytesSink } from '#/ledger/codec/bytes-list';

/** One row of a table. */
export class Bytes {
  constructor(
    readonly name: string,
    readonly code: number,
    readonly width: number,
  ) {}

  /** The code in big-endian order, negative ones as their two's complement. */
  toBytes(): Uint8Array {
    return Uint8Array.from({ length: this.width }, (_, index) => this.code >> (8 * (this.width - 1 - index)));
  }

  toBytesSink(sink: BytesSink): void {
    sink.put(this.toBytes());
  }

  toJSON(): string {
    return this.name;
  }
}

export class BytesLookup {
  private readonly byName = new Map<string, Bytes>();
  private readonly byCode = new Map<number, Bytes>();

  constructor(
    table: Record<string, number>,
    readonly width: number,
  ) {
    for (const [name, code] of Object.entries(table)) {
      const row = new Bytes(name, code, width);
      this.byName.set(name, row);
      this.byCode.set(code, row);
    }
  }

  from(value: unknown): Bytes | undefined {
    return value instanceof Bytes ? value : this.byName.get(value as string);
  }

  fromParser(parser: BinaryParser): Bytes | undefined {
    return this.byCode.get(parser.readUint(this.width));
  }
}
