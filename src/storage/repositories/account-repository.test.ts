/*
 * Checks the account repository against storage that is opened afresh before each test: which
 * records, vaults and events a change leaves behind, and who can sign for an account. Small
 * builders make the records, and an account's public key also names its vault, so "rA key" and "rA
 * key.backup" on the disk belong to the account rA. Many tests compare the names in the vault area
 * with the records, because both have to change together. Others start two changes at once, or
 * restart the storage, to see that one passcode still opens everything. One listener collects the
 * events of all three kinds for the whole run.
 */
import { beforeEach, describe, expect, test, vi } from 'vitest';
import { LoggerService } from '#/base/logger';
import { disk } from '#/platform/disk';
import { VaultManagerModule } from '#/platform/modules/vault-manager';
import { backingOf, type Database } from '#/platform/objects';
import type { Account } from '#/storage/models/account';
import type { Fields } from '#/storage/models/fields';
import type { Network } from '#/storage/models/network';
import { openTestStorage, restartTestStorage } from '#/storage/testing';
import { Vault } from '#/storage/vault';
import {
  AccountRepository,
  CoreRepository,
  CurrencyRepository,
  NetworkRepository,
  ProfileRepository,
  TrustLineRepository,
} from './index';

/**
 * The last test also searches the disk for the bytes of this key, so it has to stay valid
 * hexadecimal text.
 */
const privateKey = '00D78B9735C3F26501C7337B8A5727FD53A6EFDBC6AA55984F098488561F985E23';
/**
 * Records and backup vaults hold these rows as one text joined by ".", and `getPendingBackup`
 * splits it into the same eight rows again.
 */
const numbers = ['554872', '394230', '209376', '323698', '140250', '387423', '652803', '258676'];

/**
 * `more` is spread last, so a test can replace a field, or take it away by passing `undefined`.
 */
const full = (address: string, more: Fields<Account> = {}): Fields<Account> => ({
  address,
  publicKey: `${address} key`,
  accessLevel: 'Full',
  encryptionLevel: 'Passcode',
  ...more,
});
/**
 * Has no public key, so purging such an account touches no vault. Tests that need a backup vault
 * beside a read-only record add the key themselves.
 */
const readOnly = (address: string): Fields<Account> => ({ address, accessLevel: 'Readonly', encryptionLevel: 'None' });
/**
 * This is the form in which a caller hands the numbers to `add`. The record itself ends up with
 * only `true` in their place.
 */
const pending = { additionalInfoString: JSON.stringify({ degenMode: numbers.join('.') }) };

/**
 * The cast only satisfies the compiler. The address has to be in the storage before a test reads a
 * field of the result.
 */
const stored = (address: string) => AccountRepository.findOne({ address }) as Account;
const network = (key: string) => NetworkRepository.findOne({ key }) as Network;

/** Stores an account's data on a network, as the ledger reports them. */
function updateDetails(address: string, more: object = {}, key = 'MAINNET') {
  // The id must begin with the address and a dot, since `purge` finds the data by that prefix. For
  // rA it is "rA.0" on MAINNET and "rA.21337" on XAHAU.
  const { networkId } = network(key);
  return AccountRepository.updateDetails(address, { id: `${address}.${networkId}`, network: network(key), ...more });
}

let database: Database;
/**
 * The listeners are registered once for the whole module, so each test has to start with an empty
 * list of calls. A removal has no second argument, and its changes are recorded as `undefined`.
 */
const events = vi.fn();
for (const event of ['accountCreate', 'accountUpdate', 'accountRemove'] as const) {
  AccountRepository.on(event, (subject, changes?: unknown) => events(event, subject.address, changes));
}

beforeEach(async () => {
  database = (await openTestStorage()).dataStore as Database;
  events.mockClear();
});

