/**
 * The one source of randomness: for UUIDs, generated secrets and keys alike.
 */
import { hexToBytes } from '@noble/hashes/utils.js';
import { CryptoModule } from '#/platform/modules/crypto';
import { HexEncoding } from './strings';

export function randomBytes(length: number): Uint8Array {
  return hexToBytes(CryptoModule.randomKeySync(length));
}

/** A version 4 UUID. */
export function randomUUID(): string {
  const bytes = randomBytes(16);
  bytes[6] = ((bytes[6] ?? 0) & 0x0f) | 0x40;
  bytes[8] = ((bytes[8] ?? 0) & 0x3f) | 0x80;
  return HexEncoding.toHex(bytes).replace(/(.{8})(.{4})(.{4})(.{4})/, '$1-$2-$3-$4-');
}
