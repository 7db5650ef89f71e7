/**
 * Commands that tell about the node and its network: fees, reserves and definitions.
 */
import { createHash } from 'node:crypto';
import { decimal } from '../amounts';
import { feeOf } from '../apply';
import type { NetworkRules } from '../network-rules';
import type { Session } from '../session';
import { readTransaction } from '../signed-transaction';
import { ledgerTime } from '../time';
import { transactionTypes } from '../transactions';
import type { Command } from './command';

const publicKey = 'n9KQK8yvTDcZdGyhu2EGdDnFPEBSsY5wEgpU5GgpygTgLFsjQyPt';
/**
 * Set once when the module loads, so the uptime is the same for all sessions.
 */
const startedAt = Date.now();

/**
 * The range begins where the session does: a first ledger of 5 and a newest ledger of 9 give
 * "5-9".
 */
export const completeLedgers = ({ firstLedger, ledger }: Session) => `${firstLedger}-${ledger.last.index}`;

/**
 * The ledger range, network ID, fees, server state, times and validated ledger are live; the other
 * members are constants. The state is "full" unless the session's weather sets another.
 */
export const serverInfo: Command = ({ ledger, session }) => {
  const { network } = ledger;
  const last = session.seen(ledger.last);
  const { id, hasHooks, baseFee, baseReserve, ownerReserve } = network;
  // Nodes of networks with hooks use other names for the same values.
  const asset = hasHooks ? 'native' : 'xrp';
  // Network rules hold drops, but this answer needs whole units as JSON numbers: 10 drops become
  // 0.00001.
  const units = (drops: number) => decimal(drops).shiftedBy(-6).toNumber();
  return {
    info: {
      build_version: '2.4.0',
      complete_ledgers: completeLedgers(session),
      hostid: 'SANDBOX',
      initial_sync_duration_us: '1000000',
      io_latency_ms: 1,
      jq_trans_overflow: '0',
      last_close: { converge_time_s: 2, proposers: 1 },
      load_factor: 1,
      network_id: id,
      peer_disconnects: '0',
      peer_disconnects_resources: '0',
      peers: 1,
      pubkey_node: publicKey,
      server_state: session.weather.serverState ?? 'full',
      server_state_duration_us: String((Date.now() - startedAt) * 1000),
      time: new Date().toISOString(),
      uptime: Math.floor((Date.now() - startedAt) / 1000),
      validated_ledger: {
        age: Math.max(ledgerTime(Date.now()) - last.closeTime, 0),
        [`base_fee_${asset}`]: units(baseFee),
        hash: last.hash,
        [`reserve_base_${asset}`]: units(baseReserve),
        [`reserve_inc_${asset}`]: units(ownerReserve),
        seq: last.index,
      },
      validation_quorum: 1,
    },
  };
};

/**
 * Keyed by the identity of the document object, so each one is serialised and hashed once. A
 * document that is changed in place would keep its old hash.
 */
const definitionHashes = new Map<NetworkRules['document'], string>();

/** A client that already has the definitions gets only their hash. */
export const serverDefinitions: Command = ({ ledger: { network }, request }) => {
  const { document } = network;
  // SHA-512 gives 128 hex digits, of which the first 64 are kept. The hash depends on the order of
  // members, because `JSON.stringify` writes them in that order.
  const hash =
    definitionHashes.get(document) ??
    createHash('sha512').update(JSON.stringify(document)).digest('hex').slice(0, 64).toUpperCase();
  definitionHashes.set(document, hash);
  // The comparison is exact, so a hash in lower case gets the whole document.
  return request.hash === hash ? { hash } : { ...document, hash };
};

/** Networks with hooks calculate the fee for a given transaction. Its signature may be from any key. */
export const fee: Command = ({ ledger, request }) => {
  const { network, last } = ledger;
  const { hasHooks, baseFee } = network;
  // Without hooks the blob isn't even read, and the answer is the plain base fee.
  const tx = hasHooks && request.tx_blob !== undefined ? readTransaction(request.tx_blob, network).tx : undefined;
  // The calculated fee goes into the base, minimum and open ledger fees, but the median always
  // follows the network's base fee. With a base fee of 10 the median is 5000, whatever the
  // transaction costs.
  const base = String(tx ? feeOf(tx, transactionTypes[tx.TransactionType], network) : baseFee);
  return {
    current_ledger_size: '0',
    current_queue_size: '0',
    drops: { base_fee: base, median_fee: String(baseFee * 500), minimum_fee: base, open_ledger_fee: base },
    expected_ledger_size: '1000',
    ...(tx && { fee_hooks_feeunits: base }),
    ledger_current_index: last.index + 1,
    levels: { median_level: '128000', minimum_level: '256', open_ledger_level: '256', reference_level: '256' },
    max_queue_size: '20000',
  };
};

export const ping: Command = () => ({});
