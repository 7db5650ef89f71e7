/*
 * Runs the ledger client against scripted nodes and a faked clock, so that minutes or weeks of
 * waiting, reconnecting and ageing pass at once. A test fills `nodes` with the answers for each
 * address, then calls `connect`, which builds a client on fake sockets and records its main
 * events. While the client runs, the test changes `nodes`, closes sockets or injects messages,
 * advances the timers, and compares events, state and sent requests. `nodes` and `sockets` are
 * shared by the whole file: `nodes` must be set before `connect`, and `sockets` belongs to the
 * latest `connect`.
 */
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { LedgerClient, type Message } from './index';
import { ledgerEpoch, ledgerNow } from './ledger-clock';
import { type Answers, fakeNodes, idleNode } from './testing';

/**
 * Change an entry in place to affect a client that is already connected, because its fake sockets
 * work with this very object. Assigning a new object only matters for the next `connect`.
 */
let nodes: Record<string, Answers | undefined>;
let sockets: ReturnType<typeof fakeNodes>['sockets'];

function connect(endpoints: string | string[], options = {}) {
  const fake = fakeNodes(nodes);
  sockets = fake.sockets;
  const client = new LedgerClient(endpoints, options, fake.FakeSocket);
  const events: string[] = [];
  // Other events, such as "gap" and "transaction", aren't recorded, so the exact comparisons of
  // `events` don't depend on them.
  for (const event of ['online', 'offline', 'error', 'round'] as const) client.on(event, () => events.push(event));
  return { client, events, SocketClass: fake.FakeSocket };
}

beforeEach(() => {
  // This fakes `Date` as well as the timers, so the ages in `KnownLedger` and the ledger's clock
  // move with the advanced time.
  vi.useFakeTimers();
});
afterEach(() => vi.useRealTimers());

