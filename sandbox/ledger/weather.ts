/**
 * How a node does on the whole, until it is told otherwise.
 */
import type { ErrorName } from './command-error';

export interface Weather {
  /** Its answer to whatever is asked after the greeting. */
  error?: ErrorName;
  /** What the node says of itself, such as "syncing". */
  serverState?: string;
  /** Ledgers that it doesn't know yet. */
  ledgersBehind?: number;
  /** Nothing new reaches it. It answers all the same. */
  isStuck?: boolean;
  /** Requests that it takes on one connection. It ends the connection at the next. */
  mostRequests?: number;
  /** Of the line to the wallet. A message that is on its way lets no other pass. */
  bytesPerSecond?: number;
}
