/**
 * Asks a node for what a transaction needs to know about its network.
 */

import { Amendments, amendmentsEntry } from '#/base/constants';
import { BinaryCodec, type DefinitionsDocument, type XrplDefinitionsBase } from '#/ledger/codec';
import { needsNetworkId } from '#/ledger/codec/network-id';
import { LedgerClient } from '#/platform/ledger-client';
import { derive } from './derive';
import type { Members } from './request-kind';
import { sign } from './sign';
import type { XRPL_Account } from './xrpl-account';

/**
 * In drops. It is both the fee when the node's state tells none and the upper limit of the
 * calculated fee.
 */
const maxFee = 50_000;
/** Drops added to the average fee, so that the transaction doesn't have to wait. */
const feeMargin = 8;

export type ClientOrEndpoint = LedgerClient | string;

/**
 * A ledgerSequence of 0 means that it isn't known. The connection is set only if the caller asked
 * to keep it, and closing it is then up to the caller.
 */
interface NetworkInfo {
  endpoint?: string;
  networkId?: number;
  ledgerSequence: number;
  ledger: Members;
  amendments: string[];
  features: { hooks: boolean };
  connection?: LedgerClient;
}

/**
 * Calls `run` with a client for the node. If the client was made here from an address, it is closed afterwards, unless
 * `keep` is set.
 */
export async function withClient<T>(
  node: ClientOrEndpoint,
  keep: boolean,
  run: (client: LedgerClient) => Promise<T>,
): Promise<T> {
  if (!node) throw new Error('The first parameter must be a ledger client or a secure WebSocket address of a node.');
  // A client that was passed in stays open, even if the call fails, because it belongs to the
  // caller.
  if (typeof node !== 'string') return run(node);
  const client = new LedgerClient(node);
  try {
    // The await matters: without it, the client would be closed while the call still runs, and a
    // rejection would bypass the catch.
    const result = await run(client);
    if (!keep) client.destroy();
    return result;
  } catch (error) {
    // After a failure the client is closed even with keep, because the caller never receives it.
    client.destroy();
    throw error;
  }
}

export function networkInfo(node: ClientOrEndpoint, keep = false): Promise<NetworkInfo> {
  return withClient(node, keep, async (client) => {
    const ledger = await client.send({ command: 'ledger' });
    const entry = await client.send({ command: 'ledger_entry', index: amendmentsEntry, validated: true });
    // Object turns a missing node into an empty object, so an error reply ends in the message
    // below and not in a TypeError.
    const amendments = Object(entry.node).Amendments as unknown;
    if (!Array.isArray(amendments)) throw new Error('The node told no amendments.');
    const { server, ledger: state } = client.getState();
    return {
      endpoint: server.uri,
      networkId: server.networkId,
      ledgerSequence: Number(state.last || Object(Object(ledger.closed).ledger).seqNum || 0),
      ledger,
      amendments,
      features: { hooks: amendments.includes(Amendments.Hooks) },
      connection: keep ? client : undefined,
    };
  });
}

/** Returns drops. */
export function networkTxFee(node: ClientOrEndpoint, transaction?: object | string, keep = false): Promise<string> {
  return withClient(node, keep, async (client) => {
    // The client is passed on, so this inner call neither opens nor closes a connection.
    const { features, networkId } = await networkInfo(client, true);
    // Without a transaction there is nothing to estimate, so the result is 0. Any other value,
    // null included, goes to hooksFee, which checks it.
    if (features.hooks) return transaction === undefined ? '0' : hooksFee(client, transaction, networkId);
    const { fee } = client.getState();
    // An average of 12 gives 20. If the average is missing or 0, the last fee is used, and then
    // the maximum; the margin can't lift the result above the maximum.
    return String(Math.min((fee.avg || fee.last || maxFee) + feeMargin, maxFee));
  });
}

/**
 * The fee of a hook depends on what it does, so the node needs to see the transaction. It gets a copy that can't be
 * submitted.
 */
async function hooksFee(client: LedgerClient, transaction: unknown, networkId?: number): Promise<string> {
  if (!transaction || (typeof transaction !== 'string' && typeof transaction !== 'object')) {
    throw new Error('Network fee calculation on Hooks enabled networks requires a TX to calculate the fee for');
  }
  const definitions = await askDefinitions(client);
  // Text is taken as an encoded transaction, and an object as its members.
  const decoded = typeof transaction === 'string' ? BinaryCodec.decode(transaction, definitions) : transaction;
  const copy: Members = { ...decoded, Fee: '0', SigningPubKey: '' };
  // Only a missing or null Sequence becomes 1. A Sequence of 0 must stay, because the check for
  // Import below depends on it.
  copy.Sequence ??= 1;
  if (needsNetworkId(networkId)) copy.NetworkID ??= networkId;
  if (copy.TransactionType === 'Import' && copy.Sequence === 0) return '0';

  // The fee command takes an encoded blob, so the copy is signed with a key from a fixed
  // passphrase. The sender's own key isn't needed for an estimate.
  const { signedTransaction } = sign(copy, derive.passphrase('fee estimation'), definitions);
  const reply = await client.send({ command: 'fee', tx_blob: signedTransaction });
  if (reply.error) throw new Error('Could not get fee for tx blob from network');
  return String(Object(reply.drops).base_fee ?? 0);
}

/** Returns the node's definitions, or `undefined` if it has none: the built-in ones are used then. */
export async function askDefinitions(client: LedgerClient): Promise<XrplDefinitionsBase | undefined> {
  const document = await client.definitions();
  // The document is raw JSON, and the codec needs a definitions object made from it.
  return document && new BinaryCodec.XrplDefinitions(document as unknown as DefinitionsDocument);
}

export function accountAndLedgerSequence(node: ClientOrEndpoint, account: string | XRPL_Account) {
  return withClient(node, false, async (client) => {
    const Account = typeof account === 'string' ? account : account.address;
    // All requests below share one client. The inner calls get that client and so leave it open
    // until this function ends.
    const { endpoint, networkId, ledgerSequence, features } = await networkInfo(client, true);
    const reply = await client.send({ command: 'account_info', account: Account });
    // No transaction is passed, so Fee is 0 on a network with hooks, where it depends on the
    // transaction.
    const Fee = await networkTxFee(client, undefined, true);
    // For an account the ledger doesn't have, the reply has no account_data and Sequence becomes
    // 0.
    const Sequence = Number(Object(reply.account_data).Sequence || 0);
    // Unknown values become undefined in networkInfo, while txValues leaves out LastLedgerSequence
    // if no ledger is known. With ledger 100 it is 120, which gives the transaction 20 ledgers to
    // get in.
    return {
      networkInfo: {
        ledgerSequence: ledgerSequence || undefined,
        accountSequence: Sequence || undefined,
        endpoint,
        networkId,
        features,
      },
      txValues: {
        Account,
        ...(needsNetworkId(networkId) && { NetworkID: networkId }),
        Sequence,
        ...(ledgerSequence > 0 && { LastLedgerSequence: ledgerSequence + 20 }),
        Fee,
      },
    };
  });
}
