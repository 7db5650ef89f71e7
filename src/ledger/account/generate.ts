/**
 * Makes new accounts from random secrets.
 */
import { deriveKeypair, generateSeed } from '#/ledger/codec/keypairs';
import { accountOfNumbers, derive, type MnemonicOptions } from './derive';
import { newMnemonic } from './mnemonic';
import { SecretNumbersAccount } from './secret-numbers';
import { XRPL_Account } from './xrpl-account';

export const generate = {
  mnemonic(options: MnemonicOptions & { strength?: number } = {}): XRPL_Account {
    // The same options also carry the passphrase and the path. Without a strength, newMnemonic
    // uses 256 bits, which are 24 words.
    return derive.mnemonic(newMnemonic(options.strength), options);
  },

  /** Writes the algorithm that was used back to `options`. */
  familySeed(options: { algorithm?: string; entropy?: Uint8Array } = {}): XRPL_Account {
    // Anything but the exact text "ed25519", a missing value included, selects secp256k1.
    const algorithm = options.algorithm === 'ed25519' ? 'ed25519' : 'secp256k1';
    options.algorithm = algorithm;
    const familySeed = generateSeed({ entropy: options.entropy, algorithm });
    return new XRPL_Account({ familySeed, keypair: deriveKeypair(familySeed) });
  },

  secretNumbers(): XRPL_Account {
    // Without an argument, the constructor draws 16 random bytes and makes the rows from them.
    return accountOfNumbers(new SecretNumbersAccount());
  },
};
