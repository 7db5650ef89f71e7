/**
 * Writes the metadata of a transaction by comparing the entries before and after it. Transaction types don't have to do
 * anything for it.
 */
import { isDeepStrictEqual } from 'node:util';
import type { Entry } from './entries';
import { accountKey } from './keys';
import type { View } from './view';

type Members = Record<string, unknown>;

export interface AffectedNode extends Members {
  LedgerEntryType: string;
  LedgerIndex: string;
  NewFields?: Members;
  FinalFields?: Members;
  PreviousFields?: Members;
}

export type AffectedNodes = Record<string, AffectedNode>[];

interface Stamp {
  hash: string;
  ledgerIndex: number;
}

/** Also stores in each changed entry which transaction changed it. */
export function affectedNodes(view: View, stamp: Stamp): AffectedNodes {
  const changes = [...view.changes()].filter(({ before, after, isDeleted }) =>
    isDeleted ? before : !isDeepStrictEqual(before, after),
  );
  const nodes = new Map<string, Record<string, AffectedNode>>();
  for (const { index, before, after, isDeleted } of changes) {
    const { LedgerEntryType } = after;
    const base = { LedgerEntryType, LedgerIndex: index };
    if (isDeleted) nodes.set(index, { DeletedNode: { ...base, ...finalFields(before, after, true) } });
    else if (before)
      nodes.set(index, { ModifiedNode: { ...base, ...finalFields(before, after), ...threaded(before) } });
    else nodes.set(index, { CreatedNode: { ...base, NewFields: newFields(after) } });
    if (!isDeleted) mark(after, stamp);
  }
  for (const { before, after, isDeleted } of changes) {
    if (before && !isDeleted) continue;
    for (const owner of ownersOf(after)) touch(view, owner, stamp, nodes);
  }
  return [...nodes].sort(([a], [b]) => (a < b ? -1 : 1)).map(([, node]) => node);
}

function finalFields(before: Entry | undefined, after: Entry, isDeleted = false) {
  const [old, final] = [members(before), members(after)];
  // Deleted entries keep the id of the transaction that changed them last.
  if (!isDeleted) withoutThread(final);
  const previous = Object.entries(old).filter(([name, value]) => !isDeepStrictEqual(value, final[name]));
  const PreviousFields = withoutThread(Object.fromEntries(previous));
  return { FinalFields: final, ...(Object.keys(PreviousFields).length > 0 && { PreviousFields }) };
}

/** Leaves out members with a value of zero, as nodes do. The amount of a token is always included. */
function newFields(entry: Entry): Members {
  const told = Object.entries(members(entry)).filter(
    ([, value]) => value !== 0 && value !== '0' && !(Array.isArray(value) && value.length === 0),
  );
  return withoutThread(Object.fromEntries(told));
}

function members({ LedgerEntryType, ...entry }: Partial<Entry> = {}): Members {
  return Object.fromEntries(Object.entries(entry).filter(([, value]) => value !== undefined));
}

function withoutThread(fields: Members): Members {
  delete fields.PreviousTxnID;
  delete fields.PreviousTxnLgrSeq;
  return fields;
}

function threaded({ PreviousTxnID, PreviousTxnLgrSeq }: Entry): Members {
  return PreviousTxnID ? { PreviousTxnID, PreviousTxnLgrSeq } : {};
}

function mark(entry: Entry, { hash, ledgerIndex }: Stamp): void {
  entry.PreviousTxnID = hash;
  entry.PreviousTxnLgrSeq = ledgerIndex;
}

/** Marks the owner's account as affected by a new or deleted entry. Its other members stay the same. */
function touch(view: View, owner: string, stamp: Stamp, nodes: Map<string, Record<string, AffectedNode>>): void {
  const index = accountKey(owner);
  const account = view.find('AccountRoot', index);
  if (!account || nodes.has(index)) return;
  nodes.set(index, {
    ModifiedNode: { LedgerEntryType: 'AccountRoot', LedgerIndex: index, ...threaded(account) },
  });
  mark(account, stamp);
}

function ownersOf(entry: Entry): string[] {
  if (entry.LedgerEntryType === 'AccountRoot') return [];
  if (entry.LedgerEntryType === 'RippleState') return [entry.LowLimit.issuer, entry.HighLimit.issuer];
  const { Account, Owner, Destination } = members(entry);
  return [Account, Owner, Destination].filter((owner) => typeof owner === 'string');
}

/** Members whose value is an account. */
const accountMembers = ['Account', 'Authorize', 'Destination', 'Holder', 'Issuer', 'Owner', 'RegularKey', 'Subject'];
/** Members whose issuers are affected accounts, too. */
const limitsAndOffers = ['LowLimit', 'HighLimit', 'TakerPays', 'TakerGets'];

/** Returns all accounts that subscriptions report this transaction to. */
export function accountsIn(tx: object, nodes: AffectedNodes): Set<string> {
  const fields = nodes.flatMap(Object.values).map(({ NewFields, FinalFields }) => NewFields ?? FinalFields ?? {});
  const found = [tx as Members, ...fields].flatMap((members) => [
    ...accountMembers.map((name) => members[name]),
    ...limitsAndOffers.map((name) => Object(members[name]).issuer as unknown),
  ]);
  return new Set(found.filter((account) => typeof account === 'string'));
}
