/*
 * Runs NetworkService against simulated nodes, from the choice of an address to the messages that
 * people see. connectApp opens the app's connection, takes answers by command, and hands out the
 * sockets and a table of nodes by address. Tests change that table to make nodes fail, push
 * messages through a socket's receive, and let time pass by hand. They then check the state of the
 * service, the requests that a socket has sent, or spied dialogs and overlays. Sockets are listed
 * in the order of opening, so another entry means another connection.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { Navigator } from '#/app/navigation/navigator';
import { AppService } from '#/app/state/app-service';
import { NetworkConfig } from '#/base/constants';
import { Localize } from '#/base/localize';
import { LoggerService } from '#/base/logger';
import { BinaryCodec } from '#/ledger/codec';
import { builtInDefinitions } from '#/ledger/codec/definitions';
import { dialogs } from '#/platform/dialogs';
import type { Message } from '#/platform/ledger-client';
import { type Answers, idleNode } from '#/platform/ledger-client/testing';
import { ObjectId } from '#/platform/objects';
import { AccountRepository, NetworkRepository } from '#/storage/repositories';
import { endpointsOf } from './endpoints';
import { NetworkService } from './network-service';
import { connectApp, networkOf } from './testing';

afterEach(() => {
  vi.useRealTimers();
  // Several tests count the calls of showOverlay or alert, so a spy must not outlive its test.
  vi.restoreAllMocks();
});

/**
 * Moves the fake clock, so the timers must be faked by then. The asynchronous variant also lets
 * promises settle between timers, which answers and repeated questions need.
 */
const pass = (milliseconds: number) => vi.advanceTimersByTimeAsync(milliseconds);
/**
 * The amounts are in drops here, while reserves() takes whole XRP: 200,000 drops are the 0.2 that
 * the tests expect.
 */
const subscribe = { ledger_index: 100, fee_base: 12, reserve_base: 1_000_000, reserve_inc: 200_000 };
/**
 * Takes unknown values, so that tests can also pass text, null or objects as reserves.
 */
const reserves = (reserve_base_xrp: unknown, reserve_inc_xrp: unknown) => ({
  info: { validated_ledger: { reserve_base_xrp, reserve_inc_xrp } },
});

// The default node moves to the front, and the others keep their order. Only the first of the
// built-in nodes and the proxy get the user's id. The user's own node is reached through that
// proxy, which gets its address without the scheme.
test('tries nodes in the order that the user has set, and identifies the user only to those of the maker', async () => {
  await connectApp();
  const { id, nodes } = networkOf('MAINNET');
  const [first, second, third] = nodes;
  const own = { id: new ObjectId(), endpoint: 'wss://own.example:51233/x' };
  await NetworkRepository.update({ id, nodes: [...nodes, own], defaultNode: third });
  const addresses = endpointsOf(networkOf('MAINNET'), 'U1');
  expect(addresses).toEqual([
    third?.endpoint,
    expect.stringMatching(`^${first?.endpoint}/kelvo/[^/]+/android\\?user_id=U1$`),
    second?.endpoint,
    `${NetworkConfig.customNodeProxy}/own.example:51233/x?user_id=U1`,
  ]);
});

test('stores what a node says about its network', async () => {
  // The new hash makes this set recognizable. The unknown key and the flags of a wrong type must
  // be dropped without losing the rest.
  const definitions = { ...builtInDefinitions, hash: 'AB', other: 1, TRANSACTION_FLAGS: 'none' };
  await connectApp({
    server_info: reserves('1', 0.2),
    server_definitions: definitions,
    ledger_entry: { node: { Amendments: ['A1', 'B2'] } },
  });
  await pass(100);
  expect(NetworkService.getNetworkReserve()).toEqual({ BaseReserve: 1, OwnerReserve: 0.2 });
  expect([...NetworkService.getNetwork().amendments]).toEqual(['A1', 'B2']);
  const { TRANSACTION_FLAGS, TRANSACTION_FLAGS_INDICES, ...rest } = builtInDefinitions;
  expect(NetworkService.getNetwork().definitions).toEqual({ ...rest, hash: 'AB', TRANSACTION_FLAGS_INDICES });
  expect(NetworkService.getNetworkDefinitions().getHash()).toBe('AB');
});

