/**
 * The app's account service against the ledger.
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
import { type Draft, signFor } from './ledger/signer';
import { View } from './ledger/view';

const { bob, bank } = accounts;
let server: LedgerServer;

/** The app knows the ledger's usual addresses; the tests' own has another port. */
class RedirectedSocket extends WebSocket {
  constructor(address: string) {
    super(address.replace(new URL(settings.customNodeProxy).origin.replace('http', 'ws'), server.url));
  }
}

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
const detailsOn = (key: string) => {
  const { networkId } = networkOf(key);
  return AccountRepository.findOne({ address: bob.address })?.details.find(({ id }) => id.endsWith(`.${networkId}`));
};
const dollars = () => detailsOn('MAINNET')?.lines.find(({ currency }) => currency?.id === `${bank.address}.USD`);
const owned = () => Number(findAccount(new View(server.node.ledger('MAINNET').entries), bob.address)?.Balance) / 1e6;

const submit = (draft: Draft) => {
  const ledger = server.node.ledger('MAINNET');
  return ledger.submit(signFor(ledger, bank.seed, draft)).hash;
};
const pay = (Amount: Draft['Amount']) => submit({ TransactionType: 'Payment', Destination: bob.address, Amount });

test('follows payments, and keeps what the user said of a token', async () => {
  const heard = vi.fn();
  AccountService.on('transaction', heard);
  const [before, line] = [owned(), dollars()];
  await TrustLineRepository.update({ id: line?.id, favorite: true });
  const balance = Number(line?.balance);

  pay('5000000');
  await expect.poll(() => detailsOn('MAINNET')?.balance).toBe(before + 5);
  pay({ currency: 'USD', issuer: bank.address, value: '7' });
  await expect.poll(() => Number(dollars()?.balance)).toBe(balance + 7);
  expect(dollars()?.favorite).toBe(true);
  expect(heard.mock.calls.map(([, addresses]) => addresses)).toEqual([[bob.address], [bob.address]]);
});

test.each<Draft>([
  { TransactionType: 'CheckCreate', Destination: bob.address, SendMax: '5000000' },
  { TransactionType: 'TrustSet', LimitAmount: { currency: 'USD', issuer: bob.address, value: '0' }, Flags: 0x100000 },
])('hears of what moves nothing so far: $TransactionType', async (draft) => {
  const heard = vi.fn();
  AccountService.on('transaction', heard);
  const hash = submit(draft);
  await expect.poll(() => heard.mock.calls).toContainEqual([expect.objectContaining({ hash }), [bob.address]]);
  // What it has set in motion would meet the next test.
  await AccountService.updateAccountsDetails();
});

test('asks again only for what may have changed', async () => {
  const asked = vi.spyOn(LedgerService, 'getFilteredAccountLines');
  const before = owned();
  pay('1000000');
  await expect.poll(() => detailsOn('MAINNET')?.balance).toBe(before + 1);
  expect(asked).not.toHaveBeenCalled();
  pay({ currency: 'USD', issuer: bank.address, value: '1' });
  await expect.poll(() => asked.mock.calls.length).toBe(1);
  await AccountService.updateAccountsDetails();
});

test.each([
  ['account_info', { error: { error: 'tooBusy' } }],
  ['account_objects', { error: { error: 'tooBusy' } }],
])('loses nothing when "%s" fails', async (command, failure) => {
  const stored = JSON.stringify(detailsOn('MAINNET'));
  server.node.failNext({ command, ...failure });
  await AccountService.updateAccountsDetails();
  expect(JSON.stringify(detailsOn('MAINNET'))).toBe(stored);
});

test('a switch at any moment leaves no state of one network under another', async () => {
  for (const command of ['account_info', 'account_objects']) {
    const stored = detailsOn('MAINNET')?.balance;
    server.node.failNext({ command, delayMs: 100 });
    void AccountService.updateAccountsDetails();
    await NetworkService.switchNetwork(networkOf('TESTNET'));
    await expect.poll(() => detailsOn('TESTNET')?.balance).toBeGreaterThan(0);
    expect(detailsOn('MAINNET')?.balance).toBe(stored);
    await NetworkService.switchNetwork(networkOf('MAINNET'));
    await expect.poll(() => NetworkService.isConnected()).toBe(true);
  }
});

test('a new account is asked for alone, and the one on the screen before the others', async () => {
  await AccountService.updateAccountsDetails();
  const asked = vi.spyOn(LedgerService, 'getAccountInfo');
  const addresses = () => asked.mock.calls.splice(0).map(([address]) => address);
  const account = { address: bank.address, accessLevel: 'Readonly', encryptionLevel: 'None', type: 'Regular' } as const;
  CoreRepository.setDefaultAccount(await AccountRepository.add(account));
  await expect.poll(() => AccountRepository.findOne({ address: bank.address })?.balance).toBeGreaterThan(0);
  expect(addresses()).toEqual([bank.address]);
  await AccountService.updateAccountsDetails();
  expect(addresses()).toEqual([bank.address, bob.address]);
});
