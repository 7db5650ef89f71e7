/**
 * Whole objects to bytes and back, and the bytes that signatures cover.
 */
import { BinaryParser } from './binary-parser';
import { BytesList } from './bytes-list';
import { DEFAULT_DEFINITIONS, type XrplDefinitionsBase } from './definitions';
import { HashPrefix } from './hash-prefix';
import { AccountID, Hash256, STObject, UInt64 } from './types';

export { BinaryParser } from './binary-parser';
export { BinarySerializer } from './binary-serializer';
export { BytesList } from './bytes-list';
export { sha512Half, transactionID } from './hashes';

export interface SerializeOptions {
  prefix?: Uint8Array;
  suffix?: Uint8Array;
  signingFieldsOnly?: boolean;
  definitions?: XrplDefinitionsBase;
}

export function makeParser(input: string | Uint8Array, definitions?: XrplDefinitionsBase): BinaryParser {
  return new BinaryParser(input, definitions);
}

export function readJSON(parser: BinaryParser, definitions: XrplDefinitionsBase = DEFAULT_DEFINITIONS) {
  return parser.readType(STObject).toJSON(definitions);
}

export function binaryToJSON(hex: string, definitions?: XrplDefinitionsBase): Record<string, unknown> {
  return STObject.coder.read(makeParser(hex, definitions), undefined, '') as Record<string, unknown>;
}

export function serializeObject(object: object, options: SerializeOptions = {}): Uint8Array {
  const { prefix, suffix, signingFieldsOnly = false, definitions } = options;
  const filter = signingFieldsOnly ? (field: { isSigningField: boolean }) => field.isSigningField : undefined;
  const bytes = new BytesList();
  if (prefix) bytes.put(prefix);
  bytes.put(STObject.from(object, filter, definitions).bytes);
  if (suffix) bytes.put(suffix);
  return bytes.toBytes();
}

export function signingData(
  transaction: object,
  prefix: Uint8Array = HashPrefix.transactionSig,
  options: Pick<SerializeOptions, 'definitions'> = {},
): Uint8Array {
  return serializeObject(transaction, { prefix, signingFieldsOnly: true, definitions: options.definitions });
}

/** What the signature of a payment-channel claim covers. The amount is in drops. */
export function signingClaimData({ channel, amount }: { channel: unknown; amount: unknown }): Uint8Array {
  if (!/^\d{1,20}$/.test(String(amount))) throw new Error('The amount of the claim is no whole number of drops.');
  return new BytesList()
    .put(HashPrefix.paymentChannelClaim)
    .put(Hash256.from(channel).bytes)
    .put(UInt64.from(BigInt(String(amount))).bytes)
    .toBytes();
}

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
