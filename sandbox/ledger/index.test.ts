/*
 * Starts one sandbox server for all tests here and checks it from outside, over WebSockets and
 * HTTP, and from inside, by reading its ledgers. The tests share its state: closed ledgers,
 * refused paths and funded accounts remain until the server is closed at the end.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { WebSocket } from 'ws';
import { LedgerClient, type SocketClass } from '#/platform/ledger-client';
import { accounts } from '../fixtures/accounts';
import { findAccount } from './accounts';
import { type LedgerServer, startLedger } from './index';
import { View } from './view';

let server: LedgerServer;
beforeAll(async () => {
  // No timer closes ledgers, so a test that needs a fresh one has to close it.
  server = await startLedger({ closeSeconds: 0 });
});
afterAll(() => server.close());

test('the app finds a node for each network, and tries the next one when a node closes the connection', async () => {
  for (const [key, nodes] of Object.entries(server.settings.nodes)) {
    const { id } = server.node.ledger(key).network;
    // Clients refuse a node whose last ledger is old.
    server.node.closeLedger(key);
    // With a short limit, the client might already use the second node on a busy machine.
    const client = new LedgerClient(nodes, { attemptSeconds: 60 }, WebSocket as unknown as SocketClass);
    await new Promise<void>((resolve) => client.once('online', resolve));
    expect(client.server.networkId).toBe(id);
    if (nodes.length > 1) {
      const [first = ''] = nodes;
      // Refusing the path has to come before hanging up. Otherwise the client could reconnect to
      // the first node, and the check for the second address would fail.
      server.refused.add(new URL(first).pathname);
      server.hangUp(new URL(first).pathname);
      await new Promise<void>((resolve) => client.once('online', resolve));
      expect(client.server.uri).toBe(nodes[1]);
    }
    client.destroy();
  }
});

test.each(['MAINNET', 'XAHAU'])(
  'the latest payments of alice on %s are spread over weeks, and each has a memo and two known parties',
  (key) => {
    const { transactions, last } = server.node.ledger(key);
    const known: string[] = Object.values(accounts).flatMap((account) => ('name' in account ? account.address : []));
    // The map keeps the order in which ledgers took the transactions in, so the slice holds the
    // newest 14 and payments[0] below is the oldest payment among them.
    const latest = [...transactions.values()].filter((each) => each.accounts.has(accounts.alice.address)).slice(-14);
    const payments = latest.filter(({ tx }) => tx.TransactionType === 'Payment');
    expect(payments.length).toBeGreaterThan(10);
    expect(
      payments.every(({ tx }) => tx.Memos && known.includes(tx.Account) && known.includes(String(tx.Destination))),
    ).toBe(true);
    expect(last.closeTime - (payments[0]?.ledger.closeTime ?? 0)).toBeGreaterThan(5 * 7 * 86_400);
  },
);

/**
 * Its balance is compared exactly (20 units are 20000000 drops), so this address must have no
 * account on these networks beforehand.
 */
const stranger = 'rPT1Sjq2YGrBMTttX4GZHjKu9dyfzbpAYe';

// Rows without a path use the faucet address with the random part. The last row expects no account
// at all, hence no balance.
test.each([
  ['TESTNET', 'by hand', '/sandbox/fund', {}, '20000000'],
  ['DEVNET', 'from a page that was told the address', undefined, { Origin: 'null' }, '20000000'],
  ['XAHAU', 'from no other page', '/sandbox/fund', { Origin: 'http://elsewhere.example' }, undefined],
])('funds an account on %s %s', async (network, _, path, headers, balance) => {
  const url = path ? server.url.replace('ws:', 'http:') + path : server.faucetUrl;
  await fetch(url, { method: 'POST', headers, body: JSON.stringify({ address: stranger, units: 20, network }) });
  const account = findAccount(new View(server.node.ledger(network).entries), stranger);
  expect(account?.Balance).toBe(balance);
});

test('an invalid message ends neither the connection nor the process', async () => {
  const socket = new WebSocket(`${server.url}/proxy/${new URL(server.url).host}/testnet/1?user_id=x`);
  const next = () => new Promise((resolve) => socket.once('message', (data) => resolve(JSON.parse(String(data)))));
  await new Promise((resolve) => socket.once('open', resolve));
  // The first two become empty requests, the array has no command, "toString" is a name that plain
  // objects inherit, and the last has an object where a hash belongs.
  for (const text of ['{', 'null', '[]', '{"command":"toString"}', '{"command":"tx","transaction":{}}']) {
    socket.send(text);
    expect(await next()).toMatchObject({ status: 'error' });
  }
  // A valid request on the same socket shows that the connection survived.
  socket.send(JSON.stringify({ command: 'account_info', account: accounts.alice.address }));
  expect(await next()).toMatchObject({ status: 'success' });
  socket.terminate();
});