test('adds an account with its vault, and a read-only one without', async () => {
  const account = await AccountRepository.add(full('rA'), privateKey, 'key');
  // `full` gives none of these four values. `hidden` is set by the repository when it creates a
  // vault, the others are defaults of the record.
  expect(account).toMatchObject({ label: 'My account', type: 'Regular', hidden: false, order: 0 });
  expect(account.encryptionVersion).toBe(Vault.getLatestCipherVersion());
  expect(await Vault.open('rA key', 'key')).toBe(privateKey);

  await AccountRepository.add(readOnly('rB'));
  // A read-only account goes through a plain create, which refuses a known address. The event is
  // emitted after the record is stored, so the failed attempt doesn't appear in the calls below.
  await expect(AccountRepository.add(readOnly('rB'))).rejects.toThrow();
  expect(events.mock.calls).toEqual([
    ['accountCreate', 'rA', undefined],
    ['accountCreate', 'rB', undefined],
  ]);

  // Hides the account first, to show that entering its secret makes it visible again. With a
  // vault, the record is written in update mode, so the known address is no error and the count
  // stays at 2.
  await AccountRepository.update({ address: 'rB', hidden: true });
  await AccountRepository.add(full('rB'), privateKey, 'key');
  expect(AccountRepository.count()).toBe(2);
  expect(stored('rB')).toMatchObject({ accessLevel: 'Full', hidden: false });
});

// The first two cases fail before a vault is written, because the secret or the name of the vault
// is absent. An explicit `undefined` replaces the value that `full` would give.
test.each([
  [full('rA'), undefined, 'private key and encryption key is required for full access accounts!'],
  [full('rA', { publicKey: undefined }), privateKey, 'account public key is required'],
  [full('rA', { accessLevel: undefined }), privateKey, 'must not be empty'],
])('refuses an incomplete account and leaves no vault', async (account, secret, message) => {
  await expect(AccountRepository.add(account, secret, 'key')).rejects.toThrow(message);
  expect(AccountRepository.count()).toBe(0);
  expect(disk.keys('vaults')).toEqual([]);
});

test('keeps the secret numbers of a pending backup until they are written down', async () => {
  const account = await AccountRepository.add(full('rA', pending), privateKey, 'key');
  // The numbers were taken out of the record and went to the backup vault. The mark alone tells
  // `getPendingBackup` to look there.
  expect(account.additionalInfoString).toBe('{"degenMode":true}');
  expect(await AccountRepository.getPendingBackup(account, 'key')).toEqual(numbers);
  expect(await AccountRepository.getPendingBackup(account, 'wrong')).toBeUndefined();

  // A change that doesn't mention the additional information must not count as a finished backup,
  // so the numbers survive a new label.
  await AccountRepository.update({ address: 'rA', label: 'Savings' });
  expect(await AccountRepository.getPendingBackup(account, 'key')).toEqual(numbers);
  // Information without `degenMode` ends the pending backup. This deletes the backup vault in the
  // same step, while the vault with the private key stays.
  await AccountRepository.update({ address: 'rA', additionalInfoString: '{}' });
  expect(await AccountRepository.getPendingBackup(account, 'key')).toBeUndefined();
  expect(disk.keys('vaults')).toEqual(['rA key']);
});

test('refuses to replace the only copy of secret numbers by a mark', async () => {
  // There is a backup vault but no record yet. Adding the account with a bare mark would replace
  // that vault without having the numbers, so it has to fail before any vault changes.
  await Vault.createBackup('rA key', numbers.join('.'), 'key');
  const marked = full('rA', { additionalInfoString: '{"degenMode":true}' });
  await expect(AccountRepository.add(marked, privateKey, 'key')).rejects.toThrow('requires the secret numbers');
  expect(await Vault.openBackup('rA key', 'key')).toBe(numbers.join('.'));

  const account = await AccountRepository.add(full('rA', pending), privateKey, 'key');
  // No additional information is given here, so the stored mark decides. The stored account has
  // its own key, and the exception for read-only accounts doesn't apply.
  await expect(AccountRepository.add(full('rA'), privateKey, 'other')).rejects.toThrow('requires the secret numbers');
  expect(await AccountRepository.getPendingBackup(account, 'key')).toEqual(numbers);
});

