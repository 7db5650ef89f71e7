/**
 * What a ledger node answers.
 */
import { term } from '#/base/foreign-text';

/** The node's result as it came. One with an `error` is an answer too. */
export interface Reply {
  /** The one of the request. */
  id: unknown;
  /** The ledger's number for the network that answered. */
  __networkId: number;
  error?: unknown;
  [member: string]: unknown;
}

/** The ledger's or the node's own, such as "tecNO_DST". People read it in the wallet's sentences. */
export const codeOf = (value: unknown): string | undefined => (typeof value === 'string' ? term(value) : undefined);

/** The node's word for what went wrong. */
export function errorOf({ error }: Reply): string | undefined {
  return error === undefined ? undefined : (codeOf(error) ?? 'unknown error type');
}
