/**
 * Calculates the index of each entry: a hash of what identifies the entry.
 */
import { decodeAccountID } from '#/ledger/codec/address';
import { bytesToHex, compareBytes, hexToBytes, numberToBytes } from '#/ledger/codec/bytes';
import { sha512Half } from '#/ledger/codec/hashes';
import { quality } from '#/ledger/codec/quality';
import { Currency } from '#/ledger/codec/types';
import type { BigNumber } from '#/platform/decimal';
import type { Asset } from './amounts';

/** Each kind of entry has its own letter, which is hashed first. */
function indexOf(space: string, ...parts: Uint8Array[]): string {
  return bytesToHex(sha512Half(numberToBytes(space.charCodeAt(0), 2), ...parts));
}

/**
 * The index of an entry that is identified by its account and the sequence number or ticket of the transaction that
 * made it.
 */
const numbered = (space: string) => (account: string, sequence: number) =>
  indexOf(space, decodeAccountID(account), numberToBytes(sequence, 4));

export const accountKey = (account: string) => indexOf('a', decodeAccountID(account));
export const offerKey = numbered('o');
export const checkKey = numbered('C');
export const escrowKey = numbered('u');
export const ticketKey = numbered('T');
export const nftOfferKey = numbered('q');
export const signerListKey = (account: string) => numbered('S')(account, 0);
export const oracleKey = numbered('R');
export const didKey = (account: string) => indexOf('I', decodeAccountID(account));
export const hookKey = (account: string) => indexOf('H', decodeAccountID(account));
export const amendmentsKey = indexOf('f');

export function channelKey(account: string, destination: string, sequence: number): string {
  return indexOf('x', decodeAccountID(account), decodeAccountID(destination), numberToBytes(sequence, 4));
}

export const depositPreauthKey = (account: string, authorized: string) =>
  indexOf('p', decodeAccountID(account), decodeAccountID(authorized));

export const credentialKey = (subject: string, issuer: string, type: string) =>
  indexOf('D', decodeAccountID(subject), decodeAccountID(issuer), hexToBytes(type));

export const issuanceKey = (id: string) => indexOf('~', hexToBytes(id));
export const mpTokenKey = (id: string, holder: string) =>
  indexOf('t', hexToBytes(issuanceKey(id)), decodeAccountID(holder));

export function uriTokenKey(issuer: string, uri: string): string {
  return indexOf('U', decodeAccountID(issuer), hexToBytes(uri));
}

export function lineKey(a: string, b: string, currency: string): string {
  const [low, high] = isLower(a, b) ? [a, b] : [b, a];
  return indexOf('r', decodeAccountID(low), decodeAccountID(high), Currency.from(currency).bytes);
}

/** One of the two accounts of a trust line is the low one. */
export const isLower = (a: string, b: string) => compareBytes(decodeAccountID(a), decodeAccountID(b)) < 0;

/** The index of an account's last page of NFTs. In this ledger it is the only page. */
export const nftPageKey = (account: string) => `${bytesToHex(decodeAccountID(account))}${'F'.repeat(24)}`;

export const ammKey = (a: Asset, b: Asset) =>
  indexOf('A', issuerBytes(a), currencyBytes(a), issuerBytes(b), currencyBytes(b));

/** Offers of the same order book have keys with the same beginning. The price is at the end. */
export function bookKey(pays: Asset, gets: Asset, price: BigNumber): string {
  const parts = [currencyBytes(pays), currencyBytes(gets), issuerBytes(pays), issuerBytes(gets)];
  return indexOf('B', ...parts).slice(0, 48) + bytesToHex(quality.encode(price.sd(16).toFixed()));
}

const currencyBytes = ({ currency, issuer }: Asset) => (issuer ? Currency.from(currency).bytes : new Uint8Array(20));
const issuerBytes = ({ issuer }: Asset) => (issuer ? decodeAccountID(issuer) : new Uint8Array(20));
