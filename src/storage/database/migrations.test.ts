/*
 * Builds database files in the form of old versions, updates them and compares what is left of the
 * records. Some tests let `Storage` take a file through all later versions, and check the order of
 * the steps, a failure halfway and a gap in the list. The table at the end takes one step at a
 * time: it fills a file of version `from` and opens it again with the next version. The other
 * tests compare the list of versions with the folder, the schemas with the models, and the
 * released schemas with a fixed hash.
 */
import { readdirSync, readFileSync } from 'node:fs';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { AppConfig, NetworkConfig } from '#/base/constants';
import { SHA256 } from '#/base/crypto';
import { LoggerService } from '#/base/logger';
import { openMemoryDisk } from '#/platform/disk';
import { closeDatabase, type Database, ObjectId, openDatabase, schemaVersionOf } from '#/platform/objects';
import * as models from '#/storage/models';
import { AccountRepository, CoreRepository, NetworkRepository } from '#/storage/repositories';
import { PASSCODE_VAULT, Vault } from '#/storage/vault';
import { SchemaVersions } from './schemas';
import type { SchemaVersion } from './schemas/version';
import { Storage } from './storage';

const { path } = AppConfig.storage;
const [holder, other, issuer] = ['rHolder', 'rOther', 'rIssuer'];
let key: Uint8Array;

// Each test starts with a new disk and an empty log. The log matters because the first test reads
// the finished steps from it.
beforeEach(async () => {
  openMemoryDisk();
  LoggerService.clearLogs();
  key = await Vault.getStorageEncryptionKey();
});

/** Opens the file with the schemas of one version, as the app of that time did. */
function openAt(version: number): Database {
  const found = SchemaVersions.find(({ schemaVersion }) => schemaVersion === version);
  if (!found) throw new Error(`There is no version ${version}.`);
  const schemas = Object.values(found.schemas).map(({ schema }) => schema);
  // The same path is opened again with other schemas, so the database of the version before has to
  // be closed first. Objects read from it shouldn't be used after this.
  closeDatabase(path);
  return openDatabase({ path, key, schemas, version, migration: found.migration });
}

/** Adds an account with one trust line, in the form of one version. */
function fill(database: Database, version: number): void {
  // The form follows the version: amounts are numbers up to 13 and texts from 14 on, lines have an
  // `id` from 9 on, and the code of a currency is called `currencyCode` from 16 on. A new version
  // that renames one of these fields needs another case here.
  const amount = (value: number) => (version < 14 ? value : String(value));
  const code = version < 16 ? 'currency' : 'currencyCode';
  const line = {
    ...(version >= 9 && { id: `${holder}.${issuer}.USD` }),
    currency: { id: `${issuer}.USD`, issuer, [code]: 'USD', name: 'Dollar' },
    balance: amount(12.5),
    limit: amount(100),
  };
  const account = { address: holder, label: 'Savings', accessLevel: 'Full', encryptionLevel: 'Passcode' };
  database.write(() => {
    // Up to version 13, balance and lines belong to the account itself, and `default` marks the
    // account in use. Later they are in `details`, one record for each network, and `Core` links
    // to the account and the network.
    if (version < 14) {
      database.create('Account', { ...account, default: true, balance: 25, lines: [line] });
      // All migrations keep this record, so one file is enough.
      database.create('Core', version === 1 ? { passcode: 'hash' } : {});
      return;
    }
    // Only version 14 uses the network's number as its key. From 15 on, the key is an `ObjectId`,
    // and the number 0 is in `networkId`.
    const ids = version === 14 ? { id: 0 } : { id: new ObjectId(), networkId: 0 };
    const { nativeAsset } = NetworkConfig.networks[0];
    const network = database.create('Network', {
      ...{ ...ids, key: 'MAINNET', name: 'XRP Ledger', color: '#000000', type: 'Mainnet', nativeAsset },
    });
    // The key consists of the address and the number of the network, here `rHolder.0`.
    const details = [{ id: `${holder}.0`, network, balance: 25, lines: [line] }];
    database.create('Core', { network, account: { ...account, details } });
  });
}

