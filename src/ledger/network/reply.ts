/**
 * The answer of a ledger node.
 */
import { term } from '#/base/foreign-text';

/** The node's result without any change. It may be an error. */
export interface Reply {
  /** The id of the request. */
  id: unknown;
  /** The number of the network that has answered. */
  __networkId: number;
  error?: unknown;
  [member: string]: unknown;
}

/**
 * Reads a code of the ledger or the node, such as "tecNO_DST". It is made safe for use in the wallet's own sentences.
 */
export const codeOf = (value: unknown): string | undefined => (typeof value === 'string' ? term(value) : undefined);

/** Returns the node's name for the error. */
export function errorOf({ error }: Reply): string | undefined {
  return error === undefined ? undefined : (codeOf(error) ?? 'unknown error type');
}
