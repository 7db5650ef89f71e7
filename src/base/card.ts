/**
 * The bridge to the card SDK. A session is opened before a card is read and closed when the screen is done with it.
 */
import { DeviceEventEmitter, type EmitterSubscription, Platform } from 'react-native';
import { type Card, type CardSdk, type CardWallet, RNTangemSdk, simulateCards } from '#/platform/modules/card-sdk';
import { settings } from './settings';

export type { Card, CardWallet };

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

export const TangemSdk = {
  /** "NFCStateChange" tells whether the card reader is on. iPhones have no such event, and no subscription then. */
  addListener(
    event: 'NFCStateChange',
    handler: (state: { enabled: boolean }) => void,
  ): EmitterSubscription | undefined {
    return Platform.OS === 'android' ? DeviceEventEmitter.addListener(event, handler) : undefined;
  },

  startSession: (options: Options<'startSession'> = {}) => RNTangemSdk.startSession(options),
  stopSession: () => RNTangemSdk.stopSession(),
  getNFCStatus: () => RNTangemSdk.getNFCStatus(),
  scanCard: (options: Options<'scanCard'> = {}) => RNTangemSdk.scanCard(options),
  createWallet: (options: Options<'createWallet'>) => RNTangemSdk.createWallet(options),
  purgeWallet: (options: Options<'purgeWallet'>) => RNTangemSdk.purgeWallet(options),

  /** Takes the derivation path as `hdPath` too. */
  sign({ hdPath, ...options }: Options<'sign'> & { hdPath?: string }) {
    return RNTangemSdk.sign(hdPath === undefined ? options : { ...options, derivationPath: hdPath });
  },

  setAccessCode: (options: Options<'setAccessCode'>) => RNTangemSdk.setAccessCode(options),
  setPasscode: (options: Options<'setPasscode'>) => RNTangemSdk.setPasscode(options),
  resetUserCodes: (options: Options<'resetUserCodes'>) => RNTangemSdk.resetUserCodes(options),
};