// A partly usable answer changes nothing: neither a valid reserve beside a null one, nor a new
// hash beside unusable fields. In the last row, payments have another code than the XRP Ledger's
// 0, so a payment encoded with it would be read as another type.
test.each<[string, Answers]>([
  ['nothing', {}],
  ['errors', { server_definitions: { error: 'unknownCmd' }, ledger_entry: { error: 'entryNotFound' } }],
  [
    'half',
    {
      server_info: reserves(1, null),
      server_definitions: { ...builtInDefinitions, hash: 'AB', FIELDS: undefined },
      ledger_entry: { node: null },
    },
  ],
  [
    'nonsense',
    {
      server_info: reserves('much', {}),
      server_definitions: { ...builtInDefinitions, hash: 'AB', FIELDS: [['TransactionType'], 7] },
      ledger_entry: { node: { Amendments: [7] } },
    },
  ],
  [
    'that payments are something else',
    { server_definitions: { ...builtInDefinitions, hash: 'AB', TRANSACTION_TYPES: { Payment: 7, EscrowCancel: 0 } } },
  ],
])('ignores the answers of a node that says %s', async (_, answers) => {
  const { stored } = await connectApp(answers);
  // Waits far longer than answers take in the other tests, so that a late change would show as
  // well.
  await pass(41_000);
  expect(JSON.stringify(networkOf('MAINNET'))).toBe(stored);
});

// This server_info lacks the names that end in _xrp, so the values come from the answer to
// subscribe, in drops: 1,000,000 becomes 1, and 200,000 becomes 0.2.
test('reads reserves from the stream of ledgers if the node gives them other names', async () => {
  await connectApp({ subscribe, server_info: { info: { validated_ledger: { reserve_base_native: 1 } } } });
  await pass(100);
  expect(NetworkService.getNetworkReserve()).toEqual({ BaseReserve: 1, OwnerReserve: 0.2 });
});

// With the set in the second row, a payment would be encoded with 21, which is the XRP Ledger's
// code for AccountDelete.
test.each([
  ['damaged', { TYPES: {} }],
  ['dangerous', { ...builtInDefinitions, hash: 'AB', TRANSACTION_TYPES: { Payment: 21, AccountDelete: 0 } }],
])("uses the codec's definitions if the stored ones are %s, and asks for new ones", async (_, stored) => {
  const { sockets } = await connectApp();
  const network = networkOf('XAHAU');
  // Stored before the switch, so that the set is already there when XAHAU becomes the present
  // network.
  await NetworkRepository.update({ id: network.id, definitionsString: JSON.stringify(stored) });
  await NetworkService.switchNetwork(network);
  await pass(100);
  expect(NetworkService.getNetworkDefinitions()).toBe(BinaryCodec.DEFAULT_DEFINITIONS);
  expect(NetworkService.hasOwnDefinitions()).toBe(false);
  const questions = sockets.at(-1)?.sent.filter(({ command }) => command === 'server_definitions');
  // A hash would tell the node which set the app has, and the node could then answer without the
  // definitions. As the stored set is unusable, the app needs them in full.
  expect(questions).toEqual([expect.not.objectContaining({ hash: expect.anything() })]);
});

test('answers and updates have the id of the caller', async () => {
  const { sockets } = await connectApp({ path_find: { alternatives: [] }, tx: {} });
  const news: Message[] = [];
  NetworkService.onEvent('path', (message) => news.push(message));
  const reply = NetworkService.send({ id: 'mine', command: 'path_find' });
  await pass(100);
  await expect(reply).resolves.toMatchObject({ id: 'mine', __networkId: 0, alternatives: [] });
  const { id } = sockets[0]?.sent.at(-1) ?? {};
  // The network's id is added to the caller's id on the way out. For updates, callersId cuts it
  // off again, so listeners can compare the id with their own.
  expect(id).toBe(`mine.${NetworkService.getNetwork().id}`);
  sockets[0]?.receive({ type: 'path_find', id, full_reply: true });
  expect(news).toEqual([expect.objectContaining({ id: 'mine', full_reply: true })]);
});

