/**
 * Turns whole objects into bytes and back, and builds the bytes that signatures cover.
 */
import { BinaryParser } from './binary-parser';
import { hexToBytes, joinBytes } from './bytes';
import type { XrplDefinitionsBase } from './definitions';
import type { FieldEntry } from './definitions/fields';
import { HashPrefix } from './hash-prefix';
import { AccountID, Hash256, STObject, UInt64 } from './types';

export { BinaryParser } from './binary-parser';
export { BinarySerializer } from './binary-serializer';
export { BytesList } from './bytes-list';
export { sha512Half, transactionID } from './hashes';

const none = new Uint8Array(0);

interface SerializeOptions {
  prefix?: Uint8Array;
  suffix?: Uint8Array;
  signingFieldsOnly?: boolean;
  definitions?: XrplDefinitionsBase;
}

export function makeParser(input: string | Uint8Array, definitions?: XrplDefinitionsBase): BinaryParser {
  return new BinaryParser(input, definitions);
}

export function readJSON(parser: BinaryParser, definitions?: XrplDefinitionsBase) {
  return parser.readType(STObject).toJSON(definitions);
}

/** Does the same as `readJSON`, in one pass. */
export function binaryToJSON(hex: string, definitions?: XrplDefinitionsBase) {
  return new STObject(hexToBytes(hex)).toJSON(definitions);
}

/**
 * Joins prefix, fields and suffix in that order. Prefix and suffix go in as raw bytes without a
 * length, so only the caller knows where the object begins and ends in the result.
 */
export function serializeObject(object: object, options: SerializeOptions = {}): Uint8Array {
  const { prefix = none, suffix = none, signingFieldsOnly = false, definitions } = options;
  const filter = signingFieldsOnly ? (field: FieldEntry) => field.isSigningField : undefined;
  return joinBytes([prefix, STObject.from(object, filter, definitions).bytes, suffix]);
}

export function signingData(
  transaction: object,
  prefix: Uint8Array = HashPrefix.transactionSig,
  options: Pick<SerializeOptions, 'definitions'> = {},
): Uint8Array {
  return serializeObject(transaction, { prefix, signingFieldsOnly: true, definitions: options.definitions });
}

/** The bytes that the signature of a payment channel claim covers. `amount` is in drops. */
export function signingClaimData({ channel, amount }: { channel: unknown; amount: unknown }): Uint8Array {
  // The check runs on the text form, so signs, decimal points and exponents are refused: the
  // number 1e21 prints as "1e+21" and fails. Twenty digits are the length of the largest unsigned
  // 64-bit number.
  if (!/^\d{1,20}$/.test(String(amount))) throw new Error('The amount of the claim is no whole number of drops.');
  // `BigInt` keeps every digit of an amount given as text, where a plain number would round above
  // 2^53.
  const drops = UInt64.from(BigInt(String(amount)));
  return joinBytes([HashPrefix.paymentChannelClaim, Hash256.from(channel).bytes, drops.bytes]);
}

/**
 * Differs from `signingData` by its prefix and by the account of the signer at the end, so two
 * signers of one transaction sign different bytes. The suffix is the bare account, without the
 * field header and length that an account inside the object has.
 */
export function multiSigningData(
  transaction: object,
  account: unknown,
  options: Pick<SerializeOptions, 'definitions'> = {},
): Uint8Array {
  return serializeObject(transaction, {
    prefix: HashPrefix.transactionMultiSig,
    suffix: AccountID.from(account).bytes,
    signingFieldsOnly: true,
    definitions: options.definitions,
  });
}
