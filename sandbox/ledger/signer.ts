/**
 * Signs for the known accounts and for the faucet, as a wallet would.
 */
import { derive } from '#/ledger/account/derive';
import { sign } from '#/ledger/account/sign';
import type { XRPL_Account } from '#/ledger/account/xrpl-account';
import { needsNetworkId } from '#/ledger/codec/network-id';
import { feeOf } from './apply';
import type { Ledger } from './ledger';
import { withAssetOf } from './signed-transaction';
import { transactionTypes } from './transactions';
import type { Fields, SharedFields } from './transactions/transaction-type';

/** The members that describe the transaction. The others are filled in. */
export type Draft = Pick<SharedFields, 'TransactionType'> & Partial<SharedFields & Fields>;

/** Caches the keys, because deriving one takes longer than signing. */
const keys = new Map<string, XRPL_Account>();

export function keyOf(seed: string): XRPL_Account {
  const key = keys.get(seed) ?? derive.familySeed(seed);
  keys.set(seed, key);
  return key;
}

/** Returns the signed blob. */
export function signFor(ledger: Ledger, seed: string, draft: Draft): string {
  const { network } = ledger;
  const key = keyOf(seed);
  const Account = draft.Account ?? key.address ?? '';
  const tx: SharedFields & Partial<Fields> = {
    Account,
    Fee: '0',
    Sequence: draft.TicketSequence ? 0 : ledger.nextSequence(Account),
    SigningPubKey: '',
    ...(needsNetworkId(network.id) && { NetworkID: network.id }),
    ...draft,
  };
  if (!draft.Fee) tx.Fee = String(feeOf(tx, transactionTypes[tx.TransactionType], network));
  return withAssetOf(network, () => sign(tx, key, network.definitions).signedTransaction);
}