test.each(SchemaVersions.map(({ schemaVersion }) => schemaVersion))('updates a file of version %i', async (version) => {
  fill(openAt(version), version);
  const storage = new Storage();
  storage.close();
  await storage.initialize();

  const steps = LoggerService.getLogs().flatMap(
    ({ message }) => message.match(/^Successfully migrate to v(\d+)$/)?.[1] ?? [],
  );
  // Versions count from 1 and positions from 0, so `slice(version)` begins with the version after
  // the file's own. A file of version 20 expects 21 as its first step, and a file of the newest
  // version expects none.
  expect(steps).toEqual(SchemaVersions.slice(version).map(({ schemaVersion }) => String(schemaVersion)));

  const settings = CoreRepository.getSettings();
  expect(settings.getStoredPasscode()).toBeUndefined();
  // Only the file of version 1 was filled with a passcode. It has to leave the settings, and from
  // then on it opens the vault.
  if (version === 1) expect(await Vault.open(PASSCODE_VAULT, 'hash')).toBeTruthy();
  const { account, network } = settings;
  expect(network?.key).toBe('MAINNET');
  // Files before version 14 contain no networks, so the update adds all those of the
  // configuration. Later files already have the one from `fill`, and it must stay the only one.
  expect(NetworkRepository.count()).toBe(version < 14 ? NetworkConfig.networks.length : 1);
  // `toBe` asks for the identical object: the settings must link to the stored account, not to a
  // copy of it.
  expect(account).toBe(AccountRepository.findOne({ address: holder }));
  expect(account).toMatchObject({ label: 'Savings', type: 'Regular', balance: 25 });
  expect(account?.lines).toHaveLength(1);
  expect(account?.lines?.[0]).toMatchObject({
    balance: '12.5',
    limit: '100',
    currency: { currencyCode: 'USD', name: 'Dollar' },
  });
});

test('when a migration fails, the file stays at the version before, and the next start continues there', async () => {
  fill(openAt(13), 13);
  // Position 15 holds version 16. Starting at 13, the steps to 14 and 15 succeed and are kept, and
  // the third one throws.
  const step = vi.spyOn(SchemaVersions[15] as SchemaVersion, 'migration').mockImplementation(() => {
    throw new Error('No such luck');
  });
  const storage = new Storage();
  storage.close();
  await expect(storage.initialize()).rejects.toThrow('No such luck');
  expect(schemaVersionOf(path, key)).toBe(15);

  step.mockRestore();
  // The real migration is back, so the same storage can go on from 15 to the newest version.
  await storage.initialize();
  expect(schemaVersionOf(path, key)).toBe(SchemaVersions.at(-1)?.schemaVersion);
  expect(AccountRepository.findOne({ address: holder })?.balance).toBe(25);
});

test('notices a migration that is missing in the list', async () => {
  fill(openAt(13), 13);
  const steps = SchemaVersions as unknown as SchemaVersion[];
  // Takes version 17 out of the list that all tests share. It is put back even if this test fails,
  // because the tests below need the complete list.
  const left = steps.splice(16, 1);
  onTestFinished(() => void steps.splice(16, 0, ...left));
  const storage = new Storage();
  storage.close();
  await expect(storage.initialize()).rejects.toThrow('The migration to version 17 is missing.');
});

test('lists every version that has a file', () => {
  const files = readdirSync(new URL('./schemas', import.meta.url));
  // The names are sorted as numbers, because as texts `v10` would come before `v2`. Other files in
  // the folder don't match the pattern.
  const versions = files.flatMap((file) => file.match(/^v(\d+)\.ts$/)?.[1] ?? []).map(Number);
  expect(SchemaVersions.map(({ schemaVersion }) => schemaVersion)).toEqual(versions.sort((a, b) => a - b));
});

test.each(Object.values(models).map(({ name, schema }) => [name, schema] as const))(
  'stores every field that the model %s declares',
  (name, schema) => {
    const folder = new URL('../models/', import.meta.url);
    const sources = readdirSync(folder).map((file) => readFileSync(new URL(file, folder), 'utf8'));
    // The space after the name keeps a model from matching a class whose name only begins the same
    // way. Without a match the text is empty, and the test fails at the check for an empty list.
    const source = sources.find((text) => text.includes(`export class ${name} `)) ?? '';
    // The compiler doesn't notice if the schema lacks a field. Its value would always be undefined.
    const declared = [...source.matchAll(/^ {2}declare (?:readonly )?(\w+)/gm)].map(([, field]) => field);
    // Without this line, a model whose fields aren't found would pass, because an empty list is
    // contained in every other. The pattern relies on an indentation of two spaces and on the word
    // `declare`.
    expect(declared).not.toEqual([]);
    expect(Object.keys(schema.properties)).toEqual(expect.arrayContaining(declared));
  },
);

