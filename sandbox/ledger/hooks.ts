/**
 * Accounts with hooks, on networks that have them. There is no code to run: each hook has a fixed result.
 */
import { accounts } from '../fixtures/accounts';
import { findAccount } from './accounts';
import type { NetworkRules } from './network-rules';
import type { Fields, SharedFields } from './transactions/transaction-type';
import type { View } from './view';

interface Hook {
  /** The message with which the hook rejects payments to its account. Without it, the hook accepts everything. */
  rejects?: string;
}

export const hooks = new Map<string, Hook>([[accounts.guard.address, { rejects: 'The guard lets nobody pass.' }]]);

/** The fee for each hook that runs, in drops. */
const hookFee = 46;

type Transaction = Pick<SharedFields, 'Account'> & Partial<Fields>;

function hooksOf({ hasHooks }: NetworkRules, { Account, Destination }: Transaction): [string, Hook][] {
  if (!hasHooks) return [];
  return [...hooks].filter(([address]) => address === Account || address === Destination);
}

export const hookFees = (network: NetworkRules, tx: Transaction) => hooksOf(network, tx).length * hookFee;

export interface HookExecution {
  HookExecution: Record<string, string | number>;
}

/** Runs the hooks of the sender and the receiver. Accounts that don't exist yet have no hooks. */
export function runHooks(
  view: View,
  network: NetworkRules,
  tx: Transaction,
): { executions: HookExecution[]; isRejected: boolean } {
  const there = hooksOf(network, tx).filter(([address]) => findAccount(view, address));
  const ran = there.map(([address, { rejects }], index) => {
    const isRejected = rejects !== undefined && address !== tx.Account;
    return { address, index, isRejected, words: isRejected ? rejects : '' };
  });
  const executions = ran.map(({ address, index, isRejected, words }) => ({
    HookExecution: {
      Flags: 0,
      HookAccount: address,
      HookEmitCount: 0,
      HookExecutionIndex: index,
      HookHash: '5A0D'.repeat(16),
      HookInstructionCount: '25',
      // The published numbers for the result of a hook.
      HookResult: isRejected ? 2 : 3,
      HookReturnCode: '0',
      HookReturnString: Buffer.from(words).toString('hex').toUpperCase(),
      HookStateChangeCount: 0,
    },
  }));
  return { executions, isRejected: ran.some(({ isRejected }) => isRejected) };
}