test('tries nodes until one answers, and then knows the newest ledger and its fees', async () => {
  const server_info = { info: { pubkey_node: 'n9', network_id: '1' } };
  nodes = { 'ws://silent': {}, 'ws://good': { ...idleNode, server_info } };
  const { client, events } = connect(['ws://gone', 'ws://silent', 'ws://good']);
  // Sent before any node is online, so the request has to wait through the failed attempts. The
  // caller's own `id` must still come back in the reply.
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

test('leaves a node that stops answering, and repeats waiting requests on another one', async () => {
  nodes = { 'ws://a': idleNode };
  const { client, events } = connect('ws://a');
  await vi.advanceTimersByTimeAsync(100);
  // A new connection still gets through its first questions with these answers, but the command
  // below gets no reply. So the client can come online again while the request stays open.
  nodes['ws://a'] = { subscribe: idleNode.subscribe, server_info: idleNode.server_info, tx: { hash: 'AB' } };
  const reply = client.send({ command: 'unanswered' }, { timeoutSeconds: 30 });
  // The expectation is attached before the time advances. Otherwise the promise would reject
  // within the next steps without a handler, and the run would report that.
  const rejected = expect(reply).rejects.toThrow('"unanswered"');
  await vi.advanceTimersByTimeAsync(11_000);
  expect(events).toEqual(['online', 'offline', 'online']);
  expect(sockets.at(-1)?.sent.map(({ command }) => command)).toContain('unanswered');
  await vi.advanceTimersByTimeAsync(30_000);
  await rejected;
  client.destroy();
});

test('leaves a silent node soon, even if the clock was set back', async () => {
  nodes = { 'ws://a': idleNode };
  const { client, events } = connect('ws://a');
  await vi.advanceTimersByTimeAsync(100);
  nodes['ws://a'] = {};
  // Only the clock jumps; the timers don't run. Silence that is measured with `Date.now()` would
  // be negative for an hour here, and the node would be kept.
  vi.setSystemTime(Date.now() - 3_600_000);
  await vi.advanceTimersByTimeAsync(10_000);
  expect(events).toEqual(['online', 'offline']);
  client.destroy();
});

test('skips a node that refuses the client or has no ledger', async () => {
  // The first node leaves `subscribe` unanswered, so that the test can send the refusal by hand.
  // The second one answers it, but with neither an index nor a fee.
  nodes = { 'ws://refuses': { ...idleNode, subscribe: undefined }, 'ws://empty': { ...idleNode, subscribe: {} } };
  nodes['ws://good'] = idleNode;
  const { client, events } = connect(['ws://refuses', 'ws://empty', 'ws://good']);
  await vi.advanceTimersByTimeAsync(50);
  // The refusal carries the `id` of the request that was really sent, because the client must
  // recognize it as the answer to its first question.
  sockets[0]?.receive({ id: sockets[0].sent[0]?.id, status: 'error', error: 'noPermission' });
  await vi.advanceTimersByTimeAsync(100);
  expect([events, client.getState().server.uri]).toEqual([['online'], 'ws://good']);
  client.destroy();
});

test('heeds nothing that arrives on a connection after its end', async () => {
  nodes = { 'ws://a': idleNode };
  const { client, events } = connect('ws://a');
  await vi.advanceTimersByTimeAsync(100);
  sockets[0]?.close();
  await vi.advanceTimersByTimeAsync(100);
  const settled = vi.fn();
  client.send({ id: 'x', command: 'ask' }).then(settled, () => undefined);
  // `late` is the closed connection and `present` its replacement. Both get a reply with the same
  // `id`, so a client that looked only at the `id` would settle the request too early. The old
  // index 99 and the second `close` must change neither the state nor the events.
  const [late, present] = sockets;
  late?.reply({ id: 'x' }, {});
  late?.receive({ type: 'ledgerClosed', ledger_index: 99 });
  late?.close();
  await vi.advanceTimersByTimeAsync(100);
  expect([events, client.getState().ledger.last]).toEqual([['online', 'offline', 'online'], 100]);
  expect(settled).not.toHaveBeenCalled();
  present?.reply({ id: 'x' }, {});
  // Advancing by nothing lets the waiting promise callbacks run, so that `settled` can be counted.
  await vi.advanceTimersByTimeAsync(0);
  expect(settled).toHaveBeenCalledOnce();
  client.destroy();
});

test('stays closed if a listener closes it because it is offline', async () => {
  nodes = { 'ws://a': idleNode };
  const { client, events } = connect('ws://a');
  // The client is closed in the middle of its own "offline" event. It must not plan another
  // attempt after the listeners have returned, so there is still one socket after 20 seconds.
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

test('reports a round without success, and tries again after longer and longer pauses', async () => {
  nodes = {};
  const { client, events } = connect(['ws://gone', 'ws://away']);
  // Counts new sockets, one for each attempt at an address. With two addresses, a full round adds
  // 2.
  const attemptsIn = async (seconds: number) => {
    const before = sockets.length;
    await vi.advanceTimersByTimeAsync(seconds * 1000);
    return sockets.length - before;
  };
  // At least 8 attempts are four rounds in the first minute. Ten minutes later the pauses have
  // grown: at most 110 attempts in 600 seconds are 55 rounds, or one in about 11 seconds.
  expect(await attemptsIn(60)).toBeGreaterThanOrEqual(8);
  expect(events.slice(0, 2)).toEqual(['round', 'round']);
  await attemptsIn(600);
  expect(await attemptsIn(600)).toBeLessThanOrEqual(110);
  // Somebody may be looking at the app, so no pause is long.
  expect(await attemptsIn(20)).toBeGreaterThanOrEqual(2);

  // While a request waits, each pause is a few seconds, and "try again" ends it at once.
  void client.send({ command: 'fee' }).catch(() => undefined);
  expect(await attemptsIn(5.1)).toBeGreaterThanOrEqual(2);
  expect(await attemptsIn(20)).toBeGreaterThanOrEqual(6);
  client.close();
  client.reopen();
  // Both addresses are tried twice within a tenth of a second, so reopening must also drop the
  // long pauses that had built up.
  expect(await attemptsIn(0.1)).toBe(4);
  client.destroy();
});

// The node is tried at both ends of the list, because its place decides how many other addresses
// fail before its turn. A "round" among the events would mean that the short absence was reported
// as a problem.
test.each(['ws://first', 'ws://last'])('reports no problem if it finds %s again within seconds', async (url) => {
  nodes = { [url]: idleNode };
  const { client, events } = connect(['ws://first', 'ws://other', 'ws://last']);
  await vi.advanceTimersByTimeAsync(10_000);
  delete nodes[url];
  sockets.at(-1)?.close();
  await vi.advanceTimersByTimeAsync(1000);
  nodes[url] = idleNode;
  await vi.advanceTimersByTimeAsync(10_000);
  expect(events).toEqual(['online', 'offline', 'online']);
  client.destroy();
});

test('returns soon to a node after many short connections', async () => {
  nodes = {};
  const { client } = connect('ws://a');
  // Each cycle takes 40 seconds: 25 with the node and 15 without it. If the pauses grew from one
  // cycle to the next, the client would miss one of the later 25 seconds and be offline at the
  // check.
  for (let connections = 0; connections < 10; connections += 1) {
    nodes['ws://a'] = idleNode;
    await vi.advanceTimersByTimeAsync(25_000);
    expect(client.getState().online).toBe(true);
    delete nodes['ws://a'];
    sockets.at(-1)?.close();
    await vi.advanceTimersByTimeAsync(15_000);
  }
  client.destroy();
});

// The columns are the name, the node's answers, the code with which it closes, and the seconds
// from "online" to that close. The last two matter only if the client gets online.
test.each<[string, Answers, number, number]>([
  ['shuts it out', idleNode, 1008, 10],
  ['ends each connection at once', idleNode, 1006, 0],
  ['refuses each connection', { ...idleNode, subscribe: { error: 'slowDown' } }, 1000, 0],
])('rarely returns to a node that %s, and reports the problem', async (_, node, code, seconds) => {
  nodes = { 'ws://a': node };
  const { client, events } = connect('ws://a');
  client.on('online', () => setTimeout(() => sockets.at(-1)?.close(code), seconds * 1000));
  await vi.advanceTimersByTimeAsync(600_000);
  expect(events).toContain('round');
  const before = sockets.length;
  await vi.advanceTimersByTimeAsync(600_000);
  // At most 7 attempts in ten minutes are one in about 86 seconds, far fewer than for nodes that
  // are merely absent. The first ten minutes let the pauses grow before the count begins.
  expect(sockets.length - before).toBeLessThanOrEqual(7);
  client.destroy();
});

test('skips an invalid address, and reports it only if there is no other one', async () => {
  nodes = { 'ws://good': idleNode };
  const { client, events } = connect(['nonsense', 'ws://good']);
  // This client has nothing but the invalid address. It must emit a single "error" and no "round",
  // because trying again can't help.
  const { events: invalid } = connect('nonsense');
  await vi.advanceTimersByTimeAsync(10_000);
  expect([events, invalid]).toEqual([['online'], ['error']]);
  client.destroy();
});

test('returns the errors of a node as answers, and emits its streams as events', async () => {
  nodes = { 'ws://a': idleNode };
  const { client } = connect('ws://a');
  const transactions: Message[] = [];
  client.on('transaction', (message) => transactions.push(message));
  await vi.advanceTimersByTimeAsync(100);
  const reply = client.send({ id: 'x', command: 'account_info' });
  const [socket] = sockets;
  // An error from the node resolves the promise instead of rejecting it, and `status` and `type`
  // are removed from the answer. Only failures of the client itself reject, such as the `destroy`
  // below.
  socket?.receive({ id: 'x', status: 'error', type: 'response', error: 'actNotFound', error_code: 19 });
  socket?.receive({ type: 'transaction', transaction: { hash: 'AB' } });
  // The average fee becomes 16, from (12 + 20) / 2. The time 800,000,000 plus `ledgerEpoch` is
  // 06:13:20 on the expected day, and the 5 seconds that pass afterwards give 06:13:25, whatever
  // the device's clock says.
  socket?.receive({ type: 'ledgerClosed', ledger_index: 101, fee_base: 20, ledger_time: 800_000_000 });
  await expect(reply).resolves.toEqual({ id: 'x', error: 'actNotFound', error_code: 19 });
  expect(transactions).toHaveLength(1);
  expect(client.getState()).toMatchObject({ ledger: { last: 101 }, fee: { last: 20, avg: 16 } });
  await vi.advanceTimersByTimeAsync(5000);
  expect(new Date(ledgerNow()).toISOString()).toBe('2025-05-08T06:13:25.000Z');
  const pending = client.send({ command: 'late' });
  client.destroy();
  await expect(pending).rejects.toThrow('closed');
});

test('reports once that a node has left out ledgers', async () => {
  nodes = { 'ws://a': idleNode };
  const { client } = connect('ws://a');
  const gap = vi.fn();
  client.on('gap', gap);
  await vi.advanceTimersByTimeAsync(100);
  const gapsAfter = (ledger_index: number) => {
    sockets[0]?.receive({ type: 'ledgerClosed', ledger_index });
    return gap.mock.calls.length;
  };
  // The numbers are the total of gaps so far. The repeated 102 isn't a gap; 110 leaves out 103 to
  // 109 and counts once; 111 follows 110, so the total stays 1.
  expect([101, 102, 102, 110, 111].map(gapsAfter)).toEqual([0, 0, 0, 1, 1]);
  client.destroy();
});

/** Connects a client, and skips the two requests with which it checks the node. */
async function greeted() {
  nodes = { 'ws://a': { ...idleNode, ask: {} } };
  const { client } = connect('ws://a');
  await vi.advanceTimersByTimeAsync(100);
  // `canWait` is passed twice: the option is what the client asks, and the field in the message
  // lets `asked` see which kind was sent. Requests without the field, such as the first two, are
  // left out there.
  const ask = (count: number, canWait = false) => {
    for (let i = 0; i < count; i += 1)
      client.send({ command: 'ask', canWait }, { canWait: () => canWait }).catch(() => undefined);
  };
  const asked = () => (sockets[0]?.sent ?? []).flatMap(({ canWait }) => canWait ?? []);
  return { client, ask, asked };
}

test('keeps to the limit of a node, and first sends what people wait for', async () => {
  const { client, ask, asked } = await greeted();
  const times = (count: number, canWait: boolean) => Array(count).fill(canWait);
  ask(40, true);
  ask(40);
  // 48 requests go out at once, which makes 50 with the two that check the node. Those that can
  // wait stop at 23 although they were asked for first, and this leaves room for 25 urgent ones.
  const first = [...times(23, true), ...times(25, false)];
  expect(asked()).toEqual(first);
  await vi.advanceTimersByTimeAsync(10_000);
  // The 15 urgent requests that are left go next, and only then the 24th that can wait: 48 + 15 +
  // 1 = 64.
  expect(asked().slice(0, 64)).toEqual([...first, ...times(15, false), true]);
  await vi.advanceTimersByTimeAsync(10_000);
  expect(asked()).toHaveLength(80);
  client.destroy();
});

test('repeats a request that the node has lost, but not while it waits for its turn or for a long answer', async () => {
  const { client, ask } = await greeted();
  const timesOf = (command: string) => sockets[0]?.sent.filter((request) => request.command === command).length;
  const lose = (command: string) => client.send({ command }, { mayRepeat: () => true }).catch(() => undefined);
  // 50 requests exceed the 48 that may go at once, so "waiting" has to queue. The time until its
  // repetition must count from when it is sent, not from when it is asked for.
  ask(50);
  lose('waiting');
  await vi.advanceTimersByTimeAsync(17_000);
  expect(timesOf('waiting')).toBe(1);
  await vi.advanceTimersByTimeAsync(3000);
  expect(timesOf('waiting')).toBe(2);

  lose('blocked');
  nodes['ws://a'] = {};
  // Just short of the time after which a silent node is left. Until then the request must be
  // neither repeated nor moved to another socket, since the node may only be slow.
  await vi.advanceTimersByTimeAsync(8900);
  expect([sockets.length, timesOf('blocked')]).toEqual([1, 1]);
  client.destroy();
});

test('sends transactions and searches for them without a delay', async () => {
  const { client, ask, asked } = await greeted();
  ask(60);
  const before = asked().length;
  // The 60 requests above have used up the limit, so anything ordinary would queue. These two must
  // appear at once, without any time passing. Here `canWait` holds the command's name, so that
  // `asked` lists it.
  for (const command of ['submit', 'tx']) client.send({ command, canWait: command }).catch(() => undefined);
  expect(asked().slice(before)).toEqual(['submit', 'tx']);
  client.destroy();
});

// `age` is what the node says, `late` is the age of ledger 101 by the device's clock, and `pause`
// is the time between the two ledgers. Being behind needs both clocks to show 60 seconds or more.
// With 200, 200 and 4, the node's side gives 200 - 4 = 196 and the device's 200, so it is behind.
// With 600, 2 and 600, the node's side gives 0, so it isn't.
test.each([
  ['follows its network', { age: 2, late: 2, pause: 4 }, false],
  ['has an old ledger', { age: 200, late: 200, pause: 4 }, true],
  ['has a clock that is fast', { age: 200, late: 2, pause: 4 }, false],
  ['meets a device whose clock is fast', { age: 2, late: 3600, pause: 4 }, false],
  ['has ledgers that close seldom', { age: 600, late: 2, pause: 600 }, false],
])('tells whether a node is out of date that %s', async (_, { age, late, pause }, isBehind) => {
  const closed = (ago: number) => Math.floor(Date.now() / 1000) - ledgerEpoch - ago;
  const info = { validated_ledger: { age } };
  const subscribe = { ledger_index: 100, fee_base: 12, ledger_time: closed(late + pause) };
  nodes = { 'ws://a': { ...idleNode, subscribe, server_info: { info } } };
  const { client } = connect('ws://a');
  await vi.advanceTimersByTimeAsync(100);
  sockets[0]?.receive({ type: 'ledgerClosed', ledger_index: 101, ledger_time: closed(late) });
  expect(client.getState().ledger).toEqual({ last: 101, isBehind });
  // Until the next ledger closes, this one is up to date.
  await vi.advanceTimersByTimeAsync(58_000);
  // `isBehind` is decided when a ledger arrives and doesn't change just because time passes.
  expect(client.getState().ledger.isBehind).toBe(isBehind);
  client.destroy();
});

test('a ledger that closes during the first questions is not left out', async () => {
  nodes = { 'ws://a': { ...idleNode, server_info: undefined } };
  const { client } = connect('ws://a');
  const gap = vi.fn();
  client.on('gap', gap);
  await vi.advanceTimersByTimeAsync(100);
  sockets[0]?.receive({ type: 'ledgerClosed', ledger_index: 101 });
  // The answer names the same ledger that the stream has already told. 102 is then the next one,
  // and neither step may count as a gap.
  sockets[0]?.reply({ id: 'server_info' }, { info: { validated_ledger: { seq: 101 } } });
  expect(client.getState()).toMatchObject({ online: true, ledger: { last: 101 } });
  sockets[0]?.receive({ type: 'ledgerClosed', ledger_index: 102 });
  expect(gap).not.toHaveBeenCalled();
  client.destroy();
});

const day = 24 * 60 * 60;
const known = 5_000_000;
/**
 * There is no `ledger_time` here, so `KnownLedger` can't work out an age by the device's clock.
 * What is possible then depends on the indexes and the time that passes in the test.
 */
const nodeAt = (ledger_index: number): Answers => ({ ...idleNode, subscribe: { ledger_index, fee_base: 12 } });

// The columns are the name, the new index, the seconds by which the clock jumps, and whether the
// index is believed. For example, 691,200 ledgers in 30 days are about one in 4 seconds and pass,
// while 21,600 in 600 seconds are 36 a second and don't.
test.each<[string, number, number, boolean]>([
  ['hundreds that were closed at once', known + 700, 0, true],
  ['one after a month', known + 8 * day, 30 * day, true],
  ['one after the clock was set back', known + 8 * day, -day, true],
  ['one of a network that has begun again', 3, 60, true],
  ['one of tomorrow', known + day / 4, 600, false],
  ['one that is millions too high', known + 50_000_000, 30 * day, false],
])('believes a ledger only if it is possible by now: %s', async (_, ledger_index, seconds, isPossible) => {
  nodes = { 'ws://a': nodeAt(known) };
  const { client } = connect('ws://a');
  await vi.advanceTimersByTimeAsync(100);
  vi.setSystemTime(Date.now() + seconds * 1000);
  sockets[0]?.receive({ type: 'ledgerClosed', ledger_index });
  const { last, isBehind } = client.getState().ledger;
  expect([last === ledger_index, isBehind]).toEqual([isPossible, !isPossible]);
  // An index that isn't believed is cut to the highest possible one instead of being stored, so
  // `last` stays within about one ledger per second even then.
  expect(last).toBeLessThan(known + 31 * day);
  client.destroy();
});

test.each([
  [5000, true],
  [20_000, false],
])('believes that a test network has closed %i ledgers at once, one after the other: %s', async (count, isBelieved) => {
  nodes = { 'ws://a': nodeAt(known) };
  const { client } = connect('ws://a');
  await vi.advanceTimersByTimeAsync(100);
  // No time passes in this loop, and each step is only 1. A limit on single jumps would let all
  // 20,000 through, so the sum of the steps has to be limited, too.
  for (let next = 1; next <= count; next += 1)
    sockets[0]?.receive({ type: 'ledgerClosed', ledger_index: known + next });
  expect(client.getState().ledger.isBehind).toBe(!isBelieved);
  client.destroy();
});

test('goes on with another node if one tells an impossible ledger, even if people choose that node again', async () => {
  nodes = { 'ws://a': nodeAt(known), 'ws://b': nodeAt(known + 1) };
  const { client, SocketClass } = connect(['ws://a', 'ws://b'], { networkId: 7 });
  await vi.advanceTimersByTimeAsync(100);
  // Ledgers that are told one by one may be fast.
  for (let next = 1; next <= 3000; next += 1) sockets[0]?.receive({ type: 'ledgerClosed', ledger_index: known + next });
  expect(client.getState().ledger.last).toBe(known + 3000);
  // The answers change as well as the stream, so that a later connection to this node meets the
  // impossible index again.
  nodes['ws://a'] = nodeAt(known + 50_000_000);
  sockets[0]?.receive({ type: 'ledgerClosed', ledger_index: known + 50_000_000 });
  await vi.advanceTimersByTimeAsync(1100);
  expect(client.getState()).toMatchObject({ server: { uri: 'ws://b' }, ledger: { last: known + 1 } });
  client.destroy();

  const again = new LedgerClient(['ws://a', 'ws://b'], { networkId: 7 }, SocketClass);
  // Without another node, people can still look at their money.
  const alone = new LedgerClient('ws://a', { networkId: 7 }, SocketClass);
  await vi.advanceTimersByTimeAsync(100);
  expect(again.getState()).toMatchObject({ server: { uri: 'ws://b' }, ledger: { isBehind: false } });
  expect(alone.getState()).toMatchObject({ online: true, ledger: { isBehind: true } });
  again.destroy();
  alone.destroy();
});

/** Keeps what the client stores, as a browser does until the next start. */
function keepStorage(): void {
  // A new map for each call keeps the tests apart, and the stub is removed when the test ends. A
  // missing key gives `null`, as in a browser.
  const kept = new Map<string, string>();
  vi.stubGlobal('localStorage', {
    getItem: (place: string) => kept.get(place) ?? null,
    setItem: (place: string, text: string) => kept.set(place, text),
  });
  onTestFinished(() => void vi.unstubAllGlobals());
}

/** Connects without the memory of earlier clients, as after a restart. */
async function isBehindAfterStart(url: string): Promise<boolean> {
  const { client } = connect(url, { networkId: 7 });
  await vi.advanceTimersByTimeAsync(100);
  const { online, ledger } = client.getState();
  // Without a known ledger `isBehind` is `false`, so a failed connection would look like a
  // believed ledger. This check rules that out.
  expect(online).toBe(true);
  client.destroy();
  return ledger.isBehind;
}

test.each([
  ['after a restart, still', 'ws://b', true],
  ['if all nodes of the network were replaced, no longer', 'ws://c', false],
])('%s compares with the last known ledger', async (_, url, isBehind) => {
  keepStorage();
  nodes = { 'ws://a': nodeAt(known), [url]: nodeAt(known + 50_000_000) };
  const { client } = connect(['ws://a', 'ws://b'], { networkId: 7 });
  await vi.advanceTimersByTimeAsync(100);
  client.destroy();
  expect(await isBehindAfterStart(url)).toBe(isBehind);
});

/**
 * Written as text, because `JSON.stringify` would turn the number into `null`. Parsing 1e999 gives
 * `Infinity`, which isn't a safe integer, so `KnownLedger` must leave its index alone.
 */
const nonsense = '{ "id": "subscribe", "status": "success", "result": { "ledger_index": 1e999, "fee_base": 12 } }';

test.each<[string, Answers, string, boolean]>([
  ['was of another network', nodeAt(3), '', true],
  ['is syncing', { ...nodeAt(3), server_info: { info: { server_state: 'syncing' } } }, '', false],
  ['tells nonsense', { ...idleNode, subscribe: undefined }, nonsense, false],
])('if the first node of all %s, people can sign after a day at the latest', async (_, first, message, isDoubted) => {
  keepStorage();
  nodes = { 'ws://a': first };
  const { client } = connect('ws://a', { networkId: 7 });
  await vi.advanceTimersByTimeAsync(100);
  sockets[0]?.onmessage?.({ data: message });
  client.destroy();
  nodes = { 'ws://a': nodeAt(known) };
  const after = async (hours: number) => {
    vi.setSystemTime(Date.now() + hours * 3_600_000);
    return isBehindAfterStart('ws://a');
  };
  // The hours add up to 2, 25 and 26. The doubt begins at hour 2, so it still holds after 23 hours
  // and ends after 24. The awaits run in order, and each starts a new client on the same storage.
  expect([await after(2), await after(23), await after(1)]).toEqual([isDoubted, isDoubted, false]);
  // This day begins with a new doubt.
  nodes = { 'ws://a': nodeAt(known + 50_000_000) };
  expect([await after(2), await after(23)]).toEqual([true, true]);
});

test('believes the lower index if the first answers of a node differ', async () => {
  // `subscribe` and `server_info` contradict each other by 50 million ledgers, and there is no
  // earlier ledger to compare with.
  nodes = { 'ws://a': { ...nodeAt(known + 50_000_000), server_info: { info: { validated_ledger: { seq: known } } } } };
  const { client } = connect('ws://a');
  await vi.advanceTimersByTimeAsync(100);
  expect(client.getState().ledger.last).toBe(known);
  client.destroy();
});

// The sockets are reached through functions, because this table is built before any test has
// connected. `before` is what the latest socket has already sent: 46 + 2 = 48, or 0 if the close
// leads to a new socket.
test.each<[string, () => void, number]>([
  ['warns', () => sockets[0]?.receive({ warning: 'load' }), 48],
  ['refuses', () => sockets[0]?.receive({ error: 'slowDown' }), 48],
  ['puts the wallet out', () => sockets[0]?.close(1008), 0],
])('a node that %s gets half as many requests', async (_, defend, before) => {
  const { client, ask } = await greeted();
  ask(46);
  defend();
  ask(60);
  const asked = () => (sockets.at(-1)?.sent.length ?? 0) - before;
  // The first requests and pings aren't delayed.
  await vi.advanceTimersByTimeAsync(9000);
  expect(asked()).toBeLessThan(5);
  await vi.advanceTimersByTimeAsync(2000);
  // Between 21 and 29 requests fit half of the usual 50.
  expect(asked()).toBeGreaterThan(20);
  expect(asked()).toBeLessThan(30);
  client.destroy();
});