test('moves the secret numbers of an early release from the record to the backup vault', async () => {
  await AccountRepository.add(full('rA'), privateKey, 'key');
  // An update writes the additional information as it is, so the numbers themselves are now in the
  // record, as an early release left them. It still has `degenMode`, so no backup vault is purged.
  await AccountRepository.update({ address: 'rA', ...pending });
  const account = stored('rA');
  // The numbers are readable in the record, yet the key must open the account's vault before they
  // are returned or moved.
  expect(await AccountRepository.getPendingBackup(account, 'wrong')).toBeUndefined();
  expect(await AccountRepository.getPendingBackup(account, 'key')).toEqual(numbers);
  expect(account.additionalInfo).toEqual({ degenMode: true });
  // The first successful call replaced the numbers by a mark, so this one reads them from the
  // backup vault.
  expect(await AccountRepository.getPendingBackup(account, 'key')).toEqual(numbers);
});

describe('an account that an early release made read-only', () => {
  const mark = { additionalInfoString: '{"degenMode":true}' };
  // Read-only records are stored without the steps for a vault, so the numbers or the mark stay in
  // them unchanged. The public key is needed because it names the backup vault.
  const left = (info: object) => AccountRepository.add({ ...readOnly('rA'), publicKey: 'rA key', ...info });

  test.each([
    ['the record', pending, undefined],
    ['the backup vault', mark, numbers.join('.')],
  ])('returns the numbers in %s for the right passcode until they are written down', async (_, info, inVault) => {
    // The result is the hash of the passcode, not the passcode. It opens the passcode's own vault,
    // which is how a read-only account checks the key that it is given.
    const passcode = await CoreRepository.setPasscode('111111');
    const account = await left(info);
    if (inVault) await Vault.createBackup('rA key', inVault, passcode);
    expect(await AccountRepository.getPendingBackup(account, 'wrong')).toBeUndefined();
    expect(await AccountRepository.getPendingBackup(account, passcode)).toEqual(numbers);

    // The numbers have to follow the passcode in both cases: a backup vault gets the new key, and
    // numbers in the record are guarded by the passcode's vault. The restart shows that this is on
    // the disk and not only in memory.
    const next = await AccountRepository.changePasscode('222222');
    await restartTestStorage();
    expect(await AccountRepository.getPendingBackup(stored('rA'), next)).toEqual(numbers);
    await AccountRepository.update({ address: 'rA', additionalInfoString: '{}' });
    expect(await AccountRepository.getPendingBackup(stored('rA'), next)).toBeUndefined();
    expect(disk.keys('vaults')).toEqual(['passcode']);
  });

  test('loses a mark without numbers when the right passcode is entered', async () => {
    const passcode = await CoreRepository.setPasscode('111111');
    const account = await left(mark);
    // The wrong key has to come first, because the right one removes the mark. Until the passcode
    // is confirmed, a mark must stay even if no backup vault exists.
    for (const [key, info] of [
      ['wrong', mark.additionalInfoString],
      [passcode, '{}'],
    ] as const) {
      expect(await AccountRepository.getPendingBackup(account, key)).toBeUndefined();
      expect(account.additionalInfoString).toBe(info);
    }
  });

  test.each([
    ['another key', () => Vault.createBackup('rA key', numbers.join('.'), 'password')],
    ['damaged content', async () => disk.put('vaults', 'rA key.backup', Uint8Array.of(1, 2, 3))],
  ])('never prevents a new passcode, and keeps its mark, if the backup vault has %s', async (_, leave) => {
    const passcode = await CoreRepository.setPasscode('111111');
    const account = await left(mark);
    await leave();
    // Kept to compare the bytes afterwards. A backup vault that the passcode can't open may still
    // hold the only copy of the numbers, so it must be neither deleted nor rewritten.
    const backup = disk.get('vaults', 'rA key.backup');
    // The vault exists, so the mark isn't taken for one without numbers, although nothing can be
    // read.
    expect(await AccountRepository.getPendingBackup(account, passcode)).toBeUndefined();
    expect(await AccountRepository.changePasscode('222222')).toBeTruthy();
    expect([account.additionalInfo, disk.get('vaults', 'rA key.backup')]).toEqual([{ degenMode: true }, backup]);
  });

  test('gets its secret while the passcode changes, and its vault never keeps the old passcode', async () => {
    const old = await CoreRepository.setPasscode('111111');
    await left(mark);
    // Both start with the old hash. Adding gives the account a vault under the old passcode, which
    // wasn't among those being encrypted anew, so the change of the passcode has to give up.
    const results = await Promise.allSettled([
      AccountRepository.add(full('rA'), privateKey, old),
      AccountRepository.changePasscode('222222'),
    ]);
    expect(results.map(({ status }) => status)).toEqual(['fulfilled', 'rejected']);
    // `checkPasscode` returns the hash for the valid passcode, so the old one still works, and
    // with it the new vault.
    expect(await CoreRepository.checkPasscode('111111')).toBe(old);
  });

  test.each([
    ['with numbers, which are kept', pending, numbers],
    ['without numbers', mark, undefined],
  ])('can get its secret again, %s', async (_, info, kept) => {
    await left(info);
    // No additional information is passed, so the stored one is used. Numbers in it move to the
    // new backup vault, whereas a bare mark is dropped, because the user has just entered the
    // secret.
    const account = await AccountRepository.add(full('rA'), privateKey, 'key');
    expect(await Vault.open('rA key', 'key')).toBe(privateKey);
    expect(account.additionalInfo).toEqual(kept ? { degenMode: true } : {});
    expect(await AccountRepository.getPendingBackup(account, 'key')).toEqual(kept);
  });
});

