/*
 * Checks how a typed or scanned text changes the contact form, and which contacts can't be saved.
 * The first tests are pure: they chain `readAddress`, `replaceAddress` and `addName` as the form
 * does. The last one needs an open storage, because `refusalOf` looks for duplicates there.
 */
import { expect, test } from 'vitest';
import { classicAddressToXAddress } from '#/ledger/codec/address';
import { ContactRepository } from '#/storage/repositories';
import { openTestStorage } from '#/storage/testing';
import { addName, type ContactFields, readAddress, refusalOf, replaceAddress } from './contact-fields';

const address = 'rHb9CJAWyB4rj91VRWn96DkukG4bwdtyTh';
const other = 'rPT1Sjq2YGrBMTttX4GZHjKu9dyfzbpAYe';
const xAddress = classicAddressToXAddress(address, 77, false);
/**
 * `false` in place of the tag makes an X-address that carries none. It is read as the tag "", not
 * as a missing one.
 */
const bareXAddress = classicAddressToXAddress(address, false, false);

// `toEqual` treats a field that is `undefined` like one that is absent. So the first case also
// shows that a plain address yields no tag at all.
test.each([
  ['an address', ` ${address} `, { address }],
  ['an address with its tag', `${address}?dt=77`, { address, tag: '77' }],
  ['an X-address', xAddress, { address, tag: '77', xAddress }],
  ['an X-address without a tag', bareXAddress, { address, tag: '', xAddress: bareXAddress }],
  ['the beginning of an X-address', 'X7Acg', { address: 'X7Acg' }],
])('reads %s', (_, typed, fields) => expect(readAddress(typed)).toEqual({ xAddress: undefined, ...fields }));

const none = { name: '', address: '', tag: '' };
/** The form after people have scanned an address, and its name was found. */
const scanned = addName(replaceAddress(none, readAddress(xAddress)), address, 'Ann');

// `scanned` holds the tag 77 and the name Ann, both owned by `address`. A valid other address
// removes what the former one owns, while "rNobody" is not valid yet and removes nothing. Without
// an owner, a name or tag counts as typed or stored, and stays. In the last case the tag is the
// text "0", which is truthy and therefore replaces "5".
test.each<[string, ContactFields, string, name: string, tag: string]>([
  ['a new address removes the name and tag of the former one', scanned, other, '', ''],
  ['they stay while people type the new address', scanned, 'rNobody', 'Ann', '77'],
  ['they stay if the address is the same', scanned, ` ${address}`, 'Ann', '77'],
  ['a typed name stays', { ...scanned, name: 'My friend', nameOf: undefined }, other, 'My friend', ''],
  ['a typed tag stays', { ...scanned, tag: '777', tagOf: undefined }, other, '', '777'],
  ['a stored name and tag stay', { name: 'Exchange', address, tag: '5' }, other, 'Exchange', '5'],
  [
    'the tag of the new address replaces any other',
    { ...none, tag: '5' },
    classicAddressToXAddress(address, 0, false),
    '',
    '0',
  ],
])('%s', (_, held, text, name, tag) => expect(replaceAddress(held, readAddress(text))).toMatchObject({ name, tag }));

test('a late name only goes to its own address, and replaces no name', () => {
  expect(addName({ ...none, address: other }, address, 'Ann')).toMatchObject({ name: '' });
  expect(addName({ ...none, address, name: 'My friend' }, address, 'Ann')).toMatchObject({ name: 'My friend' });
});

test('refuses a contact that is incomplete, invalid or already stored', async () => {
  await openTestStorage();
  await ContactRepository.add({ id: '1', name: 'Genesis', address, destinationTag: '7' });
  const contact = { name: 'Other', address, tag: '7' };
  expect(refusalOf({ ...contact, name: ' ' })).toBe('Please enter a name');
  expect(refusalOf({ ...contact, address: '' })).toBe('Address is required!');
  expect(refusalOf({ ...contact, address: xAddress })).toBe('Invalid account address');
  // The first two fail because they aren't digits only, the third because it is one above the
  // highest tag, 4294967295.
  for (const tag of ['1.5', '-5', '4294967296']) {
    expect(refusalOf({ ...contact, tag })).toBe('Invalid destination tag');
  }
  expect(refusalOf({ ...contact, tag: '4294967295' })).toBeUndefined();
  expect(refusalOf(contact)).toBe('Contact already exists');
  // With its own id, a stored contact is not its own duplicate.
  expect(refusalOf(contact, '1')).toBeUndefined();
  expect(refusalOf({ ...contact, tag: '' })).toBeUndefined();
});
