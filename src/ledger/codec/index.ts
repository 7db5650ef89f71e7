/**
 * The ledger's binary format: transactions and ledger objects as hexadecimal text, and what signatures cover.
 */
import { binaryToJSON, multiSigningData, serializeObject, signingClaimData, signingData } from './binary';
import { bytesToHex } from './bytes';
import {
  DEFAULT_DEFINITIONS,
  XrplDefinitionsBase as DefinitionsBase,
  TRANSACTION_TYPES,
  type XrplDefinitionsBase,
} from './definitions';
import { decodeLedgerData } from './ledger-hashes';
import { nativeAsset } from './native-asset';
import { quality } from './quality';
import { coreTypes, XrplDefinitions } from './types';

export type { DefinitionsDocument } from './definitions';
export type { XrplDefinitionsBase };

function checkObject(value: unknown): asserts value is Record<string, unknown> {
  if (typeof value !== 'object' || value === null) throw new Error('');
}

function checkText(value: unknown): asserts value is string {
  if (typeof value !== 'string') throw new Error('');
}

export const BinaryCodec = {
  encode(object: unknown, definitions?: XrplDefinitionsBase): string {
    checkObject(object);
    return bytesToHex(serializeObject(object, { definitions }));
  },

  decode(binary: unknown, definitions?: XrplDefinitionsBase): Record<string, unknown> {
    if (typeof binary !== 'string') throw new Error('binary must be a hex string');
    return binaryToJSON(binary, definitions);
  },

  encodeForSigning(object: unknown, definitions?: XrplDefinitionsBase): string {
    checkObject(object);
    return bytesToHex(signingData(object, undefined, { definitions }));
  },

  encodeForSigningClaim(claim: unknown): string {
    checkObject(claim);
    return bytesToHex(signingClaimData({ channel: claim.channel, amount: claim.amount }));
  },

  encodeForMultisigning(object: unknown, signer: string, definitions?: XrplDefinitionsBase): string {
    checkObject(object);
    if (object.SigningPubKey !== '') throw new Error('');
    return bytesToHex(multiSigningData(object, signer, { definitions }));
  },

  encodeQuality(value: unknown): string {
    checkText(value);
    return bytesToHex(quality.encode(value));
  },

  decodeQuality(hex: unknown): string {
    checkText(hex);
    return quality.decode(hex).toString();
  },

  decodeLedgerData,
  TRANSACTION_TYPES,
  XrplDefinitions,
  XrplDefinitionsBase: DefinitionsBase,
  DEFAULT_DEFINITIONS,
  coreTypes,
  nativeAsset,
};