test('a downgrade deletes the secret, its pending backup and the mark', async () => {
  const account = await AccountRepository.add(full('rA', pending), privateKey, 'key');
  await AccountRepository.downgrade(account);
  expect(account).toMatchObject({ accessLevel: 'Readonly', encryptionLevel: 'None', additionalInfoString: '{}' });
  expect(account.encryptionVersion).toBeUndefined();
  expect(disk.keys('vaults')).toEqual([]);
  events.mockClear();
  // The account has no key of its own any more, so the second call returns at once and must not
  // report a change.
  await AccountRepository.downgrade(account);
  expect(events).not.toHaveBeenCalled();
});

test('deletes everything that belongs to an account, and nothing of others', async () => {
  const lines = (address: string) => [{ id: `${address}.rIssuer.USD}`, balance: '1' }];
  // One address is the beginning of the other. Only the dot in the prefix "rA." keeps the data of
  // rAB out of the deletion.
  for (const address of ['rA', 'rAB']) {
    await AccountRepository.add(full(address, pending), privateKey, 'key');
    await updateDetails(address, { lines: lines(address) });
    await updateDetails(address, { lines: [{ id: `${address}.rIssuer.EUR}` }] }, 'XAHAU');
    // The line is in no list any more, but it still exists.
    await updateDetails(address, { lines: [] }, 'XAHAU');
  }
  const account = stored('rA');
  CoreRepository.setDefaultAccount(account);
  expect(await AccountRepository.purge(account)).toBe(true);
  expect(account.isValid()).toBe(false);
  expect(CoreRepository.getDefaultAccount()).toBeUndefined();
  // The event gets copies of the address and the public key that were read before the deletion, as
  // the record itself is invalid by now.
  expect(events).toHaveBeenLastCalledWith('accountRemove', 'rA', undefined);
  expect(TrustLineRepository.findAll().map(({ id }) => id)).toEqual(['rAB.rIssuer.USD}', 'rAB.rIssuer.EUR}']);
  // The two that remain are the data of rAB on MAINNET and on XAHAU.
  expect(database.objects('AccountDetails')).toHaveLength(2);
  expect(disk.keys('vaults')).toEqual(['rAB key', 'rAB key.backup']);
});

test('stores the data of each network separately', async () => {
  await expect(updateDetails('rA')).rejects.toThrow('Account with address rA not found!');
  await AccountRepository.add(readOnly('rA'));
  const account = stored('rA');
  // Without data from a network, the account has to answer with defaults, since screens can read
  // it before the first update.
  expect([
    account.balance,
    account.ownerCount,
    account.reward,
    account.flags,
    account.lines,
    account.getStateVersion(),
  ]).toEqual([0, 0, {}, undefined, undefined, 0]);

  await updateDetails('rA', { balance: 5, flagsString: '{"disableMasterKey":true}' });
  // Gives only a balance. The flags of the first update are still there below, so the fields that
  // an update leaves out keep their values.
  await updateDetails('rA', { balance: 6 });
  await updateDetails('rA', { balance: 7 }, 'XAHAU');
  expect(account.details).toHaveLength(2);
  expect([account.balance, account.flags]).toEqual([6, { disableMasterKey: true }]);
  // The same account object now gives other values, because its getters follow the selected
  // network. It needn't be read again.
  CoreRepository.setDefaultNetwork(network('XAHAU'));
  expect([account.balance, account.flags]).toEqual([7, {}]);
});

