/**
 * Secret numbers: a family seed as eight rows of six digits, which people can write down. The first five digits of a
 * row stand for two bytes of the seed, and the sixth detects writing errors.
 */
import { randomBytes } from '@noble/hashes/utils.js';
import { encodeSeed } from '#/ledger/codec/address';
import { deriveAddress, deriveKeypair, type Keypair } from '#/ledger/codec/keypairs';

const rowCount = 8;

export const Utils = {
  /** Returns the sixth digit of a row. `position` is 0 to 7. */
  calculateChecksum: (position: number, value: number): number => (value * (position * 2 + 1)) % 9,

  checkChecksum(position: number, row: string): boolean {
    return Utils.calculateChecksum(position, Number(row.slice(0, 5))) === Number(row.slice(5));
  },
};

export class SecretNumbersAccount {
  private readonly rows: string[];
  private readonly seed: string;
  private readonly keypair: Keypair;

  /** Takes the rows, or 16 bytes to make rows from. */
  constructor(secret: string[] | string | Uint8Array = randomBytes(16)) {
    if (secret instanceof Uint8Array) this.rows = rowsOf(secret);
    else this.rows = typeof secret === 'string' ? secret.trim().split(/\s+/) : secret;
    this.seed = encodeSeed(entropyOf(this.rows), 'secp256k1');
    this.keypair = deriveKeypair(this.seed);
  }

  getSecret(): string[] {
    return [...this.rows];
  }

  getFamilySeed(): string {
    return this.seed;
  }

  getKeypair(): Keypair {
    return this.keypair;
  }

  getAddress(): string {
    return deriveAddress(this.keypair.publicKey);
  }
}

function rowsOf(entropy: Uint8Array): string[] {
  const view = new DataView(entropy.buffer, entropy.byteOffset);
  return Array.from({ length: rowCount }, (_, position) => {
    const value = view.getUint16(position * 2);
    return `${value}`.padStart(5, '0') + Utils.calculateChecksum(position, value);
  });
}

function entropyOf(rows: string[]): Uint8Array {
  if (rows.length !== rowCount) throw new Error('There must be eight rows of secret numbers.');
  const entropy = new DataView(new ArrayBuffer(16));
  rows.forEach((row, position) => {
    if (typeof row !== 'string' || !/^\d{6}$/.test(row)) throw new Error('A row has six digits.');
    if (!Utils.checkChecksum(position, row)) throw new Error('The last digit of a row is wrong.');
    const value = Number(row.slice(0, 5));
    // If the value were cut to two bytes, it would open another account.
    if (value > 0xffff) throw new Error('A row is out of range.');
    entropy.setUint16(position * 2, value);
  });
  return new Uint8Array(entropy.buffer);
}
