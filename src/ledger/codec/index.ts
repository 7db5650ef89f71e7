/**
 * The ledger's binary format: transactions and ledger objects as hexadecimal text, the bytes that signatures cover, and
 * the modules that these are built from.
 */
import { binaryToJSON, multiSigningData, serializeObject, signingClaimData, signingData } from './binary';
import { bytesToHex } from './bytes';
import { DEFAULT_DEFINITIONS, TRANSACTION_TYPES, XrplDefinitionsBase } from './definitions';
import { decodeLedgerData } from './ledger-hashes';
import { nativeAsset } from './native-asset';
import { quality } from './quality';
import { coreTypes, XrplDefinitions } from './types';

export * as binary from './binary';
export {
  type DefinitionsDocument,
  Field,
  LedgerEntryType,
  TransactionResult,
  TransactionType,
  Type,
} from './definitions';
export { HashPrefix } from './hash-prefix';
export * as hashes from './hashes';
export * as ledgerHashes from './ledger-hashes';
export { ShaMap } from './sha-map';
export { sign_keypair } from './sign-keypair';
export * as types from './types';
export { DEFAULT_DEFINITIONS, quality, XrplDefinitions, XrplDefinitionsBase };

type Definitions = XrplDefinitionsBase;

/**
 * Narrows the type for the calls that follow. Arrays pass too, as only primitive values, functions
 * and `null` are refused.
 */
function checkObject(value: unknown): asserts value is Record<string, unknown> {
  if (typeof value !== 'object' || value === null) throw new Error('');
}

function checkText(value: unknown, message = ''): asserts value is string {
  if (typeof value !== 'string') throw new Error(message);
}

/**
 * The entry points for callers with unchecked input. Each method tests the kind of its argument,
 * hands it to the function that does the work, and turns resulting bytes into hexadecimal text.
 * `definitions` is passed on as it is, also when it is `undefined`.
 */
export const BinaryCodec = {
  encode(object: unknown, definitions?: Definitions): string {
    checkObject(object);
    return bytesToHex(serializeObject(object, { definitions }));
  },

  decode(binary: unknown, definitions?: Definitions): Record<string, unknown> {
    // Only makes sure that it is text. Whether the text is hexadecimal isn't tested here.
    checkText(binary, 'binary must be a hex string');
    return binaryToJSON(binary, definitions);
  },

  encodeForSigning(object: unknown, definitions?: Definitions): string {
    checkObject(object);
    // The second argument is left `undefined` just to reach the third, which takes the
    // definitions.
    return bytesToHex(signingData(object, undefined, { definitions }));
  },

  encodeForSigningClaim(claim: unknown): string {
    checkObject(claim);
    // Picks the two properties that a claim's signature covers, so anything else in the object is
    // ignored. Their values aren't checked at this point.
    return bytesToHex(signingClaimData({ channel: claim.channel, amount: claim.amount }));
  },

  encodeForMultisigning(object: unknown, signer: string, definitions?: Definitions): string {
    checkObject(object);
    // The strict comparison also refuses an object without this field, because `undefined` is no
    // text.
    if (object.SigningPubKey !== '') throw new Error('');
    // The signer is part of the input, so the bytes have to be made separately for each one.
    return bytesToHex(multiSigningData(object, signer, { definitions }));
  },

  encodeQuality(value: unknown): string {
    checkText(value);
    return bytesToHex(quality.encode(value));
  },

  decodeQuality(hex: unknown): string {
    checkText(hex);
    // `quality.decode` returns a value with its own `toString`, and callers get that text instead
    // of a number that could lose digits.
    return quality.decode(hex).toString();
  },

  decodeLedgerData,
  TRANSACTION_TYPES,
  XrplDefinitions,
  XrplDefinitionsBase,
  DEFAULT_DEFINITIONS,
  coreTypes,
  nativeAsset,
};
