/*
 * Runs the shared repository instances against a storage that is opened anew before each test, so
 * records from one test don't reach the next. The cases go from finding records, through writes by
 * primary key and checks of the types, to the order of writes and events. Listeners are held by
 * the repositories and not by the storage, so a test that adds one takes it off again.
 */
import { beforeEach, expect, expectTypeOf, test, vi } from 'vitest';
import type { Database } from '#/platform/objects';
import { openTestStorage } from '#/storage/testing';
import {
  AccountRepository,
  ContactRepository,
  CoreRepository,
  NetworkRepository,
  ProfileRepository,
  TrustLineRepository,
} from './index';

let database: Database;
const alice = { id: '1', address: 'rAlice', name: 'Alice', destinationTag: '' };

beforeEach(async () => {
  database = (await openTestStorage()).dataStore as Database;
});

// The cases follow the order of the checks in `query`: values of a wrong type first, then unknown
// names, then an empty query. An empty list is reported as "object" because the message uses
// `typeof`. An explicit `undefined` is refused, not ignored.
test.each([
  [{ colour: 'red' }, 'Unrecognized query field names colour'],
  [{ nodes: [], name: 'XRPL' }, 'Unrecognized value set for query param nodes, expected list but provided object'],
  [{ name: undefined }, 'Unrecognized value set for query param name, expected string but provided undefined'],
  [{}, 'Cannot convert query object to string'],
])('refuses the query %o', (conditions, message) => {
  expect(() => NetworkRepository.query(conditions as never)).toThrow(message);
});

test('finds records by the exact values of their fields', async () => {
  // If this name were pasted into a query text, its quotes would end the value and the OR would
  // match Alice too. Only id 2 may be found.
  const tricky = { ...alice, id: '2', name: '" OR name != "' };
  await ContactRepository.create(alice);
  await ContactRepository.create(tricky);
  expect(ContactRepository.query({ name: tricky.name }).map(({ id }) => id)).toEqual(['2']);
  expect(ContactRepository.findBy('name', 'Alice')).toHaveLength(1);
  // Both contacts have the address rAlice, and `findOne` throws on two matches instead of picking
  // one.
  expect(() => ContactRepository.findOne({ address: 'rAlice' })).toThrow(
    'Got more than one result for query {"address":"rAlice"}',
  );
  expect(NetworkRepository.query({ type: 'Mainnet', networkId: 21337 }).map(({ key }) => key)).toEqual(['XAHAU']);

  const currency = { id: 'rIssuer.USD', issuer: 'rIssuer', currencyCode: 'USD' };
  await TrustLineRepository.create({ id: 'line', currency });
  // A path through a link that is not set must neither match nor throw.
  await TrustLineRepository.create({ id: 'without a currency' });
  expect(TrustLineRepository.findBy('currency.issuer', 'rIssuer')).toHaveLength(1);
  // Here the number 21337 is found by its text, while `query` above takes it as a number.
  expect(NetworkRepository.findBy('networkId', '21337').map(({ key }) => key)).toEqual(['XAHAU']);
  // `findBy` has no check of its own, so a wrong path has to fail in the database instead of
  // quietly finding nothing.
  for (const path of ['issuer', 'currency.address', 'balance.issuer']) {
    expect(() => TrustLineRepository.findBy(path as 'id', 'rIssuer')).toThrow(TypeError);
  }
});

test('creates, updates and deletes by the primary key', async () => {
  await ContactRepository.create(alice);
  // Without `update`, a key that exists is refused, so the name is still Alice in the check below.
  await expect(ContactRepository.create({ ...alice, name: 'Mallory' })).rejects.toThrow();
  await ContactRepository.upsert({ id: '1', destinationTag: '7' });
  expect(ContactRepository.findAll()[0]).toMatchObject({ ...alice, destinationTag: '7' });

  await expect(ContactRepository.upsert({ name: 'Bob' })).rejects.toThrow('id require primary key to be set');
  // A profile has no primary key, so `upsert` can't tell which record to change.
  await expect(ProfileRepository.upsert({ slug: 'a' })).rejects.toThrow('Primary key is required for upsert!');
  await expect(ContactRepository.deleteById('2')).rejects.toThrow('Item not found!');
  await ContactRepository.deleteById('1');
  expect(ContactRepository.count()).toBe(0);
});

test('settings accept neither unknown fields nor a new passcode', () => {
  // `saveSettings` itself refuses the passcode, while the misspelt name fails only when the write
  // assigns it.
  for (const changes of [{ teme: 'dark' }, { passcode: 'hash' }]) {
    expect(() => CoreRepository.saveSettings(changes as object)).toThrow(Object.keys(changes)[0]);
  }
  expect(CoreRepository.getSettings().passcode).toBeUndefined();
});

test('the compiler refuses unknown fields, and functions that bypass the vaults', () => {
  expectTypeOf(AccountRepository).not.toHaveProperty('delete');
  expectTypeOf(AccountRepository).not.toHaveProperty('upsert');
  expectTypeOf(CoreRepository.saveSettings).parameter(0).not.toHaveProperty('passcode');
  // `extract` keeps just the paths that start with "currency.i", which keeps the expected union
  // short.
  expectTypeOf(TrustLineRepository.findBy)
    .parameter(0)
    .extract<`currency.i${string}`>()
    .toEqualTypeOf<'currency.id' | 'currency.issuer' | 'currency.issuerName' | 'currency.issuerAvatarUrl'>();
  expectTypeOf(NetworkRepository.query).parameter(0).toHaveProperty('networkId').toEqualTypeOf<number | undefined>();
});

test('a write within a write follows it, in order, before its event', async () => {
  const events: string[] = [];
  // Notes the announced theme beside the stored one. "dark dark" proves that the first event came
  // before the second write.
  const follow = (_settings: unknown, { theme = '' }) => events.push(`${theme} ${CoreRepository.getSettings().theme}`);
  CoreRepository.on('updateSettings', follow);
  let failing: Promise<unknown> = Promise.resolve();
  database.write(() => {
    CoreRepository.saveSettings({ theme: 'dark' });
    CoreRepository.saveSettings({ theme: 'royal' });
    // This returns a rejected promise later instead of throwing inside the outer write. It is
    // queued last, so awaiting it gives both settings writes time to finish.
    failing = ContactRepository.create({ id: '1' });
    // The queued writes wait until the outer one ends, so the old theme is still there.
    expect(CoreRepository.getSettings().theme).toBe('light');
  });
  await expect(failing).rejects.toThrow();
  CoreRepository.off('updateSettings', follow);
  expect(events).toEqual(['dark dark', 'royal royal']);
});

test('a listener that throws disturbs neither the write nor other listeners', async () => {
  const other = vi.fn();
  const fail = () => {
    throw new Error('A screen is broken');
  };
  // The failing listener is added first, so `other` is reached only if the loop goes on after an
  // error.
  ProfileRepository.on('profileUpdate', fail).on('profileUpdate', other);
  await ProfileRepository.saveProfile({ slug: 'a' });
  await ProfileRepository.saveProfile({ username: 'b' });
  ProfileRepository.off('profileUpdate', fail).off('profileUpdate', other);
  // The second save keeps the slug of the first, as both change the same record.
  expect(ProfileRepository.getProfile()).toMatchObject({ slug: 'a', username: 'b', idempotency: 0 });
  expect(other).toHaveBeenCalledTimes(2);
  expect(ProfileRepository.count()).toBe(1);
});