// ask repeats a question once in this time, unless its second argument forbids it. send leaves it
// at one attempt.
test.each<[string, (request: Message) => Promise<unknown>, Message, number]>([
  ['a question', (request) => NetworkService.ask(request), { command: 'account_info' }, 2],
  ['a question that must not be repeated', (request) => NetworkService.ask(request, () => false), { command: 'a' }, 1],
  ['a transaction', (request) => NetworkService.send(request), { command: 'submit' }, 1],
])('sends %s again or not if a node leaves it unanswered', async (_, send, request, times) => {
  const { sockets } = await connectApp();
  // Counts by command, because the service also sends requests of its own through this socket.
  const sent = () => sockets[0]?.sent.filter(({ command }) => command === request.command) ?? [];
  const reply = send(request);
  await pass(7000);
  expect(sent()).toHaveLength(1);
  // Now 30 seconds have passed. There is still one socket, so an unanswered request alone doesn't
  // make the client leave the node.
  await pass(23_000);
  expect([sockets.length, sent().length]).toEqual([1, times]);
  // The answer to the first one counts, however late it comes.
  sockets[0]?.reply(sent()[0] ?? {}, { isLate: true });
  await expect(reply).resolves.toMatchObject({ isLate: true });
});

const own = 'rG1QQv2nh2gr7RCZ1P8YYcBUKCCN633jCn';
/**
 * 'validated' leaves the choice of the ledger to the node, so a node that is behind can answer
 * with old data.
 */
const validated = { command: 'account_info', account: own, ledger_index: 'validated' };
/** Answers first as of one ledger, and then as of another one. Without a number, it doesn't say as of which. */
const asOf = (first?: number, later = first) => {
  // Kept between the answers of one table row: the first request gets `first`, the following ones
  // get `later`. asOf() has neither, so it can only answer a request that names a ledger by
  // number.
  let ledger = first;
  return ({ ledger_index: named }: Message) => {
    const told = typeof named === 'number' ? named : ledger;
    ledger = later;
    // Gives the number under both names, because answers to account_tx tell their newest ledger as
    // ledger_index_max, while the test reads ledger_index.
    return told === undefined ? { error: 'actNotFound' } : { ledger_index: told, ledger_index_max: told };
  };
};

/** Says that there is no account, and doesn't have the newest ledger yet. */
const withoutNewest = ({ ledger_index }: Message) => ({
  error: ledger_index === 'validated' ? 'actNotFound' : 'lgrNotFound',
});

/**
 * What happens before the request, and what the row expects after it.
 */
interface Course {
  /** The ledger of a transaction that is reported first. */
  news?: number;
  /**
   * How many requests with the row's command the node has received.
   */
  times: number;
  /**
   * The ledger of the answer that the caller finally gets. It is missing if that answer is an
   * error.
   */
  ledger?: number;
  /**
   * How many `gap` events follow, which tell that the answer may be too old. Zero if left out.
   */
  gaps?: number;
}

// The newest ledger is 100, so an answer as of 99 is late. After news of 101, the next ledger, 100
// is late too, but 999 isn't the next one and doesn't count. Rows whose node stays behind end
// after three or four requests with the last answer and one gap. A stranger's account and a ledger
// named by number are accepted at once. In the row without any number, the second request names
// ledger 100 itself, and only then can asOf() answer.
test.each<[string, Message, Answers[string], Course]>([
  ['a balance', validated, asOf(99, 100), { times: 2, ledger: 100 }],
  [
    'a balance after a transaction whose ledger is due',
    validated,
    asOf(100, 101),
    { news: 101, times: 2, ledger: 101 },
  ],
  ['a balance after a transaction of an impossible ledger', validated, asOf(100), { news: 999, times: 1, ledger: 100 }],
  ['an account in a ledger that the node does not have', validated, withoutNewest, { times: 4, gaps: 1 }],
  ['a history', { command: 'account_tx', account: own }, asOf(99, 100), { times: 2, ledger: 100 }],
  ['a balance, without ever getting a newer one', validated, asOf(99), { times: 3, ledger: 99, gaps: 1 }],
  ['an account that it did not find, without telling in which ledger', validated, asOf(), { times: 2, ledger: 100 }],
  ['a balance, and gets a new one', validated, asOf(100), { times: 1, ledger: 100 }],
  ["a stranger's balance", { ...validated, account: 'rStranger' }, asOf(99), { times: 1, ledger: 99 }],
  [
    'an entry',
    { command: 'ledger_entry', index: 'AB', ledger_index: 'validated' },
    asOf(99, 100),
    { times: 2, ledger: 100 },
  ],
  ['an old ledger that it named', { ...validated, ledger_index: 7 }, asOf(100), { times: 1, ledger: 7 }],
])(
  'asks again or not if a node is late when the app asks for %s',
  async (_, request, answer, { news, gaps = 0, ...expected }) => {
    const { sockets } = await connectApp({ [String(request.command)]: answer });
    // Makes this address one of the user's, which decides whether a late answer about it is asked
    // for again.
    await AccountRepository.add({ address: own, accessLevel: 'Readonly', encryptionLevel: 'None', type: 'Regular' });
    const gap = vi.fn();
    // Added after the connection is made, so that only gaps from here on count.
    NetworkService.on('gap', gap);
    if (news) sockets[0]?.receive({ type: 'transaction', ledger_index: news });
    const reply = NetworkService.ask(request);
    await pass(10_000);
    const times = sockets[0]?.sent.filter(({ command }) => command === request.command).length;
    // toEqual treats an undefined ledger like a missing one. The row that gets only errors relies
    // on this.
    expect({ times, ledger: (await reply).ledger_index }).toEqual(expected);
    expect(gap).toHaveBeenCalledTimes(gaps);
  },
);