test('released versions stay unchanged, so a new field needs a new version', async () => {
  // After the release of a new version, both the number and the hash have to include it.
  const released = SchemaVersions.slice(0, 22).map(({ schemas }) => schemas);
  // Defaults may change, because each record is stored with its values. Accounts once had a field of that name.
  const fields = JSON.stringify(released, (name, value) =>
    name === 'default' && typeof value !== 'object' ? undefined : value,
  );
  // The hash covers the schemas but not the code of the migrations. It also depends on the order
  // of the fields, so merely moving one in a released schema changes it.
  expect(await SHA256(fields)).toBe('40ffdcae7c407df4b1e694d405dc5ec811c3d971643fd7be513b69fec497be72');
});

interface Step {
  what: string;
  from: number;
  /**
   * Runs inside a write transaction on a file of version `from`, so the records need that
   * version's field names.
   */
  records: (database: Database) => void;
  /**
   * Gets the database after exactly one migration, the one to `from + 1`.
   */
  read: (database: Database) => unknown;
  expected: unknown;
}

const account = (address: string, more = {}) => ({ address, accessLevel: 'Full', encryptionLevel: 'None', ...more });
/**
 * The field `currency` holds the code, as it did before version 16. The key `old.USD` differs from
 * the later form `rIssuer.USD`, so a test sees whether the key was replaced.
 */
const currency = (code: string, more = {}) => ({ id: `old.${code}`, issuer, currency: code, ...more });

