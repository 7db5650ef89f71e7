/**
 * Connects the app to the card reader. Open a session before you read a card, and close it when the screen doesn't need
 * it any more.
 */
import { DeviceEventEmitter, type EmitterSubscription, Platform } from 'react-native';
import {
  type CardSdk,
  type CardWallet,
  RNTangemSdk,
  simulateCards,
  type TangemCard,
} from '#/platform/modules/card-sdk';
import { settings } from './settings';

export type { CardWallet, TangemCard };

if (settings.simulatedCard) simulateCards();

export const EncryptionMode = {
  None: 'None',
  Fast: 'Fast',
  Strong: 'Strong',
} as const;

export const EllipticCurve = {
  Secp256k1: 'secp256k1',
  Secp256r1: 'secp256r1',
  Ed25519: 'ed25519',
} as const;

export const LinkedTerminalStatus = {
  Current: 'current',
  Other: 'other',
  None: 'none',
} as const;

export const AttestationStatus = {
  Failed: 'failed',
  Warning: 'warning',
  Skipped: 'skipped',
  VerifiedOffline: 'verifiedOffline',
  Verified: 'verified',
} as const;

type Options<Name extends keyof CardSdk> = Parameters<CardSdk[Name]>[0];

/** Commands for which people must hold a card to the phone, or whose result is being returned. */
const asked = new Set<Promise<unknown>>();

export const isCardAsked = (): boolean => asked.size > 0;

export async function whenCardsAreFree(): Promise<void> {
  await Promise.allSettled(asked);
}

/** Counts everything that belongs to one command: `isCardAsked` returns `true` until `work` has ended. */
export async function askCard<Result>(work: () => Promise<Result>): Promise<Result> {
  const answer = work();
  asked.add(answer);
  try {
    return await answer;
  } finally {
    asked.delete(answer);
  }
}

export const TangemSdk = {
  /**
   * "NFCStateChange" tells when the card reader is turned on or off. iPhones don't have this event, so nothing is added
   * there.
   */
  addListener(
    event: 'NFCStateChange',
    handler: (state: { enabled: boolean }) => void,
  ): EmitterSubscription | undefined {
    return Platform.OS === 'android' ? DeviceEventEmitter.addListener(event, handler) : undefined;
  },

  startSession: (options: Options<'startSession'> = {}) => RNTangemSdk.startSession(options),
  stopSession: () => RNTangemSdk.stopSession(),
  getNFCStatus: () => RNTangemSdk.getNFCStatus(),
  scanCard: (options: Options<'scanCard'> = {}) => askCard(() => RNTangemSdk.scanCard(options)),
  createWallet: (options: Options<'createWallet'>) => askCard(() => RNTangemSdk.createWallet(options)),
  purgeWallet: (options: Options<'purgeWallet'>) => askCard(() => RNTangemSdk.purgeWallet(options)),

  /** The path may also be called `hdPath`. */
  sign({ hdPath, ...options }: Options<'sign'> & { hdPath?: string }) {
    return askCard(() => RNTangemSdk.sign(hdPath === undefined ? options : { ...options, derivationPath: hdPath }));
  },

  setAccessCode: (options: Options<'setAccessCode'>) => askCard(() => RNTangemSdk.setAccessCode(options)),
  setPasscode: (options: Options<'setPasscode'>) => askCard(() => RNTangemSdk.setPasscode(options)),
  resetUserCodes: (options: Options<'resetUserCodes'>) => askCard(() => RNTangemSdk.resetUserCodes(options)),
};
