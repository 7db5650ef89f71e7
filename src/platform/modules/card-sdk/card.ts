/**
 * One simulated card: the data on its chip, and what the chip can do. Others only get public keys and signatures from
 * it, never the private key.
 */
import { ed25519 } from '@noble/curves/ed25519.js';
import { secp256k1 } from '@noble/curves/secp256k1.js';
import { bytesToHex, hexToBytes, randomBytes } from '@noble/hashes/utils.js';
import { HDKey } from '@scure/bip32';
import type { CardWallet, TangemCard } from './index';

export type CodeKind = 'access code' | 'passcode';

interface Model {
  curves: string[];
  /** The card can derive more keys from its own key. */
  derivesKeys?: boolean;
  /**
   * The only kind of code that people can set. A card asks for an access code at every command. It doesn't ask for a
   * passcode when it is only read.
   */
  code?: CodeKind;
  isOld?: boolean;
  /** The card already has a wallet when people get it. */
  isUsed?: boolean;
}

/** The kinds of simulated cards. Real cards differ in the same ways. */
export const models = {
  'New card': { curves: ['secp256k1', 'ed25519'], derivesKeys: true, code: 'access code' },
  'Older card': { curves: ['secp256k1'], code: 'passcode', isOld: true, isUsed: true },
  'Small card': { curves: ['ed25519'], isUsed: true },
} satisfies Record<string, Model>;

export type ModelName = keyof typeof models;

interface Memory {
  cardId: string;
  model: ModelName;
  code?: string;
  wallet?: { curve: string; privateKey: string; chainCode: string };
}

const hex = (bytes: Uint8Array) => bytesToHex(bytes).toUpperCase();

export class SimulatedCard {
  readonly #memory: Memory;
  readonly #model: Model;

  private constructor(memory: Memory) {
    this.#memory = memory;
    this.#model = models[memory.model];
  }

  static make(model: ModelName): SimulatedCard {
    const card = new SimulatedCard({ cardId: hex(randomBytes(8)), model });
    const { isUsed, curves }: Model = models[model];
    if (isUsed) card.createWallet(curves[0] ?? '');
    return card;
  }

  /** Creates the card from the text that `save` has returned. */
  static restore(saved: string): SimulatedCard {
    return new SimulatedCard(JSON.parse(saved));
  }

  /** Returns all data of the card, including the private key. Only the drawer that stores the card may call it. */
  save(): string {
    return JSON.stringify(this.#memory);
  }

  get id(): string {
    return this.#memory.cardId;
  }

  get name(): ModelName {
    return this.#memory.model;
  }

  get isEmpty(): boolean {
    return !this.#memory.wallet;
  }

  /** Returns the kind of code that the card asks for first, or `undefined` if it needs none. */
  codeNeeded(isOnlyRead: boolean): CodeKind | undefined {
    const { code } = this.#model;
    return this.#memory.code === undefined || (code === 'passcode' && isOnlyRead) ? undefined : code;
  }

  accepts(code: string): boolean {
    return code === this.#memory.code;
  }

  setCode(kind: CodeKind, code: string): void {
    if (kind !== this.#model.code) throw new Error(`This card takes no ${kind}.`);
    this.#memory.code = code;
  }

  resetCodes(): void {
    this.#memory.code = undefined;
  }

  /** Describes the card. The derived key is only included when `path` is given. */
  read(path?: string): TangemCard {
    const { code, isOld, derivesKeys, curves } = this.#model;
    const hasCode = this.#memory.code !== undefined;
    return {
      cardId: this.id,
      supportedCurves: curves,
      wallets: this.isEmpty ? [] : [this.#describeWallet(path)],
      settings: {
        isHDWalletAllowed: derivesKeys ?? false,
        isSettingPasscodeAllowed: code === 'passcode',
        isSettingAccessCodeAllowed: code === 'access code',
      },
      ...(isOld
        ? { isPin2Default: !hasCode }
        : { isPasscodeSet: hasCode && code === 'passcode', isAccessCodeSet: hasCode && code === 'access code' }),
    };
  }

  createWallet(curve: string, path?: string): CardWallet {
    if (!this.isEmpty) throw new Error('The card holds a wallet already.');
    if (!this.#model.curves.includes(curve)) throw new Error(`The card has no curve ${curve}.`);
    const { utils } = curve === 'ed25519' ? ed25519 : secp256k1;
    this.#memory.wallet = { curve, privateKey: hex(utils.randomSecretKey()), chainCode: hex(randomBytes(32)) };
    return this.#describeWallet(path);
  }

  purgeWallet(publicKey: string): void {
    this.#walletOf(publicKey);
    this.#memory.wallet = undefined;
  }

  /**
   * Returns one signature of 64 bytes for each hash, in hexadecimal. An old card only returns the first one, without a
   * list.
   */
  sign(publicKey: string, hashes: string[], path?: string): string | string[] {
    const { curve, privateKey } = this.#walletOf(publicKey);
    const key = path ? this.#derive(path).privateKey : hexToBytes(privateKey);
    if (!key) throw new Error('The card has no such key.');
    const signatures = hashes.map((hash) => {
      const bytes = hexToBytes(hash);
      if (curve === 'ed25519') return hex(ed25519.sign(bytes, key));
      if (bytes.length !== 32) throw new Error('The card signs hashes of 32 bytes.');
      // Real chips return either of the two valid signatures.
      return hex(secp256k1.sign(bytes, key, { prehash: false, lowS: false }));
    });
    return this.#model.isOld && signatures[0] ? signatures[0] : signatures;
  }

  #describeWallet(path?: string): CardWallet {
    const { curve } = this.#wallet;
    if (!path || !this.#model.derivesKeys || curve !== 'secp256k1') return { publicKey: this.#publicKey };
    const { publicKey, chainCode } = this.#derive(path);
    const derived = publicKey && chainCode && { publicKey: hex(publicKey), chainCode: hex(chainCode) };
    return { publicKey: this.#publicKey, derivedKeys: { [JSON.stringify({ rawPath: path })]: derived } };
  }

  get #wallet() {
    const { wallet } = this.#memory;
    if (!wallet) throw new Error('The card holds no wallet.');
    return wallet;
  }

  get #publicKey(): string {
    const { curve, privateKey } = this.#wallet;
    const key = hexToBytes(privateKey);
    return hex(curve === 'ed25519' ? ed25519.getPublicKey(key) : secp256k1.getPublicKey(key, !this.#model.isOld));
  }

  #walletOf(publicKey: string) {
    if (publicKey.toUpperCase() !== this.#publicKey) throw new Error('The card has no such wallet.');
    return this.#wallet;
  }

  #derive(path: string): HDKey {
    const { curve, privateKey, chainCode } = this.#wallet;
    if (!this.#model.derivesKeys || curve !== 'secp256k1') throw new Error('The card derives no keys.');
    return new HDKey({ privateKey: hexToBytes(privateKey), chainCode: hexToBytes(chainCode) }).derive(path);
  }
}
