/**
 * A list of bytes that grows.
 */
import { bytesToHex, joinBytes } from './bytes';

/** Anything that bytes can be written to: a list, or a hash that is being computed. */
export interface BytesSink {
  put(bytes: Uint8Array): unknown;
}

export class BytesList implements BytesSink {
  private readonly pieces: Uint8Array[] = [];

  /** Appends a copy of the bytes. */
  put(bytes: Uint8Array): this {
    this.pieces.push(bytes.slice());
    return this;
  }

  getLength(): number {
    return this.toBytes().length;
  }

  toBytes(): Uint8Array {
    return joinBytes(this.pieces);
  }

  toHex(): string {
    return bytesToHex(this.toBytes());
  }

  toBytesSink(sink: BytesSink): void {
    sink.put(this.toBytes());
  }
}
