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
