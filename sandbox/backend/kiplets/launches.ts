/**
 * The Kiplets that wallets have opened. Each launch has a token, with which the Kiplet's page identifies itself.
 */
import { randomUUID } from 'node:crypto';
import type { State } from '../call';
import type { Json } from '../json';

export interface Launch {
  kiplet: string;
  /** The wallet's request: `account`, `nodetype`, and the data for the Kiplet. */
  body: Json;
}

/** `true` if the wallet uses a node from the deployment's settings instead of the sandbox's own. */
export function isElsewhere({ body }: Launch, { nodes, ledger }: Pick<State, 'nodes' | 'ledger'>): boolean {
  const isAmong = (all: State['nodes'] | undefined) =>
    Object.entries(all ?? {}).some(([key, list]) => key === body.nodetype && list.includes(String(body.nodewss)));
  return isAmong(nodes) && !isAmong(ledger?.settings.nodes);
}

export class Launches {
  private readonly byToken = new Map<string, Launch>();

  add(launch: Launch): string {
    const token = randomUUID();
    this.byToken.set(token, launch);
    return token;
  }

  get(token: string | null): Launch | undefined {
    return this.byToken.get(token ?? '');
  }

  /** Returns the identifiers of the Kiplets, the last opened one first. */
  recent(): string[] {
    return [...new Set([...this.byToken.values()].map(({ kiplet }) => kiplet).reverse())];
  }
}