test('after a switch, all requests go to the new network, including those of listeners', async () => {
  const { sockets } = await connectApp();
  let asked: Promise<unknown> | undefined;
  // When this event comes, the new client exists already, so a request from a listener must leave
  // through it.
  NetworkService.on('networkChange', () => {
    asked = NetworkService.send({ command: 'ping' });
  });
  // The check is attached before the switch, because the switch rejects this request, and a
  // rejection that nobody handles would fail the run.
  const old = expect(NetworkService.send({ command: 'tx' })).rejects.toThrow('closed');
  await NetworkService.switchNetwork(networkOf('DEVNET'));
  await old;
  await pass(100);
  await expect(asked).resolves.toMatchObject({ __networkId: 2 });
  expect(sockets).toHaveLength(2);

  // Switching to the same network has no effect, unless the user has chosen another node.
  await NetworkService.switchNetwork(networkOf('DEVNET'));
  expect(sockets).toHaveLength(2);
  const node = { id: new ObjectId(), endpoint: 'wss://own.example' };
  // The network stays the same, but its default node now differs from the one that connect() has
  // remembered, so switchNetwork doesn't return early.
  await NetworkRepository.update({ id: networkOf('DEVNET').id, defaultNode: node });
  await NetworkService.switchNetwork(networkOf('DEVNET'));
  await pass(100);
  // The url starts with the proxy's address, so it only contains the host of the node.
  expect(sockets[2]?.url).toContain('own.example');
});

test('shows a connection problem only once in a row for each network', async () => {
  const show = vi.spyOn(Navigator, 'showOverlay').mockResolvedValue(true);
  const { nodes, sockets } = await connectApp();
  // An undefined entry stands for a node that can't be reached, while an empty one leaves requests
  // unanswered.
  for (const address of Object.keys(nodes)) nodes[address] = undefined;
  sockets[0]?.close();
  await pass(20_000);
  expect([NetworkService.getConnectionStatus(), show.mock.calls.length]).toEqual(['Disconnected', 1]);
  // The service remembers only the last network with a problem, so the return to MAINNET shows it
  // a third time.
  for (const [key, times] of [
    ['DEVNET', 2],
    ['MAINNET', 3],
  ] as const) {
    await NetworkService.switchNetwork(networkOf(key));
    await pass(20_000);
    expect(show).toHaveBeenCalledTimes(times);
  }
});

test('tells people when the device goes offline while it searches for a node', async () => {
  const show = vi.spyOn(Navigator, 'showOverlay').mockResolvedValue(true);
  const { nodes } = await connectApp();
  for (const address of Object.keys(nodes)) nodes[address] = {};
  await NetworkService.switchNetwork(networkOf('DEVNET'));
  expect(NetworkService.getConnectionStatus()).toBe('Connecting');
  // No node has been reached since the switch, so the client has no uri, and the end of the search
  // is treated as a failure. The status and the message change at once, before any timer runs.
  AppService.emit('netStateChange', 'Disconnected', 'Connected');
  expect([NetworkService.getConnectionStatus(), show.mock.calls.length]).toEqual(['Disconnected', 1]);
});

