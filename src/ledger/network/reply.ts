/**
 * What a ledger node answers.
 */
import { textOf } from '#/base/unknown';

/** The node's result as it came. One with an `error` is an answer too. */
export interface Reply {
  /** The one of the request. */
  id: unknown;
  /** The ledger's number for the network that answered. */
  __networkId: number;
  error?: unknown;
  [member: string]: unknown;
}

/** The node's word for what went wrong. */
export function errorOf({ error }: Reply): string | undefined {
  return error === undefined ? undefined : (textOf(error) ?? 'unknown error type');
}
