/**
 * The condition of a node. It lasts until it is changed.
 */
import type { ErrorName } from './command-error';

export interface Weather {
  /** The answer to every request after the first ones, with which a wallet checks the node. */
  error?: ErrorName;
  /** What the node says about its state, such as "syncing". */
  serverState?: string;
  /** The number of ledgers that it hasn't received yet. If it is negative, the node tells ledgers of the future. */
  ledgersBehind?: number;
  /** The number of ledgers that it has announced, but that are still missing in its answers. */
  ledgersLate?: number;
  /** It announces one of so many ledgers, and what happens in the others stays unsaid. */
  ledgersForOneTold?: number;
  /** The node gets no new ledgers, but it answers. */
  isStuck?: boolean;
  /** The number of requests for each connection. At the next one, the node closes the connection. */
  mostRequests?: number;
  /** The speed of the connection. While one message is being sent, the others wait. */
  bytesPerSecond?: number;
}