test('a trust line belongs to one network, and keeps its order and mark when it is updated', async () => {
  await AccountRepository.add(readOnly('rA'));
  const currency = await CurrencyRepository.upsert({ id: 'rIssuer.USD', issuer: 'rIssuer', currencyCode: 'USD' });
  const refresh = (key: string, balance: string) =>
    updateDetails('rA', { lines: [{ id: `rA.${network(key).networkId}.rIssuer.USD}`, currency, balance }] }, key);
  // Selecting the network is a side effect that lasts: the two `hasCurrency` checks below run on
  // XAHAU, the last one shown.
  const shown = (key: string) => {
    CoreRepository.setDefaultNetwork(network(key));
    return stored('rA').lines?.map(({ balance, order, favorite }) => [balance, order, favorite]);
  };
  await refresh('MAINNET', '1');
  await refresh('XAHAU', '2');
  await TrustLineRepository.update({ id: 'rA.0.rIssuer.USD}', order: 3, favorite: true });
  // The ledger's data contain neither order nor mark, so the update must leave alone what the user
  // has set.
  await refresh('MAINNET', '4');
  expect(shown('MAINNET')).toEqual([['4', 3, true]]);
  expect(shown('XAHAU')).toEqual([['2', 0, false]]);
  expect(AccountRepository.hasCurrency(stored('rA'), { issuer: 'rIssuer', currency: 'USD' })).toBe(true);
  expect(AccountRepository.hasCurrency(stored('rA'), { issuer: 'rIssuer', currency: 'EUR' })).toBe(false);

  // Screens may still show the token after the account has lost it.
  const line = TrustLineRepository.findOne({ id: 'rA.0.rIssuer.USD}' });
  // The line leaves the account's list, but its record stays with the balance "0". The line on
  // XAHAU has an id of its own and isn't affected.
  await updateDetails('rA', { lines: [] });
  expect(line).toMatchObject({ balance: '0', order: 3, favorite: true });
  expect(shown('XAHAU')).toEqual([['2', 0, false]]);
});

test.each(['rA.rIssuer.USD', 'rA.rIssuer.USD}'])(
  'each network takes over the line %s, which earlier releases had for all networks',
  async (id) => {
    await AccountRepository.add(readOnly('rA'));
    const former = { id, balance: '1', order: 3, favorite: true };
    const networks = ['MAINNET', 'XAHAU'];
    // Both networks now refer to one and the same line, as in the data of earlier releases.
    for (const key of networks) await updateDetails('rA', { lines: [former] }, key);
    for (const [index, key] of networks.entries()) {
      const { networkId } = network(key);
      // From "rA.0.rIssuer.USD}", the repository derives the former id "rA.rIssuer.USD}" and then
      // tries it without the brace. MAINNET comes first, while XAHAU still uses the line, and gets
      // a copy. XAHAU is then the only owner, so the line itself is given the new id. That makes
      // two lines and not three.
      await updateDetails('rA', { lines: [{ id: `rA.${networkId}.rIssuer.USD}`, balance: `${index + 5}` }] }, key);
    }
    const states = stored('rA').details.map(({ lines }) => lines.map((line) => line.toJSON()));
    expect(states).toMatchObject([
      [{ ...former, id: 'rA.0.rIssuer.USD}', balance: '5' }],
      [{ ...former, id: 'rA.21337.rIssuer.USD}', balance: '6' }],
    ]);
    expect(TrustLineRepository.count()).toBe(2);
  },
);

// A name only alters how a token is shown. The version has to change when the amounts do.
test('the state version changes with a balance, but not with the name of a currency', async () => {
  await AccountRepository.add(readOnly('rA'));
  const currency = await CurrencyRepository.upsert({ id: 'rIssuer.USD', issuer: 'rIssuer', currencyCode: 'USD' });
  await updateDetails('rA', { lines: [{ id: 'line', currency }] });
  const before = stored('rA').getStateVersion();
  await CurrencyRepository.update({ id: 'rIssuer.USD', name: 'Dollar' });
  expect(stored('rA').getStateVersion()).toBe(before);
  await TrustLineRepository.update({ id: 'line', balance: '1' });
  expect(stored('rA').getStateVersion()).not.toBe(before);
});

