/**
 * Converts 16 bytes to a family seed and back.
 */
import { encodeSeed } from '#/ledger/codec/address';
import { hexToBytes } from '#/ledger/codec/bytes';

export const seedCodec = {
  encodeHex: (hex: string): { secret_b58: string } => ({ secret_b58: encodeSeed(hexToBytes(hex), 'secp256k1') }),
};
