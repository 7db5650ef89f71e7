/**
 * The length of a value of variable size. It is written before the value and takes one to three bytes.
 */
import { ValueError } from './value-error';

const longest = 918_744;

export function encodeLength(length: number): Uint8Array {
  if (length <= 192) return Uint8Array.of(length);
  if (length <= 12_480) {
    const rest = length - 193;
    return Uint8Array.of(193 + (rest >> 8), rest & 0xff);
  }
  if (length > longest) throw new Error('Overflow error');
  const rest = length - 12_481;
  return Uint8Array.of(241 + (rest >> 16), (rest >> 8) & 0xff, rest & 0xff);
}

export function readLength(readByte: () => number): number {
  const first = readByte();
  if (first <= 192) return first;
  if (first <= 240) return 193 + (first - 193) * 256 + readByte();
  if (first === 255) throw new ValueError('The length is invalid.');
  return 12_481 + (first - 241) * 65_536 + readByte() * 256 + readByte();
}
