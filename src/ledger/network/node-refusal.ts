/**
 * A node's error that doesn't answer what was asked.
 */
import { term } from '#/base/foreign-text';
import { textOf } from '#/base/unknown';
import { kindOf } from '#/platform/ledger-client/node-errors';
import { errorOf, type Reply } from './reply';

export class NodeRefusal extends Error {
  /** Another time it may answer. */
  readonly isPassing: boolean;

  constructor(
    readonly code: string,
    readonly reason?: string,
  ) {
    super(`The node answered "${term(code)}".`);
    this.isPassing = kindOf(code) === 'passing';
  }
}

/** Nothing for an answer. That there is none is one too. */
export function refusalIn(reply: Reply): NodeRefusal | undefined {
  const code = errorOf(reply);
  if (code !== undefined && kindOf(code) !== 'missing') return new NodeRefusal(code, textOf(reply.error_exception));
}
