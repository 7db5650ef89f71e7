/**
 * Finds the account that belongs to a secret, for each kind of secret that people may have.
 */
import { sha512 } from '@noble/hashes/sha2.js';
import { bytesToHex } from '#/ledger/codec/bytes';
import { deriveKeypair } from '#/ledger/codec/keypairs';
import { bip32, seedOfMnemonic } from './mnemonic';
import { SecretNumbersAccount, Utils } from './secret-numbers';
import { seedCodec } from './seed-codec';
import { XRPL_Account } from './xrpl-account';

/**
 * Text is allowed because path parts may come from typed input; pathOf decides what ends up in the
 * path.
 */
type PathPart = string | number;

export interface MnemonicOptions {
  passphrase?: string;
  accountPath?: PathPart;
  changePath?: PathPart;
  addressIndex?: PathPart;
}

export const derive = {
  mnemonic(words: string, options: MnemonicOptions = {}): XRPL_Account {
    // An empty passphrase becomes undefined, so the seed uses its default and the account records
    // no passphrase.
    const passphrase = options.passphrase || undefined;
    const path = pathOf(options);
    const { publicKey, privateKey } = bip32.fromSeed(seedOfMnemonic(words, passphrase)).derive(path);
    if (!publicKey || !privateKey) throw new Error('The mnemonic gives no key.');
    // The 32-byte private key gets a leading zero byte, which makes it 66 hex digits, as long as
    // the compressed public key.
    const keypair = { publicKey: bytesToHex(publicKey), privateKey: `00${bytesToHex(privateKey)}` };
    return new XRPL_Account({ mnemonic: words, passphrase, keypair, path });
  },

  familySeed(familySeed: string, options: { algorithm?: string } = {}): XRPL_Account {
    return new XRPL_Account({ familySeed, keypair: deriveKeypair(familySeed, options) });
  },

  /** `repair` recalculates the last digit of each row. */
  secretNumbers(rows: string[] | string, repair = false): XRPL_Account {
    return accountOfNumbers(new SecretNumbersAccount(repair ? repaired(rows) : rows));
  },

  privatekey(privateKey: string): XRPL_Account {
    // Only an empty key is refused here. The account receives a keypair without a public key.
    if (!privateKey) throw new Error('There is no private key.');
    return new XRPL_Account({ keypair: { privateKey } });
  },

  passphrase(passphrase: string): XRPL_Account {
    const digest = bytesToHex(sha512(new TextEncoder().encode(passphrase)));
    // The first 32 hex digits are 16 bytes, the size of a family seed. The same passphrase
    // therefore gives the same account each time.
    const familySeed = seedCodec.encodeHex(digest.slice(0, 32)).secret_b58;
    return new XRPL_Account({ familySeed, passphrase, keypair: deriveKeypair(familySeed) });
  },
};

/**
 * Shared by derive and generate, so that typed and random secret numbers give accounts with the
 * same members.
 */
export function accountOfNumbers(account: SecretNumbersAccount): XRPL_Account {
  return new XRPL_Account({
    familySeed: account.getFamilySeed(),
    secretNumbers: account.getSecret(),
    keypair: account.getKeypair(),
  });
}

/**
 * A part of the path that isn't a number counts as 0. Anything after a number stays there, and the derivation refuses
 * it.
 */
function pathOf({ accountPath, changePath, addressIndex }: MnemonicOptions): string {
  // parseInt looks at the leading digits only: "5x" counts as a number and stays whole, while
  // undefined gives NaN and becomes 0.
  const startsWithNumber = (part?: PathPart) => !Number.isNaN(Number.parseInt(String(part), 10));
  const account = startsWithNumber(accountPath) ? accountPath : 0;
  const change = startsWithNumber(changePath) ? changePath : 0;
  // The index must be a number as a whole, so "3x" becomes 0 here, though it would stay in the
  // other two parts.
  const index = startsWithNumber(addressIndex) && !Number.isNaN(Number(addressIndex)) ? addressIndex : 0;
  return `m/44'/144'/${account}'/${change}/${index}`;
}

function repaired(rows: string[] | string): string[] | string {
  const list = typeof rows === 'string' ? rows.trim().split(/\s+/) : rows.map(String);
  // With a row of any other length, nothing is repaired, and the constructor of
  // SecretNumbersAccount then refuses the rows.
  if (!list.every(({ length }) => length === 5 || length === 6)) return rows;
  return list.map((row, position) => {
    const digits = row.slice(0, 5);
    // For position 1 and digits 00010 the check digit is 10 * 3 % 9 = 3, which gives 000103.
    // Digits that aren't numeric give NaN, which the constructor refuses.
    return digits + Utils.calculateChecksum(position, Number(digits));
  });
}
