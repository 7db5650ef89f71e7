/**
 * Accounts from the secrets that people hold.
 */
import { sha512 } from '@noble/hashes/sha2.js';
import { bytesToHex } from '#/ledger/codec/bytes';
import { algorithmOf, deriveAddress, deriveKeypair } from './keypairs';
import { bip32, seedOfMnemonic } from './mnemonic';
import { Account, Utils } from './secret-numbers';
import { seedCodec } from './seed-codec';
import { XRPL_Account } from './xrpl-account';

type PathPart = string | number;

export interface MnemonicOptions {
  passphrase?: string;
  accountPath?: PathPart;
  changePath?: PathPart;
  addressIndex?: PathPart;
}

export const derive = {
  mnemonic(words: string, options: MnemonicOptions = {}): XRPL_Account {
    const passphrase = options.passphrase || undefined;
    const path = pathOf(options);
    const { publicKey, privateKey } = bip32.fromSeed(seedOfMnemonic(words, passphrase)).derive(path);
    if (!publicKey || !privateKey) throw new Error('The mnemonic gives no key.');
    const keypair = { publicKey: bytesToHex(publicKey), privateKey: `00${bytesToHex(privateKey)}` };
    return new XRPL_Account({ address: deriveAddress(keypair.publicKey), mnemonic: words, passphrase, keypair, path });
  },

  familySeed(familySeed: string, options: { algorithm?: string } = {}): XRPL_Account {
    const keypair = deriveKeypair(familySeed, options);
    return new XRPL_Account({
      algorithm: algorithmOf(keypair.privateKey),
      address: deriveAddress(keypair.publicKey),
      familySeed,
      keypair,
    });
  },

  /** With `repair`, the last digit of each row is worked out anew. */
  secretNumbers(rows: string[] | string, repair = false): XRPL_Account {
    return accountOfNumbers(new Account(repair ? repaired(rows) : rows));
  },

  privatekey(privateKey: string): XRPL_Account {
    return new XRPL_Account({ keypair: { privateKey } });
  },

  passphrase(passphrase: string): XRPL_Account {
    const digest = bytesToHex(sha512(new TextEncoder().encode(passphrase)));
    const familySeed = seedCodec.encodeHex(digest.slice(0, 32)).secret_b58;
    const keypair = deriveKeypair(familySeed);
    return new XRPL_Account({ familySeed, address: deriveAddress(keypair.publicKey), passphrase, keypair });
  },
};

export function accountOfNumbers(account: Account): XRPL_Account {
  const keypair = account.getKeypair();
  return new XRPL_Account({
    algorithm: algorithmOf(keypair.privateKey),
    address: account.getAddress(),
    familySeed: account.getFamilySeed(),
    secretNumbers: account.getSecret(),
    keypair,
  });
}

function pathOf({ accountPath, changePath, addressIndex }: MnemonicOptions): string {
  const orZero = (part: PathPart | undefined, isNumber: boolean) =>
    part !== undefined && part !== '' && isNumber ? part : 0;
  const account = orZero(accountPath, startsWithInteger(accountPath));
  const change = orZero(changePath, startsWithInteger(changePath));
  const index = orZero(addressIndex, !Number.isNaN(Number(addressIndex)));
  return `m/44'/144'/${account}'/${change}/${index}`;
}

const startsWithInteger = (part: unknown) => !Number.isNaN(Number.parseInt(String(part), 10));

function repaired(rows: string[] | string): string[] | string {
  const list = typeof rows === 'string' ? rows.trim().split(/\s+/) : rows;
  if (!list.every((row) => /^.{5,6}$/.test(row))) return rows;
  return list.map((row, position) => {
    const digits = row.slice(0, 5);
    return digits + Utils.calculateChecksum(position, Number(digits));
  });
}
