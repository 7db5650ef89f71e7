/**
 * Bytes as hexadecimal text and back, by tables.
 */
const hexOfByte = Array.from({ length: 256 }, (_, byte) => byte.toString(16).toUpperCase().padStart(2, '0'));

/** Value of each hexadecimal digit by its character code, -1 for all other characters. */
const digitOfCode = new Int8Array(128).fill(-1);
for (const digit of '0123456789abcdefABCDEF') digitOfCode[digit.charCodeAt(0)] = Number.parseInt(digit, 16);

const digitAt = (text: string, index: number) => digitOfCode[text.charCodeAt(index)] ?? -1;

export function bytesToHex(bytes: Uint8Array): string {
  let text = '';
  for (let index = 0; index < bytes.length; index++) text += hexOfByte[bytes[index] as number];
  return text;
}

/** Puts the bytes that a text spells into a larger array. */
export function decodeHex(text: string, target: Uint8Array, start: number): void {
  for (let index = 0; index < text.length; index += 2) {
    const byte = (digitAt(text, index) << 4) | digitAt(text, index + 1);
    if (byte < 0) throw new Error('The text is not hexadecimal.');
    target[start + index / 2] = byte;
  }
}

export function hexToBytes(text: string): Uint8Array {
  const bytes = new Uint8Array(Math.ceil(text.length / 2));
  decodeHex(text, bytes, 0);
  return bytes;
}

/** -1, 0 or 1, as the first byte that differs says. */
export function compareBytes(a: Uint8Array, b: Uint8Array): number {
  for (let index = 0; index < Math.min(a.length, b.length); index++) {
    const difference = (a[index] as number) - (b[index] as number);
    if (difference !== 0) return Math.sign(difference);
  }
  return Math.sign(a.length - b.length);
}

export const isZero = (bytes: Uint8Array): boolean => bytes.every((byte) => byte === 0);
