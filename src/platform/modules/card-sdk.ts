/**
 * The card vendor's SDK: it talks with a card held to the phone, and asks the user for the card's codes itself.
 * A browser reaches no card, so this one says that there is no reader.
 */

export interface Card {
  cardId: string;
  supportedCurves?: string[];
  wallets?: CardWallet[];
  /** On cards that have a single wallet. */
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
  /** Keys by derivation path, on cards that derive keys. */
  derivedKeys?: unknown;
}

export interface CardSdk {
  startSession(options: { attestationMode?: string; defaultDerivationPaths?: string }): Promise<void>;
  stopSession(): Promise<void>;
  getNFCStatus(): Promise<{ support: boolean; enabled: boolean }>;
  scanCard(options: { cardId?: string }): Promise<Card>;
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

async function noReader(): Promise<never> {
  throw new Error('This device has no card reader.');
}

/** Also emits the device event "NFCStateChange" with `enabled` when the reader is switched on or off. */
export const RNTangemSdk: CardSdk = {
  startSession: noReader,
  stopSession: noReader,
  getNFCStatus: async () => ({ support: false, enabled: false }),
  scanCard: noReader,
  createWallet: noReader,
  purgeWallet: noReader,
  sign: noReader,
  setAccessCode: noReader,
  setPasscode: noReader,
  resetUserCodes: noReader,
};
