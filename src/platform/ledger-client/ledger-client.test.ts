import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { LedgerClient, type SocketClass } from './index';

type Message = Record<string, unknown>;

/** Nodes by address, each with its answers. A node without answers stays silent. */
let nodes: Record<string, Record<string, Message | undefined> | undefined>;
let sockets: FakeSocket[];

class FakeSocket {
  onopen: (() => void) | null = null;
  onmessage: ((event: { data: string }) => void) | null = null;
  onclose: (() => void) | null = null;
  onerror: (() => void) | null = null;
  readonly sent: Message[] = [];

  constructor(readonly url: string) {
    if (!url.startsWith('ws')) throw new SyntaxError('no address');
    sockets.push(this);
    setTimeout(() => (nodes[url] ? this.onopen?.() : this.onerror?.()), 10);
  }

  send(text: string) {
    const request = JSON.parse(text);
    this.sent.push(request);
    const result = nodes[this.url]?.[request.command];
    if (result) setTimeout(() => this.receive({ id: request.id, status: 'success', type: 'response', result }), 10);
  }

  receive(message: Message) {
    this.onmessage?.({ data: JSON.stringify(message) });
  }

  close() {
    this.onclose?.();
  }
}

const answers = {
  subscribe: { ledger_index: 100, fee_base: 12 },
  server_info: { info: { pubkey_node: 'n9', network_id: 1 } },
  ping: {},
};

function connect(endpoints: string | string[]) {
  const client = new LedgerClient(endpoints, {}, FakeSocket as unknown as SocketClass);
  const events: string[] = [];
  for (const event of ['online', 'offline', 'error', 'round'] as const) client.on(event, () => events.push(event));
  return { client, events };
}

beforeEach(() => {
  vi.useFakeTimers();
  sockets = [];
});
afterEach(() => vi.useRealTimers());

test('goes on until a node answers, and knows the ledger and fees once online', async () => {
  nodes = { 'ws://silent': {}, 'ws://good': answers };
  const { client, events } = connect(['ws://gone', 'ws://silent', 'ws://good']);
  const reply = client.send({ id: 7, command: 'ping' });
  await vi.advanceTimersByTimeAsync(3200);
  expect(events).toEqual(['online']);
  expect(client.getState()).toMatchObject({
    online: true,
    server: { uri: 'ws://good', publicKey: 'n9', networkId: 1 },
    ledger: { last: 100 },
    fee: { last: 12, avg: 12 },
  });
  await expect(reply).resolves.toEqual({ id: 7 });
  client.destroy();
});

test('a silent node is given up, and what waits is asked again elsewhere', async () => {
  nodes = { 'ws://a': answers };
  const { client, events } = connect('ws://a');
  await vi.advanceTimersByTimeAsync(100);
  nodes['ws://a'] = { subscribe: answers.subscribe, server_info: answers.server_info, tx: { hash: 'AB' } };
  const reply = client.send({ command: 'unanswered' }, { timeoutSeconds: 30 });
  const rejected = expect(reply).rejects.toThrow('"unanswered"');
  await vi.advanceTimersByTimeAsync(11_000);
  expect(events).toEqual(['online', 'offline', 'online']);
  expect(sockets.at(-1)?.sent.map(({ command }) => command)).toContain('unanswered');
  await vi.advanceTimersByTimeAsync(30_000);
  await rejected;
  client.destroy();
});

test('a node that refuses or knows no ledger is passed over', async () => {
  nodes = { 'ws://refuses': { ...answers, subscribe: undefined }, 'ws://empty': { ...answers, subscribe: {} } };
  nodes['ws://good'] = answers;
  const { client, events } = connect(['ws://refuses', 'ws://empty', 'ws://good']);
  await vi.advanceTimersByTimeAsync(50);
  sockets[0]?.receive({ id: sockets[0].sent[0]?.id, status: 'error', error: 'noPermission' });
  await vi.advanceTimersByTimeAsync(100);
  expect([events, client.getState().server.uri]).toEqual([['online'], 'ws://good']);
  client.destroy();
});

test('a client that is closed when it goes offline stays closed', async () => {
  nodes = { 'ws://a': answers };
  const { client, events } = connect('ws://a');
  client.on('offline', () => client.close());
  await vi.advanceTimersByTimeAsync(100);
  sockets[0]?.close();
  await vi.advanceTimersByTimeAsync(20_000);
  expect([events, sockets.length]).toEqual([['online', 'offline'], 1]);
  client.reopen();
  await vi.advanceTimersByTimeAsync(100);
  expect(events).toEqual(['online', 'offline', 'online']);
  client.destroy();
});

test('a round without success is told, and another follows', async () => {
  nodes = {};
  const { client, events } = connect('ws://gone');
  await vi.advanceTimersByTimeAsync(100);
  expect([events, sockets.length]).toEqual([['round'], 3]);
  await vi.advanceTimersByTimeAsync(5100);
  expect(events).toEqual(['round', 'round']);
  client.destroy();
  const { events: invalid } = connect('nonsense');
  await vi.advanceTimersByTimeAsync(10_000);
  expect(invalid).toEqual(['error']);
});

test('errors of the node are answers, and streams are events', async () => {
  nodes = { 'ws://a': answers };
  const { client } = connect('ws://a');
  const transactions: Message[] = [];
  client.on('transaction', (message) => transactions.push(message));
  await vi.advanceTimersByTimeAsync(100);
  const reply = client.send({ id: 'x', command: 'account_info' });
  const [socket] = sockets;
  socket?.receive({ id: 'x', status: 'error', type: 'response', error: 'actNotFound', error_code: 19 });
  socket?.receive({ type: 'transaction', transaction: { hash: 'AB' } });
  socket?.receive({ type: 'ledgerClosed', ledger_index: 101, fee_base: 20 });
  await expect(reply).resolves.toEqual({ id: 'x', error: 'actNotFound', error_code: 19 });
  expect(transactions).toHaveLength(1);
  expect(client.getState()).toMatchObject({ ledger: { last: 101 }, fee: { last: 20, avg: 16 } });
  const pending = client.send({ command: 'late' });
  client.destroy();
  await expect(pending).rejects.toThrow('closed');
});