test('finds the accounts that can sign, and those that can spend', async () => {
  const locked = { flagsString: '{"disableMasterKey":true}' };
  // An own key counts unless `disableMasterKey` is set, and a regular key counts only if the app
  // has full access to that account. Nobody in the app has the key of "nobody". The last two have
  // a balance of 0, so they can sign but not spend.
  const accounts = {
    owner: { balance: 1 },
    'with a held key': { balance: 1, regularKey: 'owner', ...locked },
    'with a lost key': { balance: 1, regularKey: 'nobody', ...locked },
    'signed by several': { balance: 1, ...locked },
    'with a lost key beside its own': { balance: 0, regularKey: 'nobody' },
    'with a held key beside its own': { balance: 0, regularKey: 'owner' },
  };
  // The expected lists below follow the order in which the accounts are added here.
  for (const [address, details] of Object.entries(accounts)) {
    // The account of a card has full access, too, but needs no vault.
    await AccountRepository.add(full(address, { type: 'Tangem' }));
    await updateDetails(address, details);
  }
  // These are read-only, so only a regular key can help. "signed by none" names an account that is
  // in the app, but read-only itself, and so has no key to sign with.
  for (const [address, regularKey] of [
    ['signed by another', 'owner'],
    ['only looked at', ''],
    ['signed by none', 'only looked at'],
  ] as const) {
    await AccountRepository.add({ ...readOnly(address), hidden: address === 'signed by another' });
    await updateDetails(address, { balance: 1, regularKey });
  }
  const names = (list: Account[]) => list.map(({ address }) => address);
  expect(names(AccountRepository.getSignableAccounts())).toEqual([
    'owner',
    'with a held key',
    'with a lost key beside its own',
    'with a held key beside its own',
    'signed by another',
  ]);
  expect(names(AccountRepository.getSpendableAccounts())).toEqual(['owner', 'with a held key']);
  expect(names(AccountRepository.getSpendableAccounts(true))).toEqual([
    'owner',
    'with a held key',
    'signed by another',
  ]);
  // Compares only the address, so an account that could also sign with its own key is included.
  expect(names(AccountRepository.getRegularKeys('owner'))).toEqual([
    'with a held key',
    'with a held key beside its own',
    'signed by another',
  ]);
  expect(AccountRepository.isSignable(stored('with a lost key'))).toBe(false);
  // Another account has this one as its regular key. But a read-only account holds no key, so
  // nothing is lost with it.
  expect(AccountRepository.getDependents(stored('only looked at'))).toEqual([]);

  // No account has data on this network, so every balance is 0.
  CoreRepository.setDefaultNetwork(network('XAHAU'));
  expect(AccountRepository.getSpendableAccounts(true)).toEqual([]);
  // Without the owner's key, nobody can sign for these accounts. This is true on every network.
  expect(names(AccountRepository.getDependents(stored('owner')))).toEqual(['with a held key', 'signed by another']);
});

test('a new passcode is valid for the app and its vaults, or the old one still is for both', async () => {
  const old = await CoreRepository.setPasscode('111111');
  await AccountRepository.add(full('rA', pending), privateKey, old);
  // This vault has a passphrase of its own, so a new passcode must leave it as it is.
  await AccountRepository.add(full('rB', { encryptionLevel: 'Passphrase' }), privateKey, 'passphrase');

  // Fails only once, so the second attempt below runs with the real function.
  vi.spyOn(VaultManagerModule, 'reKeyBatchVaults').mockRejectedValueOnce(new Error('The disk is full'));
  await expect(AccountRepository.changePasscode('222222')).rejects.toThrow('The disk is full');
  expect(await CoreRepository.checkPasscode('111111')).toBe(old);
  expect(await Vault.open('rA key', old)).toBe(privateKey);

  const hash = await AccountRepository.changePasscode('222222');
  await restartTestStorage();
  // An empty text means that the passcode is wrong. After the restart, only the new one gives a
  // hash.
  expect([await CoreRepository.checkPasscode('111111'), await CoreRepository.checkPasscode('222222')]).toEqual([
    '',
    hash,
  ]);
  expect(await Vault.open('rA key', hash)).toBe(privateKey);
  expect(await Vault.openBackup('rA key', hash)).toBe(numbers.join('.'));
  expect(await Vault.open('rB key', 'passphrase')).toBe(privateKey);
});

