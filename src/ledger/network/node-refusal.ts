/**
 * An error of a node that doesn't answer the request.
 */
import { term } from '#/base/foreign-text';
import { textOf } from '#/base/unknown';
import { kindOf } from '#/platform/ledger-client/node-errors';
import { errorOf, type Reply } from './reply';

export class NodeRefusal extends Error {
  /** `true` if the node may answer later. */
  readonly isPassing: boolean;

  constructor(
    readonly code: string,
    readonly reason?: string,
  ) {
    super(`The node answered "${term(code)}".`);
    this.isPassing = kindOf(code) === 'passing';
  }
}

/** Returns `undefined` if the reply is an answer. "Not found" is an answer, too. */
export function refusalIn(reply: Reply): NodeRefusal | undefined {
  const code = errorOf(reply);
  if (code !== undefined && kindOf(code) !== 'missing') return new NodeRefusal(code, textOf(reply.error_exception));
}
