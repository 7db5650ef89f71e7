/**
 * Reads and checks a submitted transaction. Afterwards it is sure that the keys in it have signed it, and that it has
 * the fields of its type.
 */
import { BinaryCodec } from '#/ledger/codec';
import { transactionID } from '#/ledger/codec/binary';
import { hexToBytes } from '#/ledger/codec/bytes';
import { verify } from '#/ledger/codec/keypairs';
import { CommandError } from './command-error';
import type { NetworkRules } from './network-rules';
import { transactionTypes } from './transactions';
import { type Fields, type SharedFields, sharedFields } from './transactions/transaction-type';

export interface SignedTransaction {
  hash: string;
  blob: string;
  tx: SharedFields & Partial<Fields>;
}

const { nativeAsset } = BinaryCodec;

/**
 * Runs `run` with the native asset of one network. The codec has a single setting for the whole process, while the
 * sandbox has several networks and, in tests, the app runs here, too.
 */
export function withAssetOf<Value>({ asset }: NetworkRules, run: () => Value): Value {
  const before = nativeAsset.get();
  nativeAsset.set(asset);
  try {
    return run();
  } finally {
    nativeAsset.set(before);
  }
}

export function readTransaction(blob: unknown, network: NetworkRules): SignedTransaction {
  if (typeof blob !== 'string' || blob === '') throw new CommandError('invalidParams');
  return withAssetOf(network, () => {
    try {
      // The codec ensures the type of each field. Missing fields are found below.
      const tx = BinaryCodec.decode(blob, network.definitions) as unknown as SignedTransaction['tx'];
      if (BinaryCodec.encode(tx, network.definitions) !== blob.toUpperCase()) throw new Error('Non-canonical blob.');
      checkFields(tx, network);
      if (!isSigned(tx, network)) throw new Error('fails local checks: Invalid signature.');
      return { tx, hash: transactionID(hexToBytes(blob)).toHex(), blob: blob.toUpperCase() };
    } catch (error) {
      throw new CommandError('invalidTransaction', { error_exception: (error as Error).message });
    }
  });
}

function checkFields(tx: SignedTransaction['tx'], { hasHooks }: NetworkRules): void {
  for (const name of ['TransactionType', 'Account', 'Fee', 'Sequence', 'SigningPubKey'] as const) {
    if (tx[name] === undefined) throw new Error(`Field '${name}' is required but missing.`);
  }
  const type = transactionTypes[tx.TransactionType];
  // Transactions of unknown types can't be checked.
  if (!type) return;
  const missing = type.required.find((name) => tx[name] === undefined);
  if (missing) throw new Error(`Field '${missing}' is required but missing.`);
  const known = new Set<string>([...type.required, ...type.optional, ...(hasHooks ? ['HookParameters'] : [])]);
  const strange = Object.keys(tx).find((name) => !sharedFields.has(name) && !known.has(name));
  if (strange) throw new Error(`Field '${strange}' found in disallowed location.`);
}

function isSigned(tx: SignedTransaction['tx'], { definitions }: NetworkRules): boolean {
  const { SigningPubKey, TxnSignature = '', Signers } = tx;
  if (!Signers) return verify(BinaryCodec.encodeForSigning(tx, definitions), TxnSignature, SigningPubKey);
  if (SigningPubKey !== '' || TxnSignature) return false;
  return Signers.every(({ Signer }) =>
    verify(
      BinaryCodec.encodeForMultisigning(tx, Signer.Account, definitions),
      Signer.TxnSignature,
      Signer.SigningPubKey,
    ),
  );
}
