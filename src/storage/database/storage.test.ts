/*
 * Checks what a start of the storage does with the state it finds on a memory disk.
 * `openTestStorage` begins with a new database, a test then changes records, removes the key or
 * writes a file itself, and `restartTestStorage` starts again on the same disk. The repositories
 * and the raw disk show the result.
 */
import { expect, test } from 'vitest';
import { AppConfig, NetworkConfig } from '#/base/constants';
import { Preferences } from '#/base/preferences';
import { disk, openMemoryDisk } from '#/platform/disk';
import { openDatabase } from '#/platform/objects';
import type { Account } from '#/storage/models/account';
import {
  AccountRepository,
  CoreRepository,
  CurrencyRepository,
  NetworkRepository,
  NodeRepository,
} from '#/storage/repositories';
import { openTestStorage, restartTestStorage } from '#/storage/testing';
import { Vault } from '#/storage/vault';
import { currentVersion } from './schemas/current';
import { Storage } from './storage';

const { path } = AppConfig.storage;

function expectBuiltInNetworks() {
  const stored = NetworkRepository.getNetworks().map(({ key, nodes, defaultNode }) => ({
    key,
    nodes: nodes.map(({ endpoint }) => endpoint),
    default: defaultNode?.endpoint,
  }));
  expect(stored).toEqual(NetworkConfig.networks.map(({ key, nodes }) => ({ key, nodes, default: nodes[0] })));
  expect(CoreRepository.getSelectedNetwork()).toMatchObject({ networkId: 0 });
}

test('a new installation has the built-in networks and the default settings, also after a restart', async () => {
  await openTestStorage();
  expectBuiltInNetworks();
  await restartTestStorage();
  expectBuiltInNetworks();
  // A restart that added the nodes again would raise this count.
  expect(NodeRepository.count()).toBe(NetworkConfig.networks.flatMap(({ nodes }) => nodes).length);

  const { network, ...settings } = CoreRepository.getSettings().toJSON();
  expect(settings).toMatchObject({
    initialized: false,
    minutesAutoLock: 1,
    passcodeFailedAttempts: 0,
    purgeOnBruteForce: false,
    passcodeFallback: false,
    language: 'en',
    currency: 'USD',
    hapticFeedback: true,
    hideAdvisoryTransactions: true,
    hideServiceFeeTransactions: false,
    discreetMode: false,
    showReservePanel: true,
    useSystemSeparators: true,
    developerMode: false,
    theme: 'light',
    themeAutoSwitch: false,
  });
});

test('adds the settings to a database that lacks them, and keeps everything else', async () => {
  const { dataStore } = await openTestStorage();
  dataStore?.write(() => {
    // A missing `Core` record is what makes the next start seed again. While one exists,
    // `populateDataStoreIfNeeded` returns at once, and the deleted nodes and network would stay
    // missing.
    dataStore.delete(dataStore.objects('Core'));
    dataStore.delete(dataStore.objects('Node'));
    dataStore.delete(NetworkRepository.findBy('key', 'DEVNET'));
  });
  await restartTestStorage();
  expect(NetworkRepository.count()).toBe(NetworkConfig.networks.length);
  // The networks that were kept have lost their nodes, and with them `defaultNode`, so
  // `populateNodes` fills them again just like the new DEVNET.
  expect(NetworkRepository.findAll().every(({ nodes, defaultNode }) => defaultNode === nodes[0])).toBe(true);
  expect(CoreRepository.getSelectedNetwork()).toMatchObject({ key: 'MAINNET' });
});

test('if the app ended while it added or removed an account, the next start selects one', async () => {
  await openTestStorage();
  const record = { accessLevel: 'Readonly', encryptionLevel: 'None' } as const;
  // Nothing here selects the account, as if the app had ended at this point. The start finds one
  // account but no default, and calls `selectFirst`.
  await AccountRepository.add({ ...record, address: 'rFirst' });
  await restartTestStorage();
  const first = CoreRepository.getDefaultAccount() as Account;
  expect(first.address).toBe('rFirst');

  await AccountRepository.add({ ...record, address: 'rHidden', hidden: true });
  // Now the hidden account is the only one left. Selecting it must also make it visible.
  await AccountRepository.purge(first);
  await restartTestStorage();
  expect(CoreRepository.getDefaultAccount()).toMatchObject({ address: 'rHidden', hidden: false });
});

test('the next start shortens names that are too long for every screen', async () => {
  await openTestStorage();
  const token = { id: 'rA.USD', issuer: 'rA', currencyCode: 'USD', shortlist: true };
  await CurrencyRepository.create({ ...token, name: 'A'.repeat(4_000_000), avatarUrl: 'https://a.example/b.png' });
  await restartTestStorage();
  expect(CurrencyRepository.findOne({ id: 'rA.USD' })).toMatchObject({
    ...token,
    name: `${'A'.repeat(100)}…`,
    avatarUrl: '',
  });
});

test("doesn't touch a file whose key is missing", async () => {
  await openTestStorage();
  // The rows stay while their key is gone. `getConfig` must throw before it asks the vault for a
  // key, because that call can make a new one, which couldn't read the file.
  disk.remove('keys', 'database-key');
  const rows = disk.keys('rows');
  await expect(restartTestStorage()).rejects.toThrow('Could not decrypt data');
  expect(disk.keys('rows')).toEqual(rows);
  expect(await Vault.isStorageEncryptionKeyExist()).toBe(false);

  await Preferences.set('PUSH_ACCOUNTS', '[["rA","wanted"]]');
  // Without a file, `getConfig` no longer insists on an existing key, so the start below can fill
  // a new database.
  Storage.wipe();
  expect(disk.keys('preferences')).toEqual([]);
  await restartTestStorage();
  expectBuiltInNetworks();
});

test('refuses a file of a later release', async () => {
  openMemoryDisk();
  // The file needs the vault's own key, or the start would fail for a missing key before it looks
  // at the version.
  const key = await Vault.getStorageEncryptionKey();
  openDatabase({ path, key, schemas: [], version: currentVersion + 1 });
  await expect(restartTestStorage()).rejects.toThrow('newer version');
});
