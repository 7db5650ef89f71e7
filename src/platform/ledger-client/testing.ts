/**
 * For tests: simulates ledger nodes without a network.
 */
import { paces } from './pace';
import type { Message } from './pending-requests';
import { progresses } from './progress';

/** The node's answer to each command. It doesn't answer commands that are missing here. */
export type Answers = Record<string, Message | ((request: Message) => Message | undefined) | undefined>;

/** A node that is up to date and answers nothing else. */
export const idleNode: Answers = {
  subscribe: { ledger_index: 100, fee_base: 12 },
  server_info: { info: { pubkey_node: 'n9' } },
  ping: {},
};

const DELAY_MS = 10;

/** Replaces `WebSocket`. There is a node at each address, and a test may change the nodes at any time. */
export function fakeNodes(nodes: Record<string, Answers | undefined>) {
  const sockets: FakeSocket[] = [];
  // Each test begins without any requests or ledgers on record.
  paces.clear();
  progresses.clear();

  class FakeSocket {
    onopen: (() => void) | null = null;
    onmessage: ((event: { data: string }) => void) | null = null;
    onclose: ((event: { code: number }) => void) | null = null;
    onerror: (() => void) | null = null;
    readonly sent: Message[] = [];

    constructor(readonly url: string) {
      if (!url.startsWith('ws')) throw new SyntaxError('no address');
      sockets.push(this);
      setTimeout(() => (nodes[url] ? this.onopen?.() : this.onerror?.()), DELAY_MS);
    }

    send(text: string) {
      const request: Message = JSON.parse(text);
      this.sent.push(request);
      const answer = nodes[this.url]?.[String(request.command)];
      const result = typeof answer === 'function' ? answer(request) : answer;
      if (result) setTimeout(() => this.reply(request, result), DELAY_MS);
    }

    reply({ id }: Message, result: Message) {
      const status = 'error' in result ? 'error' : 'success';
      this.receive({ id, type: 'response', status, ...(status === 'error' ? result : { result }) });
    }

    receive(message: unknown) {
      this.onmessage?.({ data: JSON.stringify(message) });
    }

    close(code = 1000) {
      this.onclose?.({ code });
    }
  }

  return { FakeSocket: FakeSocket as unknown as typeof WebSocket, sockets };
}
