/**
 * Connects wallets to the node within the same process, for tests that control the clock.
 */
import { paces } from '#/platform/ledger-client/pace';
import type { Ledger, Metadata } from './ledger';
import type { LedgerNode } from './node';

/** The time that a message takes, in milliseconds. */
const DISTANCE = 20;

/** Replaces `WebSocket`. It counts the requests of the wallet, and how often a node has shut it out. */
export function socketsTo(node: LedgerNode) {
  const traffic = { connections: 0, shutOuts: 0, requests: [] as Record<string, unknown>[] };
  // Each test begins without any requests on record.
  paces.clear();

  class NodeSocket {
    onopen: (() => void) | null = null;
    onmessage: ((event: { data: string }) => void) | null = null;
    onclose: ((event: { code: number }) => void) | null = null;
    onerror: (() => void) | null = null;
    private readonly session;
    private isClosed = false;

    constructor(address: string) {
      const { pathname, search } = new URL(address);
      traffic.connections += 1;
      const transmit = (message: object) => this.later(() => this.onmessage?.({ data: JSON.stringify(message) }));
      const disconnect = (code?: number) => {
        if (code) traffic.shutOuts += 1;
        this.later(() => this.close(code));
      };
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

    close(code = 1000): void {
      if (this.isClosed) return;
      this.isClosed = true;
      if (this.session) node.sessions.delete(this.session);
      this.onclose?.({ code });
    }

    private later(act: () => void): void {
      setTimeout(() => this.isClosed || act(), DISTANCE);
    }
  }

  return { NodeSocket: NodeSocket as unknown as typeof WebSocket, traffic };
}

/** Adds failed offers to an account's history. The app doesn't show them. */
export function addFailures(ledger: Ledger, address: string, count: number): void {
  for (let number = 0; number < count; number += 1) {
    const hash = number.toString(16).toUpperCase().padStart(64, '0');
    const tx = { TransactionType: 'OfferCreate', Account: address, Fee: '10', Sequence: number, SigningPubKey: '' };
    const meta: Metadata = {
      AffectedNodes: [],
      TransactionIndex: 1000 + number,
      TransactionResult: 'tecUNFUNDED_OFFER',
    };
    const accounts = new Set([address]);
    ledger.transactions.set(hash, { hash, blob: '', tx, meta, accounts, ledger: ledger.last, ctid: '' });
  }
}
