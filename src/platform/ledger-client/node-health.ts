/**
 * Decides from a node's description of itself whether it is up to date. A node may answer and still be useless.
 */
import type { Message } from './pending-requests';

/** Some servers don't report a state, because they get their ledgers from a node. */
const goodStates: unknown[] = [undefined, 'tracking', 'full', 'validating', 'proposing'];

export const isInNetwork = ({ server_state, amendment_blocked }: Message) =>
  goodStates.includes(server_state) && amendment_blocked !== true;

/** In seconds, by the node's own clock. */
export function ledgerAgeOf({ validated_ledger }: Message): number {
  const { age } = Object(validated_ledger);
  return typeof age === 'number' ? Math.max(age, 0) : 0;
}

/**
 * Both answers tell the newest ledger. If they differ, the lower index is safe: a signature expires too early then, and
 * not too late.
 */
export function lowerIndexOf({ ledger_index }: Message, { validated_ledger }: Message): unknown {
  const { seq } = Object(validated_ledger);
  return typeof ledger_index === 'number' && typeof seq === 'number' ? Math.min(ledger_index, seq) : ledger_index;
}
