/**
 * The exchange rate of an offer in the form that sorts order books: one byte for the power of ten, and seven for the
 * digits.
 */
import { BigNumber, parseDecimal } from '#/platform/decimal';
import { bytesToHex, hexToBytes } from './bytes';
import { UInt64 } from './types';

const digits = 16;
const exponentBias = 100;

export const quality = {
  /** Ignores the sign. */
  encode(text: string): Uint8Array {
    const value = parseDecimal(text);
    if (!value) throw new Error('The quality is no number.');
    const exponent = (value.e ?? 0) - digits + 1;
    const mantissa = value.abs().shiftedBy(-exponent);
    const first = exponent + exponentBias;
    if (!mantissa.isInteger() || first < 0 || first > 255) throw new Error('The quality is out of range.');
    return Uint8Array.of(first, ...UInt64.from(BigInt(mantissa.toFixed())).bytes.subarray(1));
  },

  /** Reads the last 8 bytes, so you can pass the whole index of an order book. */
  decode(hex: string): BigNumber {
    const [first, ...rest] = hexToBytes(hex.slice(-16));
    if (first === undefined || rest.length !== 7) throw new Error('A quality has 8 bytes.');
    return new BigNumber(bytesToHex(Uint8Array.from(rest)), 16).shiftedBy(first - exponentBias);
  },
};
