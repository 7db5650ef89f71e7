/**
 * Transactions that only networks with hooks have, except those for their tokens.
 */
import { bytesToHex, hexToBytes } from '#/ledger/codec/bytes';
import { sha512Half } from '#/ledger/codec/hashes';
import { disown, own } from '../accounts';
import { has } from '../flags';
import { hookKey } from '../keys';
import { demand, refuse } from '../results';
import { transactionType } from './transaction-type';

const mostHooks = 10;

/** Stores hooks, but never runs them. The hooks that do run are in `sandbox/ledger/hooks.ts`. */
export const setHook = transactionType({
  asset: 'XAH',
  required: ['Hooks'],
  apply(context) {
    const { tx, view } = context;
    const { Account } = tx;
    demand(tx.Hooks.length > 0 && tx.Hooks.length <= mostHooks, 'temMALFORMED');
    const index = hookKey(Account);
    if (view.find('Hook', index)) disown(view, Account);
    view.delete(index);
    // A hook with empty code is removed.
    const Hooks = tx.Hooks.filter(({ Hook }) => Hook.CreateCode || Hook.HookHash).map(({ Hook }) => {
      const { CreateCode, ...kept } = Hook;
      return { Hook: { ...kept, HookHash: kept.HookHash ?? bytesToHex(sha512Half(hexToBytes(String(CreateCode)))) } };
    });
    if (Hooks.length === 0) return;
    own(context);
    view.set(index, { LedgerEntryType: 'Hook', Account, Flags: 0, Hooks, OwnerNode: '0' });
  },
});

/** Has no effect except running the hooks of the accounts. */
export const invoke = transactionType({
  asset: 'XAH',
  optional: ['Blob', 'Destination', 'InvoiceID'],
  apply: () => undefined,
});

const optOut = 1;

/** Stores that the account takes part. On public networks, a hook pays the rewards. */
export const claimReward = transactionType({
  asset: 'XAH',
  optional: ['Issuer'],
  apply({ tx, flags, account, ledgerIndex, now }) {
    const isLeaving = has(flags, optOut);
    demand(isLeaving === !tx.Issuer, 'temMALFORMED');
    account.RewardLgrFirst = isLeaving ? undefined : ledgerIndex;
    account.RewardLgrLast = isLeaving ? undefined : ledgerIndex;
    account.RewardTime = isLeaving ? undefined : now;
    account.RewardAccumulator = isLeaving ? undefined : '0';
  },
});

const immutable = 1;

export const setRemarks = transactionType({
  asset: 'XAH',
  required: ['ObjectID', 'Remarks'],
  apply({ tx, view }) {
    const entry = view.get(tx.ObjectID) ?? refuse('tecNO_TARGET');
    const { Account, Owner, Issuer } = Object(entry);
    demand((Issuer ?? Owner ?? Account) === tx.Account, 'tecNO_PERMISSION');
    const remarks = new Map((entry.Remarks ?? []).map((it) => [it.Remark.RemarkName, it]));
    for (const { Remark } of tx.Remarks) {
      demand(!has(remarks.get(Remark.RemarkName)?.Remark.Flags ?? 0, immutable), 'tecNO_PERMISSION');
      if (Remark.RemarkValue) remarks.set(Remark.RemarkName, { Remark });
      else remarks.delete(Remark.RemarkName);
    }
    entry.Remarks = remarks.size > 0 ? [...remarks.values()] : undefined;
  },
});