test('is connecting from the moment in which people come back, and only shows a sign if the device is just offline', async () => {
  const show = vi.spyOn(Navigator, 'showOverlay').mockResolvedValue(true);
  await connectApp();
  AppService.emit('appStateChange', 'Inactive', 'Background');
  AppService.emit('appStateChange', 'Active', 'Inactive');
  expect(NetworkService.getConnectionStatus()).toBe('Connecting');
  // The client has reached a node before and still knows its uri, so going offline changes the
  // status without a message.
  AppService.emit('netStateChange', 'Disconnected', 'Connected');
  expect(NetworkService.getConnectionStatus()).toBe('Disconnected');
  AppService.emit('netStateChange', 'Connected', 'Disconnected');
  expect(NetworkService.getConnectionStatus()).toBe('Connecting');
  await pass(100);
  expect([NetworkService.getConnectionStatus(), show.mock.calls]).toEqual(['Connected', []]);
});

// The first row gives the id as text and the second as a number. Both must be recognized as
// different from MAINNET's 0.
test.each<[string, Answers]>([
  ['when it is greeted', { server_info: { info: { network_id: '1' } } }],
  ['when it is asked for its ledgers', { subscribe: { ...subscribe, network_id: 1 } }],
  ['with its next ledger', {}],
])("doesn't use a node that says %s that it belongs to another network, and tells people", async (_, answers) => {
  // The text of the alert is compared in English below.
  await Localize.setLocale('en');
  const alert = vi.spyOn(dialogs, 'alert').mockImplementation(() => undefined);
  const { nodes, sockets } = await connectApp(answers);
  const [first = '', second = ''] = endpointsOf(networkOf('MAINNET'));
  nodes[second] = { ...idleNode, subscribe: { ...subscribe, network_id: 0 } };
  // Only the last row depends on this message. The nodes of the other rows tell their network in
  // an answer.
  sockets[0]?.receive({ type: 'ledgerClosed', ledger_index: 101, network_id: 1 });
  await pass(5000);
  expect(NetworkService.connection?.server.uri).toBe(second);
  expect(alert).toHaveBeenCalledExactlyOnceWith(
    expect.objectContaining({ message: expect.stringContaining("doesn't belong to XRP Ledger") }),
  );
  // Losing the second node starts a new search. The first node must stay excluded from it, so its
  // address still has only one socket after a minute.
  sockets.at(-1)?.close();
  await pass(60_000);
  expect(sockets.filter(({ url }) => url === first)).toHaveLength(1);
});

// With 1, the other two nodes are down, and the failed round shows the problem. With 3, all nodes
// of MAINNET are foreign. tellForeign then marks the problem as shown after the last one, because
// the warning has already told people what is wrong.
test.each([
  ['if others are down', 1, 1],
  ['unless no other one is left', 3, 0],
])('if nodes belong to another network, the connection problem is shown %s', async (_, strangers, times) => {
  vi.spyOn(dialogs, 'alert').mockImplementation(() => undefined);
  const show = vi.spyOn(Navigator, 'showOverlay').mockResolvedValue(true);
  const { nodes, sockets } = await connectApp();
  endpointsOf(networkOf('MAINNET')).forEach((address, index) => {
    nodes[address] = index < strangers ? { ...idleNode, subscribe: { ...subscribe, network_id: 1 } } : undefined;
  });
  // The node that worked until now is lost, so the search goes through the changed entries.
  sockets[0]?.close();
  await pass(30_000);
  expect([NetworkService.getConnectionStatus(), show.mock.calls.length]).toEqual(['Disconnected', times]);
});

test('has no connection while the app sleeps or is offline', async () => {
  await connectApp();
  const log = vi.spyOn(LoggerService, 'normalizeError');
  // Gives a new connection time to open before it reads the status.
  const isConnected = async () => {
    await pass(100);
    return NetworkService.isConnected();
  };
  // Background alone keeps the connection. It closes only when the app becomes Inactive.
  AppService.emit('appStateChange', 'Background', 'Active');
  expect(await isConnected()).toBe(true);
  AppService.emit('appStateChange', 'Inactive', 'Background');
  expect(await isConnected()).toBe(false);
  AppService.emit('appStateChange', 'Active', 'Inactive');
  expect(await isConnected()).toBe(true);
  AppService.emit('netStateChange', 'Disconnected', 'Connected');
  expect(await isConnected()).toBe(false);
  AppService.emit('netStateChange', 'Connected', 'Disconnected');
  expect(await isConnected()).toBe(true);
  // Closing on purpose must not be treated as a failure, so no error may reach the logger.
  expect(log).not.toHaveBeenCalled();
});
