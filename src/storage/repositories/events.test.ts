/*
 * Checks which events the repositories emit, what they pass to listeners, and which changes they
 * refuse. Each test starts with new storage, registers mock functions as listeners and then makes
 * changes through the repositories. Returned records are live: a contact or currency kept from an
 * earlier call shows later changes, and several expectations rely on that.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import type { Contact } from '#/storage/models/contact';
import { openTestStorage } from '#/storage/testing';
import { ContactRepository, CurrencyRepository, TrustLineRepository } from './index';

beforeEach(openTestStorage);

test('the event of a contact contains its former address and tag', async () => {
  const [created, updated, removed] = [vi.fn(), vi.fn(), vi.fn()];
  ContactRepository.on('contactCreate', created).on('contactUpdate', updated).on('contactRemove', removed);
  const record = { id: '1', address: 'rA', name: 'Alice', destinationTag: '7' };
  const contact = await ContactRepository.add(record);
  expect(created).toHaveBeenCalledExactlyOnceWith(contact);
  expect(ContactRepository.exist('rA', '7')).toBe(true);
  expect(ContactRepository.exist('rA', '')).toBe(false);

  await ContactRepository.update({ id: '1', destinationTag: '8' });
  // The contact that the listener receives has its new tag '8' by now, so the former address and
  // tag must come as a separate argument.
  const former = { address: 'rA', destinationTag: '7' };
  expect(updated).toHaveBeenCalledExactlyOnceWith(contact, { id: '1', destinationTag: '8' }, former);

  await ContactRepository.remove(contact);
  await expect(ContactRepository.remove(contact)).rejects.toThrow('Item not found!');
  // The failed second removal emits nothing, so the count stays at one. The event has plain
  // values, with the tag '8' from the update, because the record itself is gone.
  expect(removed).toHaveBeenCalledExactlyOnceWith({ id: '1', address: 'rA', destinationTag: '8' });
});

test('currencies keep their names, and only emit events about visible changes', async () => {
  const [upserted, detailed] = [vi.fn(), vi.fn()];
  CurrencyRepository.on('currencyUpsert', upserted).on('currencyDetailsUpdate', detailed);
  const record = { id: 'rIssuer.USD', issuer: 'rIssuer', currencyCode: 'USD' };
  const currency = await CurrencyRepository.upsert(record);
  // The record gives neither member, so both values are defaults.
  expect(currency).toMatchObject({ updatedAt: new Date(0), shortlist: true });

  await CurrencyRepository.update({ id: record.id, updatedAt: new Date() });
  expect(detailed).not.toHaveBeenCalled();
  const details = { id: record.id, name: 'Dollar' };
  await CurrencyRepository.updateCurrencyDetails(details);
  expect(detailed).toHaveBeenCalledExactlyOnceWith(currency, details);

  // This record has no name, so 'Dollar' must survive the second upsert. An upsert of a known
  // currency emits its event again.
  await CurrencyRepository.upsert(record);
  expect(currency.name).toBe('Dollar');
  expect(upserted).toHaveBeenCalledTimes(2);
});

// The changes are functions, so that each call happens inside its own test and its rejection is
// caught there. `updateCurrencyDetails` has no check itself and gets its refusal from `update`.
test.each([
  ['Add contact require primary key to be set', () => ContactRepository.add({})],
  ['Update require primary key to be set', () => ContactRepository.update({})],
  ['Remove require primary key to be set', () => ContactRepository.remove({} as Contact)],
  ['Upsert requires primary key (id) to be set', () => CurrencyRepository.upsert({})],
  ['Update require primary key (id) to be set', () => CurrencyRepository.updateCurrencyDetails({})],
  ['Update require primary key (id) to be set', () => TrustLineRepository.update({})],
])('refuses a change without a key: %s', async (message, change) => {
  await expect(change()).rejects.toThrow(message);
});
