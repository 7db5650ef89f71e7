import { expect, test } from 'vitest';
import { classicAddressToXAddress } from '#/ledger/codec/address';
import { ContactRepository } from '#/storage/repositories';
import { openTestStorage } from '#/storage/testing';
import { readAddress, readTag, refusalOf, replaceAddress, replaceTag } from './contact-fields';

const address = 'rHb9CJAWyB4rj91VRWn96DkukG4bwdtyTh';
const other = 'rPT1Sjq2YGrBMTttX4GZHjKu9dyfzbpAYe';
const xAddress = classicAddressToXAddress(address, 77, false);
const bareXAddress = classicAddressToXAddress(address, false, false);

test.each([
  ['an address', ` ${address} `, { address }],
  ['an address with its tag', `${address}?dt=77`, { address, tag: '77' }],
  ['an X-address', xAddress, { address, tag: '77', xAddress }],
  ['an X-address without a tag', bareXAddress, { address, tag: '', xAddress: bareXAddress }],
  ['the beginning of one', 'X7Acg', { address: 'X7Acg' }],
])('reads %s', (_, typed, fields) => expect(readAddress(typed)).toEqual({ xAddress: undefined, ...fields }));

test.each([
  ['the tag of an X-address', xAddress, '', other, ''],
  ['the tag of an X-address, while another one is typed', xAddress, '', 'rNobody', '77'],
  ['a tag that was typed beside the address', address, '7', other, ''],
  ['a tag that was typed first', '', '7', other, '7'],
  ['a tag, when the address stays the same', address, '7', ` ${address}`, '7'],
  ['a tag of 0', classicAddressToXAddress(address, 0, false), '', address, '0'],
])('%s', (_, first, typed, second, tag) => {
  const begun = replaceAddress({ name: '', address: '', tag: '' }, readAddress(first));
  const held = typed ? replaceTag(begun, typed) : begun;
  expect(replaceAddress(held, readAddress(second)).tag).toBe(tag);
});

test.each([
  ['007', '7'],
  ['１２', '12'],
  ['1.5', '1.5'],
  ['', ''],
])('reads the tag "%s" as %s', (typed, tag) => expect(readTag(typed)).toBe(tag));

test('refuses a contact that nobody could pay, and one that is there already', async () => {
  await openTestStorage();
  await ContactRepository.add({ id: '1', name: 'Genesis', address, destinationTag: '7' });
  const contact = { name: 'Other', address, tag: '7' };
  expect(refusalOf({ ...contact, name: ' ' })).toBe('Please enter a name');
  expect(refusalOf({ ...contact, address: '' })).toBe('Address is required!');
  expect(refusalOf({ ...contact, address: xAddress })).toBe('Invalid account address');
  for (const tag of ['1.5', '-5', '4294967296']) {
    expect(refusalOf({ ...contact, tag })).toBe('Invalid destination tag');
  }
  expect(refusalOf({ ...contact, tag: '4294967295' })).toBeUndefined();
  expect(refusalOf(contact)).toBe('Contact already exists');
  expect(refusalOf(contact, '1')).toBeUndefined();
  expect(refusalOf({ ...contact, tag: '' })).toBeUndefined();
});
