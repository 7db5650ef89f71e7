/**
 * The rate of an offer, as order books are sorted by it: a power of ten and seven bytes of digits.
 */
import { BigNumber } from '#/platform/decimal';
import { bytesToHex, hexToBytes } from './bytes';
import { UInt64 } from './types';

const digits = 16;
const exponentBias = 100;

export const quality = {
  /** The sign is not kept. */
  encode(text: string): Uint8Array {
    const value = new BigNumber(text);
    if (!value.isFinite()) throw new Error('The quality is no number.');
    const exponent = (value.e ?? 0) - digits + 1;
    const mantissa = value.abs().shiftedBy(-exponent);
    const biased = exponent + exponentBias;
    if (!mantissa.isInteger() || biased < 0 || biased > 255) throw new Error('The quality is out of range.');
    const bytes = UInt64.from(BigInt(mantissa.toFixed())).bytes.slice();
    bytes[0] = biased;
    return bytes;
  },

  /** Takes the last 8 bytes, so that the index of an order book can be given whole. */
  decode(hex: string): BigNumber {
    const bytes = hexToBytes(hex.slice(-16));
    if (bytes.length !== 8) throw new Error('A quality has 8 bytes.');
    return new BigNumber(bytesToHex(bytes.subarray(1)), 16).shiftedBy((bytes[0] ?? 0) - exponentBias);
  },
};
