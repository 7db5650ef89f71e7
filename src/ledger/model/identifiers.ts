/**
 * Calculates ids that nodes don't always send, and converts addresses between their forms.
 */
import {
  decodeAccountID,
  encodeAccountID,
  isValidClassicAddress,
  isValidXAddress,
  xAddressToClassicAddress,
} from '#/ledger/codec/address';
import { bytesToHex, hexToBytes, joinBytes, numberToBytes } from '#/ledger/codec/bytes';
import { sha512Half } from '#/ledger/codec/hashes';

/** The first bytes of what is hashed for an id. They differ for each type of entry. */
const spaces = { Offer: Uint8Array.of(0x00, 0x6f), Escrow: Uint8Array.of(0x00, 0x75) };
/** Addresses and seeds are written with these characters. */
export const LEDGER_ALPHABET = 'rpshnaf39wBUDNEGHJKLM4PQRST7VWXYZ2bcdeCg65jkm8oFqi1tuvAxyz';

/** The id of an offer or an escrow. `sequence` is the number of the transaction that made it. */
export function EncodeLedgerIndex(
  account: unknown,
  sequence: unknown,
  type: keyof typeof spaces = 'Offer',
): string | false {
  if (typeof account !== 'string') {
    throw new Error(`EncodeLedgerIndex, account param is required, got ${typeof account} instead!`);
  }
  if (typeof sequence !== 'number') {
    throw new Error(`EncodeLedgerIndex, sequence param is required, got ${typeof sequence} instead!`);
  }
  if (sequence > 0xffffffff) return false;
  return bytesToHex(sha512Half(spaces[type], decodeAccountID(account), numberToBytes(sequence, 4)));
}

export const DecodeAccountId = (address: string): string => bytesToHex(decodeAccountID(address));

export function EncodeNFTokenID(issuer: string, sequence: number, flags = 0, transferFee = 0, taxon = 0): string {
  const parts = [
    numberToBytes(flags, 2),
    numberToBytes(transferFee, 2),
    decodeAccountID(issuer),
    numberToBytes(scrambleTaxon(taxon, sequence), 4),
    numberToBytes(sequence, 4),
  ];
  return bytesToHex(joinBytes(parts));
}

export function DecodeNFTokenID(id: string) {
  if (id.length !== 64) throw new Error('Invalid nfTokenID, should be 64 bytes hex');
  const number = (start: number, end: number) => Number.parseInt(id.slice(start, end), 16);
  const sequence = number(56, 64);
  return {
    NFTokenID: id,
    Flags: number(0, 4),
    TransferFee: number(4, 8),
    Issuer: encodeAccountID(hexToBytes(id.slice(8, 48))),
    Taxon: scrambleTaxon(number(48, 56), sequence),
    Sequence: sequence,
  };
}

/** Encodes a taxon, and decodes an encoded one. */
const scrambleTaxon = (taxon: number, sequence: number) => (taxon ^ (Math.imul(384160001, sequence) + 2459)) >>> 0;

/** The short id of a transaction: its ledger, its position there, and its network. */
export function EncodeCTID(ledgerSeq: unknown, txnIndex: unknown, networkId: unknown): string {
  if (typeof ledgerSeq !== 'number') throw new Error(`ledgerSeq must be a number got ${typeof ledgerSeq}.`);
  if (ledgerSeq > 0xfffffff || ledgerSeq < 0) {
    throw new Error(`ledgerSeq must not be greater than 268435455 or less than 0, got ${ledgerSeq}.`);
  }
  if (typeof txnIndex !== 'number') throw new Error(`txnIndex must be a number got ${txnIndex}.`);
  if (txnIndex > 0xffff || txnIndex < 0) {
    throw new Error(`txnIndex must not be greater than 65535 or less than 0, got ${txnIndex}`);
  }
  if (typeof networkId !== 'number') throw new Error(`networkId must be a number got ${typeof networkId}.`);
  if (networkId > 0xffff || networkId < 0) {
    throw new Error(`networkId must not be greater than 65535 or less than 0, got ${networkId}`);
  }
  const parts = [numberToBytes(0xc0000000 + ledgerSeq, 4), numberToBytes(txnIndex, 2), numberToBytes(networkId, 2)];
  return bytesToHex(joinBytes(parts));
}

/**
 * Converts base58 text between the ledger's alphabet and that of another network. Characters that aren't in the source
 * alphabet are dropped.
 */
export function ConvertCodecAlphabet(text: string, alphabet: string, toLedger = true): string {
  const [from, to] = toLedger ? [alphabet, LEDGER_ALPHABET] : [LEDGER_ALPHABET, alphabet];
  return [...text].map((letter) => to[from.indexOf(letter)] ?? '').join('');
}

/** Splits an X-address into address and tag. If it has no tag of its own, the given one stays. */
export function NormalizeDestination({ to, tag }: { to?: string; tag?: number }): {
  to: string;
  tag?: number;
  xAddress?: string;
} {
  if (isValidClassicAddress(to)) return { to, tag };
  // The message doesn't contain the text, because people may paste a secret by mistake.
  if (!isValidXAddress(to)) throw new Error('Unable to normalize destination');
  const { classicAddress, tag: ownTag } = xAddressToClassicAddress(to);
  return { to: classicAddress, tag: ownTag === false ? tag : ownTag, xAddress: to };
}
