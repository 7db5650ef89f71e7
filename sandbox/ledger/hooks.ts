/**
 * Accounts with a hook, on the networks that have them. In place of its code stands what comes of it.
 */
import { accounts } from '../fixtures/accounts';
import { findAccount } from './accounts';
import type { NetworkRules } from './network-rules';
import type { Fields, SharedFields } from './transactions/transaction-type';
import type { View } from './view';

interface Hook {
  /** What it says when it rejects a transaction that pays its account. Without words it accepts all. */
  rejects?: string;
}

export const hooks = new Map<string, Hook>([[accounts.guard.address, { rejects: 'The guard lets nobody pass.' }]]);

/** In drops, for each hook that runs. */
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

/** What the hooks of the accounts that take part say to it. An account that isn't there yet has none. */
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
      // Published numbers for how a hook ended.
      HookResult: isRejected ? 2 : 3,
      HookReturnCode: '0',
      HookReturnString: Buffer.from(words).toString('hex').toUpperCase(),
      HookStateChangeCount: 0,
    },
  }));
  return { executions, isRejected: ran.some(({ isRejected }) => isRejected) };
}
