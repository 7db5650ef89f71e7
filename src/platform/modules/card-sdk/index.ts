/**
 * The SDK of the card vendor. It talks to a card that is held to the phone, and asks people for the card's codes
 * itself. A browser can't reach a card, so simulated cards can take its place to try everything else.
 */
import { latePart } from '#/platform/late-parts';

export interface TangemCard {
  cardId: string;
  supportedCurves?: string[];
  wallets?: CardWallet[];
  /** The public key on cards that have a single wallet. */
  walletPublicKey?: string;
  settings?: {
    isHDWalletAllowed?: boolean;
    isSettingPasscodeAllowed?: boolean;
    isSettingAccessCodeAllowed?: boolean;
  };
  isPasscodeSet?: boolean;
  isAccessCodeSet?: boolean;
  isPin2Default?: boolean;
}

export interface CardWallet {
  publicKey: string;
  /** The keys by derivation path, on cards that derive keys. */
  derivedKeys?: unknown;
}

export interface CardSdk {
  startSession(options: { attestationMode?: string; defaultDerivationPaths?: string }): Promise<void>;
  /** Ends a command that still waits for its card. A command that the card has already begun is finished. */
  stopSession(): Promise<void>;
  getNFCStatus(): Promise<{ support: boolean; enabled: boolean }>;
  scanCard(options: { cardId?: string }): Promise<TangemCard>;
  createWallet(options: { cardId: string; curve: string }): Promise<{ wallet: CardWallet }>;
  purgeWallet(options: { cardId: string; walletPublicKey: string }): Promise<void>;
  sign(options: {
    cardId: string;
    walletPublicKey: string;
    hashes: string[];
    derivationPath?: string;
  }): Promise<{ signatures: string | string[] }>;
  setAccessCode(options: { cardId: string }): Promise<void>;
  setPasscode(options: { cardId: string }): Promise<void>;
  resetUserCodes(options: { cardId: string }): Promise<void>;
}

let loadReader: (() => Promise<typeof import('./reader')>) | undefined;

/** Turns on a card reader with simulated cards. */
export function simulateCards(): void {
  loadReader ??= latePart(() => import('./reader'));
}

async function reader() {
  if (!loadReader) throw new Error('This device has no card reader.');
  return (await loadReader()).reader;
}

/** On a phone it also emits the device event "NFCStateChange" with `enabled` when the reader is switched on or off. */
export const RNTangemSdk: CardSdk = {
  getNFCStatus: async () => ({ support: loadReader !== undefined, enabled: loadReader !== undefined }),
  startSession: async (options) => (await reader()).startSession(options),
  stopSession: async () => (await reader()).stopSession(),
  scanCard: async (options) => (await reader()).scanCard(options),
  createWallet: async (options) => (await reader()).createWallet(options),
  purgeWallet: async (options) => (await reader()).purgeWallet(options),
  sign: async (options) => (await reader()).sign(options),
  setAccessCode: async (options) => (await reader()).setAccessCode(options),
  setPasscode: async (options) => (await reader()).setPasscode(options),
  resetUserCodes: async (options) => (await reader()).resetUserCodes(options),
};
