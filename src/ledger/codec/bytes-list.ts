/**
 * A growing row of bytes. Everything that is encoded together is written into one of them.
 */
import { bytesToHex, decodeHex } from './bytes';
import { Depth } from './depth';
import { encodeLength } from './length-prefix';

/** What takes bytes: a list, or a hash that is under way. */
export interface BytesSink {
  put(bytes: Uint8Array): unknown;
}

export class BytesList implements BytesSink {
  readonly depth = new Depth();
  private buffer = new Uint8Array(0);
  private view = new DataView(this.buffer.buffer);
  private length = 0;

  /** Appends a copy of the bytes. */
  put(bytes: Uint8Array): this {
    const start = this.extend(bytes.length);
    this.buffer.set(bytes, start);
    return this;
  }

  putByte(byte: number): void {
    const start = this.extend(1);
    this.buffer[start] = byte;
  }

  putHex(text: string): void {
    if (text.length % 2 !== 0) throw new Error('The text has half a byte.');
    const start = this.extend(text.length / 2);
    decodeHex(text, this.buffer, start);
  }

  putUint16(value: number): void {
    const start = this.extend(2);
    this.view.setUint16(start, value);
  }

  putUint32(value: number): void {
    const start = this.extend(4);
    this.view.setUint32(start, value);
  }

  putUint64(value: bigint): void {
    const start = this.extend(8);
    this.view.setBigUint64(start, value);
  }

  /** Appends what `write` puts, with its length in front. */
  putWithLength(write: () => void): void {
    const start = this.extend(1);
    write();
    const size = this.length - start - 1;
    const prefix = encodeLength(size);
    // Nearly all values are short: only the others have to move.
    if (prefix.length > 1) {
      this.extend(prefix.length - 1);
      this.buffer.copyWithin(start + prefix.length, start + 1, start + 1 + size);
    }
    this.buffer.set(prefix, start);
  }

  getLength(): number {
    return this.length;
  }

  toBytes(): Uint8Array {
    return this.buffer.slice(0, this.length);
  }

  toHex(): string {
    return bytesToHex(this.buffer.subarray(0, this.length));
  }

  toBytesSink(sink: BytesSink): void {
    sink.put(this.toBytes());
  }

  /** Makes room for more bytes and tells where it begins. */
  private extend(count: number): number {
    const start = this.length;
    this.length += count;
    if (this.length > this.buffer.length) {
      const larger = new Uint8Array(Math.max(this.length, this.buffer.length * 2, 1024));
      larger.set(this.buffer.subarray(0, start));
      this.buffer = larger;
      this.view = new DataView(larger.buffer);
    }
    return start;
  }
}
