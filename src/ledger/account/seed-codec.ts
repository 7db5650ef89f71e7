/**
 * Sixteen bytes as a family seed.
 */
import { encodeSeed } from '#/ledger/codec/address';
import { hexToBytes } from '#/ledger/codec/bytes';

export const seedCodec = {
  encodeHex: (hex: string): { secret_b58: string } => ({ secret_b58: encodeSeed(hexToBytes(hex), 'secp256k1') }),
};
