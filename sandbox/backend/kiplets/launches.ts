/**
 * Kiplets that wallets have opened. The token that each launch gets is what its page shows for itself.
 */
import { randomUUID } from 'node:crypto';
import type { State } from '../call';
import type { Json } from '../json';

export interface Launch {
  kiplet: string;
  /** What the wallet said: `account`, `nodetype`, and whatever the opener wanted the Kiplet to know. */
  body: Json;
}

/** Whether the wallet uses a node that the deployment has named in place of the sandbox's own. */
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

  get(token: string | null = ''): Launch | undefined {
    return this.byToken.get(token ?? '');
  }

  /** Identifiers, the latest first. */
  recent(): string[] {
    return [...new Set([...this.byToken.values()].map(({ kiplet }) => kiplet).reverse())];
  }
}