const steps: Step[] = [
  {
    what: 'accounts are numbered',
    from: 1,
    records: (database) => {
      for (const address of [holder, other]) database.create('Account', account(address));
    },
    read: (database) => database.objects('Account').map(({ order }) => order),
    expected: [0, 1],
  },
  {
    what: 'lines get keys; those without a holder or a currency go',
    from: 8,
    // Of three lines, only the one in USD has both an account and a currency. The one in EUR
    // belongs to nobody, and `{}` has no currency.
    records: (database) => {
      database.create('TrustLine', { currency: currency('EUR') });
      database.create('Account', account(holder, { lines: [{ currency: currency('USD') }, {}] }));
    },
    read: (database) => database.objects('TrustLine').map(({ id }) => id),
    expected: ['rHolder.rIssuer.USD'],
  },
  {
    what: 'one currency under two keys becomes one, and so do the lines that an account has in it',
    from: 8,
    records: (database) => {
      // Both records mean USD of the same issuer. The first account has a line in each of them and
      // keeps the one with balance 1. The line of the other account has to move to the currency
      // that remains.
      const [usd, again] = ['a', 'b'].map((id) => database.create('Currency', currency('USD', { id })));
      const lines = [{ currency: usd, balance: 1 }, { currency: again }];
      database.create('Account', account(holder, { lines }));
      database.create('Account', account(other, { lines: [{ currency: again, balance: 2 }] }));
    },
    read: (database) => [
      database.objects('Currency').map(({ id }) => id),
      database.objects('Account').map(({ lines }) => JSON.parse(JSON.stringify(lines))),
    ],
    expected: [
      ['rIssuer.USD'],
      [
        [expect.objectContaining({ id: 'rHolder.rIssuer.USD', balance: 1 })],
        [expect.objectContaining({ id: 'rOther.rIssuer.USD', balance: 2 })],
      ],
    ],
  },
  {
    what: 'only accounts with a vault get its cipher',
    from: 11,
    // The level also serves as the address, which gives each account a different one.
    records: (database) => {
      for (const encryptionLevel of ['Passcode', 'Passphrase', 'Physical', 'None']) {
        database.create('Account', account(encryptionLevel, { encryptionLevel }));
      }
    },
    read: (database) => database.objects('Account').map(({ encryptionVersion }) => encryptionVersion),
    expected: [1, 1, undefined, undefined],
  },
  ...[
    ['xpring', 'xpring'],
    ['xrplorer', 'bithomp'],
    ['xrpintel', 'bithomp'],
  ].map(([before, after]) => ({
    what: `the explorer ${before} becomes ${after}`,
    from: 11,
    records: (database: Database) => void database.create('Core', { defaultExplorer: before }),
    read: (database: Database) => database.objects('Core')[0]?.defaultExplorer,
    expected: after,
  })),
  {
    what: 'states move to the main network, amounts become plain decimals, lines without a holder go',
    from: 13,
    records: (database) => {
      // The amounts lie around the limits where JavaScript starts to write exponents: 1e-6 still
      // becomes `0.000001`, but 1.5e-7 and 1e21 keep theirs. The line `lost` has no account, so
      // five balances remain of six lines.
      const lines = [100, 1e-6, 1e21, 1.5e-7, -12.5].map((balance, index) => ({ id: `${index}`, balance }));
      database.create('TrustLine', { id: 'lost' });
      database.create('Account', account(other, { lines }));
      database.create('Account', account(holder, { default: true, regularKey: other, balance: 7 }));
      database.create('Core', { developerMode: true, showFiatPanel: false });
      database.create('CustomNode', { endpoint: 'wss://own', name: '', explorerTx: '', explorerAccount: '' });
    },
    read: (database) => {
      // Turns the record and everything it links to into plain objects, which can be compared with
      // the expected ones.
      const { developerMode, showReservePanel, network, account } = JSON.parse(
        JSON.stringify(database.objects('Core')[0]),
      );
      const balances = database.objects('TrustLine').map(({ balance }) => balance);
      return { developerMode, showReservePanel, network: network.id, account, balances };
    },
    expected: {
      ...{ developerMode: false, showReservePanel: false, network: 0 },
      account: expect.objectContaining({
        address: holder,
        details: [expect.objectContaining({ id: 'rHolder.0', regularKey: other, balance: 7 })],
      }),
      balances: ['100', '0.000001', '1e+21', '1.5e-7', '-12.5'],
    },
  },
  {
    what: 'without settings accounts have no state yet',
    from: 13,
    // There is no `Core` record here, so `details` stays empty. The line survives nevertheless,
    // because an account holds it.
    records: (database) => void database.create('Account', account(holder, { lines: [{ id: 'line' }] })),
    read: (database) => [database.objects('Account')[0]?.details, database.objects('TrustLine').length],
    expected: [[], 1],
  },
  {
    what: 'networks keep their number under another name, and the links to them',
    from: 14,
    records: (database) => {
      // The number 21337 is the key at first. Afterwards it is in `networkId`, the key is a new
      // `ObjectId`, and `Core` must still find the network.
      const network = { id: 21337, key: 'XAHAU', name: '', color: '', type: '' };
      database.create('Core', { network });
    },
    read: (database) => database.objects('Core')[0]?.network,
    expected: expect.objectContaining({ id: expect.any(ObjectId), networkId: 21337, key: 'XAHAU' }),
  },
  {
    what: 'currencies take over their pictures; those without a link go',
    from: 17,
    records: (database) => {
      // No time of an update is given, so the migrated currency starts with the earliest one, `new
      // Date(0)`. The second currency differs in its key and has no line, which is why it goes.
      const used = { id: 'used', issuer, currencyCode: 'USD', name: 'Dollar', avatar: 'picture', shortlist: false };
      database.create('TrustLine', { id: 'line', currency: { ...used, kiplet_identifier: 'kiplet' } });
      database.create('Currency', { ...used, id: 'unused' });
    },
    read: (database) => database.objects('Currency').map((record) => record.toJSON()),
    expected: [
      expect.objectContaining({
        ...{ id: 'used', name: 'Dollar', shortlist: false, avatarUrl: 'picture', kipletIdentifier: 'kiplet' },
        updatedAt: new Date(0),
      }),
    ],
  },
];

test.each(steps)('after version $from: $what', ({ from, records, read, expected }) => {
  const before = openAt(from);
  before.write(() => records(before));
  // Opening the file with the next version closes the old database and runs that single migration.
  expect(read(openAt(from + 1))).toEqual(expected);
});
