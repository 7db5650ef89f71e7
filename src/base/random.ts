/**
 * All random values come from here: ids, new secrets and keys.
 */
import { hexToBytes } from '@noble/hashes/utils.js';
import { CryptoModule } from '#/platform/modules/crypto';
import { HexEncoding } from './strings';

export function randomBytes(length: number): Uint8Array {
  return hexToBytes(CryptoModule.randomKeySync(length));
}

/** Returns a UUID of version 4. */
export function randomUUID(): string {
  const bytes = randomBytes(16);
  bytes[6] = ((bytes[6] ?? 0) & 0x0f) | 0x40;
  bytes[8] = ((bytes[8] ?? 0) & 0x3f) | 0x80;
  return HexEncoding.toHex(bytes).replace(/(.{8})(.{4})(.{4})(.{4})/, '$1-$2-$3-$4-');
}
