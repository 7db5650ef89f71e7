/**
 * Tests how the app keeps its accounts up to date with the sandbox's ledger.
 */
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { WebSocket } from 'ws';
import { NavigationService, RootType } from '#/app/navigation/navigation-service';
import { settings } from '#/base/settings';
import { LedgerService } from '#/ledger/network/ledger-service';
import { NetworkService } from '#/ledger/network/network-service';
import { AccountService } from '#/services/account-service';
import { AccountRepository, CoreRepository, NetworkRepository, TrustLineRepository } from '#/storage/repositories';
import { openTestStorage } from '#/storage/testing';
import { accounts } from './fixtures/accounts';
import { type LedgerServer, startLedger } from './ledger';
import { findAccount } from './ledger/accounts';
import { checkKey } from './ledger/keys';
import { type Draft, signFor } from './ledger/signer';
import { View } from './ledger/view';

const { bob, bank } = accounts;
let server: LedgerServer;

/** The app uses the ledger's usual addresses, but the ledger of these tests has another port. */
class RedirectedSocket extends WebSocket {
  constructor(address: string) {
    super(address.replace(new URL(settings.customNodeProxy).origin.replace('http', 'ws'), server.url));
  }
}

// The order matters. The server must run before a redirected socket asks for its address, and the
// socket must be replaced before the network service connects. The account is stored before the
// account service starts. The last step waits until Bob's dollar line has been stored, because the
// tests start from that data.
beforeAll(async () => {
  server = await startLedger({ closeSeconds: 0.2 });
  vi.stubGlobal('WebSocket', RedirectedSocket);
  await openTestStorage();
  const account = { address: bob.address, accessLevel: 'Readonly', encryptionLevel: 'None', type: 'Regular' } as const;
  await AccountRepository.add(account);
  await NetworkService.initialize(CoreRepository.getSettings());
  await AccountService.initialize();
  NavigationService.emit('setRoot', RootType.DefaultRoot);
  await vi.waitFor(() => expect(dollars()).toBeDefined(), { timeout: 60_000 });
});
afterAll(async () => {
  NetworkService.reinstate();
  vi.unstubAllGlobals();
  await server.close();
});

const networkOf = (key: string) => {
  const network = NetworkRepository.findOne({ key });
  if (!network) throw new Error(`There is no network ${key}.`);
  return network;
};
/**
 * Returns undefined as long as the account or its details for this network aren't stored, so it
 * can be polled. The dot in the comparison keeps similar numbers apart: ".1" doesn't match an ID
 * that ends in ".21", but "1" would.
 */
const detailsOn = (key: string) => {
  const { networkId } = networkOf(key);
  return AccountRepository.findOne({ address: bob.address })?.details.find(({ id }) => id.endsWith(`.${networkId}`));
};
const dollars = () => detailsOn('MAINNET')?.lines.find(({ currency }) => currency?.id === `${bank.address}.USD`);
/**
 * Reads the balance from the server's ledger and not from the app, as an independent figure to
 * compare with. The ledger counts in drops, so 5000000 becomes 5.
 */
const owned = () => Number(findAccount(new View(server.node.ledger('MAINNET').entries), bob.address)?.Balance) / 1e6;

/**
 * Signs as the bank and hands the transaction straight to the server's ledger. The app isn't
 * involved, so it has to learn of the transaction over its connection. The hash lets a test
 * recognise the event.
 */
const submit = (draft: Draft) => {
  const ledger = server.node.ledger('MAINNET');
  return ledger.submit(signFor(ledger, bank.seed, draft)).hash;
};
/**
 * A string is an amount in drops of XRP, and an object is an amount of a token.
 */
const pay = (Amount: Draft['Amount']) => submit({ TransactionType: 'Payment', Destination: bob.address, Amount });

test("updates balances after payments, and keeps the user's settings of a token", async () => {
  const heard = vi.fn();
  AccountService.on('transaction', heard);
  const [before, line] = [owned(), dollars()];
  // Marks the line as a favourite before the payments, so that the test notices if an update
  // overwrites what the user has set.
  await TrustLineRepository.update({ id: line?.id, favorite: true });
  const balance = Number(line?.balance);

  pay('5000000');
  // Waits for the first payment to be stored before sending the second, so the two updates are
  // checked one after the other. 5000000 drops are 5 XRP.
  await expect.poll(() => detailsOn('MAINNET')?.balance).toBe(before + 5);
  pay({ currency: 'USD', issuer: bank.address, value: '7' });
  await expect.poll(() => Number(dollars()?.balance)).toBe(balance + 7);
  expect(dollars()?.favorite).toBe(true);
  // The second argument of the event lists the accounts concerned. Two payments must give exactly
  // two events, both for Bob alone.
  expect(heard.mock.calls.map(([, addresses]) => addresses)).toEqual([[bob.address], [bob.address]]);
});

