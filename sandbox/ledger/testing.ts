/**
 * For tests whose time is their own: wallets in the same process, without a network in between.
 */
import type { LedgerNode } from './node';

/** Milliseconds, one way. */
const DISTANCE = 20;

/** In place of `WebSocket`. Counts what leaves the wallet. */
export function socketsTo(node: LedgerNode) {
  const traffic = { connections: 0, requests: [] as Record<string, unknown>[] };

  class NodeSocket {
    onopen: (() => void) | null = null;
    onmessage: ((event: { data: string }) => void) | null = null;
    onclose: (() => void) | null = null;
    onerror: (() => void) | null = null;
    private readonly session;
    private isClosed = false;

    constructor(address: string) {
      const { pathname, search } = new URL(address);
      traffic.connections += 1;
      const transmit = (message: object) => this.later(() => this.onmessage?.({ data: JSON.stringify(message) }));
      const disconnect = () => this.later(() => this.close());
      this.session = node.connect(pathname + search, transmit, disconnect);
      this.later(() => (this.session ? this.onopen?.() : this.close()));
    }

    send(text: string): void {
      const request = JSON.parse(text);
      traffic.requests.push(request);
      this.later(async () => {
        const answer = this.session && (await node.handle(this.session, request));
        if (answer) this.session?.send(answer);
      });
    }

    close(): void {
      if (this.isClosed) return;
      this.isClosed = true;
      if (this.session) node.sessions.delete(this.session);
      this.onclose?.();
    }

    private later(act: () => void): void {
      setTimeout(() => this.isClosed || act(), DISTANCE);
    }
  }

  return { NodeSocket: NodeSocket as unknown as typeof WebSocket, traffic };
}
