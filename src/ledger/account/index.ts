/**
 * Accounts, keys and signatures. The rest of the app uses the ledger's cryptography through this file only.
 */
import { BinaryCodec } from '#/ledger/codec';
import * as addressCodec from '#/ledger/codec/address';
import { builtInDefinitions } from '#/ledger/codec/definitions';
import * as keypairs from '#/ledger/codec/keypairs';
import { LedgerClient } from '#/platform/ledger-client';
import { derive } from './derive';
import { generate } from './generate';
import { rawSigning } from './raw-signing';
import { seedCodec } from './seed-codec';
import { sign } from './sign';
import { prefilledSignAndSubmit, signAndSubmit } from './submit';
import { utils } from './utils';
import { XRPL_Account } from './xrpl-account';

export type { RawSigningPrep, RawSigningResult } from './raw-signing';
export type { SignResult } from './sign';
export { SecretKinds, XRPL_Account } from './xrpl-account';

const { encode, decode, encodeForSigning, encodeForMultisigning, encodeForSigningClaim } = BinaryCodec;

export const AccountLib = {
  XRPL_Account,
  generate,
  derive,
  sign,
  signAndSubmit,
  prefilledSignAndSubmit,
  utils,
  rawSigning,
  XrplDefinitions: BinaryCodec.XrplDefinitions,
  binary: {
    encode,
    decode,
    encodeForSigning,
    encodeForMultisigning,
    encodeForSigningClaim,
    /** This is the JSON document, not a definitions object made from it. */
    DEFAULT_DEFINITIONS: builtInDefinitions,
  },
  nativeAsset: BinaryCodec.nativeAsset,
  LedgerClient,
  libraries: { addressCodec, keypairs, seedCodec, binaryCodec: BinaryCodec },
};
