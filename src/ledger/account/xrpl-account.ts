/**
 * An account in this library: its address, and the secrets and keys that are known.
 */
import { isValidClassicAddress } from '#/ledger/codec/address';
import { algorithmOf, deriveAddress, type Keypair, publicKeyOf } from '#/ledger/codec/keypairs';

/** What an account's keys were made from. */
export const SecretKinds = {
  Passphrase: 'passphrase',
  FamilySeed: 'familySeed',
  Mnemonic: 'mnemonic',
  Hex: 'hex',
  SecretNumbers: 'secretNumbers',
} as const;

type SecretKind = (typeof SecretKinds)[keyof typeof SecretKinds];

interface AccountOptions {
  address?: string;
  passphrase?: string;
  familySeed?: string;
  secretNumbers?: string[];
  mnemonic?: string;
  path?: string;
  keypair?: Partial<Keypair>;
  algorithm?: string;
}

export class XRPL_Account {
  accountType?: SecretKind;
  address?: string;
  secret: Pick<AccountOptions, 'familySeed' | 'mnemonic' | 'passphrase' | 'path' | 'secretNumbers'> = {};
  keypair: Partial<Keypair> & { algorithm?: string } = {};
  /** The account for which this key signs, as one of several signers. */
  _signAs?: string;

  constructor(options: AccountOptions = {}) {
    if (isValidClassicAddress(options.address)) this.address = options.address;
    this.takeSecret(options);
    this.takeKeypair(options);
    if (!this.address && this.keypair.publicKey) this.address = deriveAddress(this.keypair.publicKey);
  }

  signAs(address: string): this {
    if (!isValidClassicAddress(address)) {
      throw new Error('Invalid signAs address (should contain account address, rXXX...)');
    }
    this._signAs = address;
    return this;
  }

  toString(): string {
    return this.address ? `XPRL Account: ${this.address}` : 'XPRL Account';
  }

  /** If there are several secrets, the last one decides what kind of account it is. */
  private takeSecret({ passphrase, familySeed, secretNumbers, mnemonic, path }: AccountOptions): void {
    if (passphrase) {
      this.secret.passphrase = passphrase;
      this.accountType = SecretKinds.Passphrase;
    }
    if (familySeed) {
      this.secret.familySeed = familySeed;
      this.accountType = SecretKinds.FamilySeed;
      if (secretNumbers?.length) {
        this.secret.secretNumbers = secretNumbers;
        this.accountType = SecretKinds.SecretNumbers;
      }
    } else if (mnemonic) {
      this.secret.mnemonic = mnemonic;
      this.accountType = SecretKinds.Mnemonic;
      if (path) this.secret.path = path;
    }
  }

  private takeKeypair({ keypair, algorithm }: AccountOptions): void {
    const { privateKey, publicKey } = keypair ?? {};
    const key = privateKey?.length === 64 ? `00${privateKey}` : privateKey;
    if (publicKey) this.keypair.publicKey = publicKey;
    if (algorithm) this.keypair.algorithm = algorithm;
    if (!key) return;
    const keyAlgorithm = algorithmOf(key);
    // The form of the key decides the algorithm. With the wrong one, the key would belong to another account.
    if (algorithm === 'ed25519' && keyAlgorithm !== algorithm) throw new Error('The private key is not of ed25519.');
    this.accountType ??= SecretKinds.Hex;
    this.keypair.privateKey = key;
    this.keypair.publicKey ??= publicKeyOf(key);
    this.keypair.algorithm ??= keyAlgorithm;
  }
}