test('never leaves a vault with an old passcode', async () => {
  const old = await CoreRepository.setPasscode('111111');
  await AccountRepository.add(full('rA'), privateKey, old);
  // rB gets its vault while the others are being encrypted, so the change of the passcode fails as
  // a whole. The old hash stays valid, which is why rC can still be added with it.
  const results = await Promise.allSettled([
    AccountRepository.add(full('rB'), privateKey, old),
    AccountRepository.changePasscode('222222'),
    AccountRepository.add(full('rC'), privateKey, old),
  ]);
  expect(results.map(({ status }) => status)).toEqual(['fulfilled', 'rejected', 'fulfilled']);
  // A passcode that is already set can't be replaced in this way, which would leave the vaults
  // under the old one. Only `changePasscode` may do that.
  expect(await CoreRepository.setPasscode('333333')).toBe('');

  const hash = await AccountRepository.changePasscode('222222');
  // The key for a passcode account must also open the passcode's vault. The old hash no longer
  // does, and rD leaves no vault: the four below are the passcode's and those of rA, rB and rC.
  await expect(AccountRepository.add(full('rD'), privateKey, old)).rejects.toThrow('does not open');
  for (const name of ['rA key', 'rB key', 'rC key']) expect(await Vault.open(name, hash)).toBe(privateKey);
  expect(disk.keys('vaults')).toHaveLength(4);
});

test('an account can be added again in spite of its old vault and record', async () => {
  const old = await CoreRepository.setPasscode('111111');
  // An earlier installation had another passcode.
  await Vault.createWithBackup('rA key', privateKey, numbers.join('.'), 'unknown');
  // The old vault can't be opened with this passcode, so adding has to replace it. Otherwise it
  // would also block the change of the passcode that follows.
  const former = await AccountRepository.add(full('rA'), privateKey, old);
  const hash = await AccountRepository.changePasscode('222222');

  await AccountRepository.purge(former);
  await AccountRepository.add(full('rA'), privateKey, hash);
  // `former` refers to the deleted record, although one with the same address exists again. The
  // error is thrown inside the write that belongs to the purge, so the new vault survives.
  await expect(AccountRepository.purge(former)).rejects.toThrow('Item not found!');
  expect(await Vault.open('rA key', hash)).toBe(privateKey);
});

test('a new vault key also updates the version of the cipher', async () => {
  const account = await AccountRepository.add(full('rA'), privateKey, 'old');
  // Pretends that the vault has an older cipher, so that the new version below must come from the
  // change of the key.
  await AccountRepository.update({ address: 'rA', encryptionVersion: 0 });
  await AccountRepository.changeVaultKey(account, 'old', 'new');
  expect(account.encryptionVersion).toBe(Vault.getLatestCipherVersion());
  expect(await Vault.open('rA key', 'new')).toBe(privateKey);
});