test.each<Draft>([
  { TransactionType: 'CheckCreate', Destination: bob.address, SendMax: '5000000' },
  { TransactionType: 'TrustSet', LimitAmount: { currency: 'USD', issuer: bob.address, value: '0' }, Flags: 0x100000 },
])('reports a transaction that changes no balance yet: $TransactionType', async (draft) => {
  const heard = vi.fn();
  AccountService.on('transaction', heard);
  const hash = submit(draft);
  // Looks for one matching call among all calls, so events of other transactions do no harm. The
  // hash ties the match to this draft.
  await expect
    .poll(() => heard.mock.calls)
    .toContainEqual([expect.objectContaining({ hash }), [bob.address], expect.anything()]);
  // Waits for the updates that the transaction has caused, so that they don't disturb the next test.
  await AccountService.updateAccountsDetails();
});

test('reports that a check was taken back, because its recipient may still see it', async () => {
  // The ID of a check is derived from its sender and the sequence number that creates it. The
  // number must be read before `CheckCreate` uses it up. Read afterwards, it would belong to the
  // next transaction, and `CheckCancel` would name a check that doesn't exist.
  const number = server.node.ledger('MAINNET').nextSequence(bank.address);
  submit({ TransactionType: 'CheckCreate', Destination: bob.address, SendMax: '5000000' });
  // The event for the creation may still arrive after this point. It has another hash, so it can't
  // pass for the cancellation.
  const heard = vi.fn();
  AccountService.on('transaction', heard);
  const hash = submit({ TransactionType: 'CheckCancel', CheckID: checkKey(bank.address, number) });
  await expect
    .poll(() => heard.mock.calls)
    .toContainEqual([expect.objectContaining({ hash }), [bob.address], expect.anything()]);
  await AccountService.updateAccountsDetails();
});

test('reads the trust lines again only after they have changed', async () => {
  const asked = vi.spyOn(LedgerService, 'getFilteredAccountLines');
  const before = owned();
  pay('1000000');
  await expect.poll(() => detailsOn('MAINNET')?.balance).toBe(before + 1);
  // Checked after the new balance has been stored. By then the app has handled the XRP payment,
  // and it must have done so without asking for the trust lines. The dollar payment below changes
  // a line, so it must lead to a request.
  expect(asked).not.toHaveBeenCalled();
  pay({ currency: 'USD', issuer: bank.address, value: '1' });
  await expect.poll(() => asked.mock.calls.length).toBe(1);
  await AccountService.updateAccountsDetails();
});

test.each([
  ['account_info', { error: { error: 'tooBusy' } }],
  ['account_objects', { error: { error: 'tooBusy' } }],
])('keeps the stored data if "%s" fails', async (command, failure) => {
  // Compares text taken before and after the update, so a change made in place to the same object
  // would show as well. The update itself must not reject, or the `await` would fail the test.
  const stored = JSON.stringify(detailsOn('MAINNET'));
  server.node.failNext({ command, ...failure });
  await AccountService.updateAccountsDetails();
  expect(JSON.stringify(detailsOn('MAINNET'))).toBe(stored);
});

test('never stores the data of one network under another, whenever people switch', async () => {
  // Holds back a different answer in each round, so that the switch is tried during both requests.
  for (const command of ['account_info', 'account_objects']) {
    const stored = detailsOn('MAINNET')?.balance;
    server.node.failNext({ command, delayMs: 100 });
    // Deliberately not awaited: the switch has to happen while the delayed answer is still on its
    // way.
    void AccountService.updateAccountsDetails();
    await NetworkService.switchNetwork(networkOf('TESTNET'));
    // A positive balance shows that data for the new network has been stored. Just then is it
    // checked that the old network's balance is unchanged.
    await expect.poll(() => detailsOn('TESTNET')?.balance).toBeGreaterThan(0);
    expect(detailsOn('MAINNET')?.balance).toBe(stored);
    await NetworkService.switchNetwork(networkOf('MAINNET'));
    // The next round, and the next test, need a working connection to the main network.
    await expect.poll(() => NetworkService.isConnected()).toBe(true);
  }
});

test('updates only a new account, and otherwise the account on the screen first', async () => {
  // Finishes pending updates first, so that their requests aren't counted by the spy.
  await AccountService.updateAccountsDetails();
  const asked = vi.spyOn(LedgerService, 'getAccountInfo');
  // `splice(0)` empties the list of calls while reading it. Each use therefore returns just the
  // addresses asked for since the previous one.
  const addresses = () => asked.mock.calls.splice(0).map(([address]) => address);
  const account = { address: bank.address, accessLevel: 'Readonly', encryptionLevel: 'None', type: 'Regular' } as const;
  CoreRepository.setDefaultAccount(await AccountRepository.add(account));
  await expect.poll(() => AccountRepository.findOne({ address: bank.address })?.balance).toBeGreaterThan(0);
  expect(addresses()).toEqual([bank.address]);
  await AccountService.updateAccountsDetails();
  // The bank is now the default account, so a full update must ask for it before Bob, although Bob
  // was added first.
  expect(addresses()).toEqual([bank.address, bob.address]);
});
