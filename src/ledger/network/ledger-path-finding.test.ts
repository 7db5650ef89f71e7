/*
 * Runs path searches against a simulated node and moves the clock by hand, so that limits of
 * seconds and minutes pass at once. The node first offers one way in dollars and one in drops. The
 * tests then send updates, close the socket or replace the node's answers, and a result is the mix
 * of all of these, kept by currency code.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { idleNode } from '#/platform/ledger-client/testing';
import { LedgerPathFinding } from './ledger-path-finding';
import { NodeRefusal } from './node-refusal';
import { connectApp } from './testing';

const wait = (milliseconds: number) => vi.advanceTimersByTimeAsync(milliseconds);
const dollars = (value: string, issuer = 'rBank') => ({
  source_amount: { currency: 'USD', issuer, value },
  paths_computed: [[{ account: issuer, type: 1 }]],
});
const drops = { source_amount: '2500000', paths_computed: [[{ currency: 'USD', type: 48 }]] };

let node: Awaited<ReturnType<typeof connectApp>>;
let finding: LedgerPathFinding;
const expired = vi.fn();
beforeEach(async () => {
  node = await connectApp({ path_find: { alternatives: [dollars('5.1'), drops] } });
  finding = new LedgerPathFinding();
  // The tests share this mock. `mockClear` forgets earlier calls and returns the mock itself,
  // which becomes the listener.
  finding.on('expire', expired.mockClear());
});
afterEach(() => {
  vi.useRealTimers();
});

const sent = () => node.sockets[0]?.sent.filter(({ command }) => command === 'path_find') ?? [];
const search = () => finding.request({ currency: 'XRP', value: '1.5' }, 'rPayer', 'rPayee');
const tell = (news: object, id = sent().at(-1)?.id) => node.sockets[0]?.receive({ type: 'path_find', id, ...news });

test('newer updates replace older ones, until the search is complete and its result expires', async () => {
  const found = search();
  await wait(100);
  expect(sent()[0]).toMatchObject({ subcommand: 'create', source_account: 'rPayer', destination_amount: '1500000' });
  tell({ alternatives: [dollars('1')], full_reply: true }, 'another');
  tell({ alternatives: [dollars('5')], full_reply: true });
  expect(await found).toEqual([dollars('5'), drops]);
  expect(sent()[1]).toMatchObject({ subcommand: 'close' });
  // The result lives for 60 seconds from the end of the search: 59 are too few, and 60.1 are
  // enough.
  await wait(59_000);
  expect(expired).not.toHaveBeenCalled();
  await wait(1100);
  expect(expired).toHaveBeenCalledOnce();
});

test('each issuer is a way of its own and is named, unless a way needs tokens of several issuers', async () => {
  const [bank, mint] = [dollars('5', 'rBank'), dollars('6', 'rMint')];
  const fromPayer = (way: typeof bank) => ({ ...way, source_amount: { ...way.source_amount, issuer: 'rPayer' } });
  const euros = { currency: 'EUR', issuer: 'rPayer', value: '4' };
  const mixed = { source_amount: euros, paths_computed: [...bank.paths_computed, ...mint.paths_computed] };
  const found = search();
  await wait(100);
  // The update replaces the dollar way of the first answer with two. `drops` keeps its place after
  // them, and the euros stay with rPayer because their paths begin at both rBank and rMint.
  tell({ alternatives: [fromPayer(bank), fromPayer(mint), mixed], full_reply: true });
  expect(await found).toEqual([bank, mint, drops, mixed]);
});

test('a search ends after some time, even if the node continues', async () => {
  const found = search();
  await wait(7100);
  expect(await found).toEqual([dollars('5.1'), drops]);
  finding.close();
  await wait(60_000);
  expect(expired).not.toHaveBeenCalled();
});

test('a search that has found nothing gets more time, unless there is another way to pay', async () => {
  node.nodes[node.sockets[0]?.url ?? ''] = { ...idleNode, path_find: { alternatives: [], full_reply: false } };
  const found = search();
  await wait(9000);
  // An empty update doesn't end the search after its 7 seconds. The next one does, though it isn't
  // a full reply.
  tell({ alternatives: [], full_reply: false });
  tell({ alternatives: [drops], full_reply: false });
  expect(await found).toEqual([drops]);

  const another = search();
  // This is read only when the 7 seconds are over, so it still counts for a search that is
  // running.
  finding.isPatient = false;
  await wait(7100);
  expect(await another).toEqual([]);
});

test('a search goes on with the next node if the connection is lost', async () => {
  const address = node.sockets[0]?.url ?? '';
  const found = search();
  await wait(100);
  node.nodes[address] = { ...idleNode, path_find: { alternatives: [drops], full_reply: true } };
  node.sockets[0]?.close();
  // 5.1 seconds are less than the limit of 7, so the second node's full reply ends the search. The
  // dollars come from the first node.
  await wait(5000);
  expect(await found).toEqual([dollars('5.1'), drops]);
});

test('a node that sends no updates is asked only once', async () => {
  const address = node.sockets[0]?.url ?? '';
  node.nodes[address] = {
    ...idleNode,
    path_find: { error: 'unknownCmd' },
    ripple_path_find: { alternatives: [drops] },
  };
  const found = search();
  await wait(100);
  expect(await found).toEqual([drops]);

  node.nodes[address] = {
    ...idleNode,
    path_find: { error: 'unknownCmd' },
    ripple_path_find: { error: 'noPermission' },
  };
  const refusal = expect(search()).rejects.toBeInstanceOf(NodeRefusal);
  await wait(100);
  await refusal;
});

test('a search that was closed or replaced returns nothing', async () => {
  // The second request replaces this one before its answer is in, hence the message in small
  // letters. The second is already waiting for updates when it is closed.
  const first = expect(search()).rejects.toThrow('canceled');
  const second = expect(search()).rejects.toThrow('CANCELED');
  await wait(100);
  finding.close();
  await Promise.all([first, second]);
});