test('writes a vault and its record to the disk in a single task', async () => {
  const hash = await CoreRepository.setPasscode('111111');
  const tasks: Set<string>[] = [];
  // Groups writes that happen without a pause. The microtask marks the set as ended once the
  // current code has run, so a write after an `await` opens a second set, and the comparison below
  // fails.
  const note = (area: string) => {
    if (tasks.length === 0 || tasks.at(-1)?.has('ended')) tasks.push(new Set());
    const task = tasks.at(-1)?.add(area);
    queueMicrotask(() => task?.add('ended'));
  };
  // The replacements need the original functions, as calling `disk.put` from within its own mock
  // would never end.
  const { put, remove } = disk;
  vi.spyOn(disk, 'put').mockImplementation((area, ...entry) => {
    note(area);
    put(area, ...entry);
  });
  vi.spyOn(disk, 'remove').mockImplementation((area, name) => {
    note(area);
    remove(area, name);
  });

  const settings = CoreRepository.getSettings();
  // Puts the hash directly into the stored row, so that sealing it has to change both the row and
  // a vault.
  database.write(() => backingOf(settings).write('passcode', hash));

  const both = ['rows', 'vaults'];
  // The order matters, since each change starts from what the previous one left.
  // `settings.passcode` is read only when its function runs, so it is the hash after the change of
  // the passcode.
  const changes: [areas: string[], change: () => Promise<unknown>][] = [
    [both, () => CoreRepository.sealStoredPasscode()],
    [both, () => AccountRepository.add(full('rA', pending), privateKey, hash)],
    [['vaults'], () => AccountRepository.changePasscode('222222')],
    [both, () => AccountRepository.update({ address: 'rA', additionalInfoString: '{}' })],
    [both, () => AccountRepository.downgrade(stored('rA'))],
    [both, () => AccountRepository.add(full('rA'), privateKey, settings.passcode)],
    [both, () => AccountRepository.changeVaultKey(stored('rA'), settings.passcode ?? '', 'new')],
    [both, () => AccountRepository.purge(stored('rA'))],
  ];
  for (const [areas, change] of changes) {
    // An old version, so that changing the key also changes the record.
    if (AccountRepository.count() > 0) await AccountRepository.update({ address: 'rA', encryptionVersion: 0 });
    // Forgets the writes of the preparation above, so that only those of the change itself are
    // counted.
    tasks.length = 0;
    await change();
    expect(tasks, String(change)).toEqual([new Set([...areas, 'ended'])]);
  }
  vi.restoreAllMocks();
});

test('leaves no readable secret on the disk, in the log or in an error', async () => {
  const passcode = '482913';
  const hash = await CoreRepository.setPasscode(passcode);
  const profile = await ProfileRepository.saveProfile({ accessToken: 'access token', refreshToken: 'refresh token' });
  LoggerService.createLogger('').debug('records', [CoreRepository.getSettings(), profile]);
  const account = await AccountRepository.add(full('rA', { ...pending, label: 'My savings' }), privateKey, hash);
  const ofEarlyRelease = await AccountRepository.add({ ...readOnly('rC'), ...pending });
  LoggerService.createLogger('').debug('account', ofEarlyRelease);
  await AccountRepository.getPendingBackup(account, 'wrong passphrase');
  // Both attempts fail with secrets in their arguments. The order 0.5 is refused by the record,
  // the other one by the vault, and the messages may name the field but not the content.
  const failures = await Promise.allSettled([
    AccountRepository.add(full('rB', { ...pending, order: 0.5 }), privateKey, hash),
    AccountRepository.changeVaultKey(account, 'wrong passphrase', hash),
  ]);
  const errors = failures.map((failure) => (failure.status === 'rejected' ? String(failure.reason.stack) : ''));
  expect(errors).toEqual([expect.stringContaining('Account.order'), expect.stringContaining('does not open')]);

  const areas = ['rows', 'vaults', 'keys', 'preferences'] as const;
  const values = areas.flatMap((area) => disk.keys(area).flatMap((name) => [name, disk.get(area, name)]));
  // Latin-1 turns each byte into exactly one character, so that a secret stored as raw bytes can
  // be found with a text search.
  const contents = values.map((value) =>
    value instanceof Uint8Array ? Buffer.from(value).toString('latin1') : String(value),
  );
  const seen = [...contents, ...errors, JSON.stringify(LoggerService.getLogs())].join('\n').toLowerCase();
  // Shows that the search can find something at all: the public key is the name of a vault and may
  // be readable.
  expect(seen).toContain('ra key');

  const inHex = [hash, privateKey, await VaultManagerModule.getStorageEncryptionKey()];
  // A secret could also be stored as bytes instead of hexadecimal digits, so both forms are
  // searched for.
  const asBytes = inHex.map((secret) => Buffer.from(secret, 'hex').toString('latin1'));
  const secrets = [
    passcode,
    'wrong passphrase',
    'My savings',
    'access token',
    'refresh token',
    ...numbers,
    ...inHex,
    ...asBytes,
  ];
  // Both sides are in lower case, because hexadecimal digits may be written either way. Comparing
  // the filtered list with an empty one makes a failure name the secrets that were found.
  expect(secrets.filter((secret) => seen.includes(secret.toLowerCase()))).toEqual([]);
});
