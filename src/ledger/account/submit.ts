/**
 * Signs and submits in one call, for callers that use this library without the app. The app itself uses
 * `ledger/model/sign.ts`, where people see and accept everything first.
 */
import {
  accountAndLedgerSequence,
  askDefinitions,
  type ClientOrEndpoint,
  networkInfo,
  networkTxFee,
  withClient,
} from './network';
import type { Members } from './request-kind';
import { sign } from './sign';
import type { XRPL_Account } from './xrpl-account';

type Accounts = XRPL_Account | XRPL_Account[];

/** Writes the calculated fee into the transaction. */
export function signAndSubmit(transaction: Members, node: ClientOrEndpoint, accounts: Accounts) {
  return withClient(node, false, async (client) => {
    const definitions = await askDefinitions(client);
    const { features } = await networkInfo(client, true);
    const hasNoFee = Number(transaction.Fee) === 0;
    if (features.hooks && hasNoFee) transaction.Fee = await networkTxFee(client, transaction, true);
    const { id, signedTransaction } = sign(transaction, accounts, definitions);
    const response = await client.send({ command: 'submit', tx_blob: signedTransaction });
    return { tx_blob: signedTransaction, tx_id: id, response };
  });
}

/** Fills in missing fields only. The transaction's own fields are kept. */
export function prefilledSignAndSubmit(transaction: Members, node: ClientOrEndpoint, accounts: Accounts | string) {
  return withClient(node, false, async (client) => {
    const { Account } = transaction;
    if (Array.isArray(accounts) && (typeof Account !== 'string' || !Account)) {
      throw new Error('Account field should be specified in transaction when using multisigning');
    }
    const owner = Array.isArray(accounts) ? (Account as string) : accounts;
    const { networkInfo: network, txValues } = await accountAndLedgerSequence(client, owner);
    const prefilled: Members = { ...txValues, ...transaction };
    if (!network.features.hooks) delete prefilled.NetworkID;
    if (prefilled.Fee === '0' && prefilled.TransactionType !== 'Import') {
      prefilled.Fee = await networkTxFee(client, prefilled, true);
    }
    return signAndSubmit(prefilled, client, accounts as Accounts);
  });
}
