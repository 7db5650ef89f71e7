/**
 * Whether a node follows its network, by what it tells of itself. One that answers isn't necessarily any good.
 */
import type { Message } from './pending-requests';

/** Reporting servers tell none: they have what a node gives them. */
const goodStates: unknown[] = [undefined, 'tracking', 'full', 'validating', 'proposing'];

export const isInNetwork = ({ server_state, amendment_blocked }: Message) =>
  goodStates.includes(server_state) && amendment_blocked !== true;

/** In seconds, by the node's own clock. */
export function ledgerAgeOf({ validated_ledger }: Message): number {
  const { age } = Object(validated_ledger);
  return typeof age === 'number' ? Math.max(age, 0) : 0;
}
