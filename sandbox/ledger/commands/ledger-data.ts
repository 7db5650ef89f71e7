import type { ClosedLedger } from '../ledger';
import { unixTime } from '../time';
import { type Command, closedLedgerOf, ledgerOf, type Reply, stateOf } from './command';

/** Lists entries by their index, starting after the index in the marker. An entry with that index needn't exist. */
export const ledgerData: Command = (call) => {
  const { marker = '', limit = 256 } = call.request;
  const after = [...stateOf(call).entries()]
    .sort(([a], [b]) => (a < b ? -1 : 1))
    .filter(([index]) => index > String(marker));
  const state = after.slice(0, Math.min(Math.max(Number(limit) || 1, 1), 256));
  const last = state.at(-1)?.[0];
  return {
    ...ledgerOf(call),
    // Only the first page has the header.
    ...(!marker && { ledger: headerOf(call.ledger.last) }),
    ...(state.length < after.length && { marker: last }),
    state: state.map(([index, entry]) => ({ ...entry, index })),
  };
};

export const ledger: Command = (call) => {
  const { last } = call.ledger;
  const { ledger_index, ledger_hash, transactions } = call.request;
  if (ledger_index === undefined && ledger_hash === undefined) {
    return { closed: { ledger: headerOf(last) }, open: { ledger: { closed: false, seqNum: String(last.index + 1) } } };
  }
  const found = closedLedgerOf(call);
  const hashes = found.transactions.map(({ hash }) => hash);
  return {
    ledger: { ...headerOf(found), ...(transactions === true && { transactions: hashes }) },
    ledger_hash: found.hash,
    ledger_index: found.index,
    validated: true,
  };
};

function headerOf({ index, hash, parentHash, closeTime, totalCoins }: ClosedLedger): Reply {
  return {
    close_flags: 0,
    close_time: closeTime,
    close_time_iso: new Date(unixTime(closeTime)).toISOString().replace('.000', ''),
    close_time_resolution: 10,
    closed: true,
    hash,
    ledger_hash: hash,
    ledger_index: String(index),
    parent_hash: parentHash,
    seqNum: String(index),
    total_coins: String(totalCoins),
  };
}
