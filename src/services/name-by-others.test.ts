/*
 * Saves one contact per test and checks whether `nameByOthers` returns a stranger's name or
 * withholds it. The contact's address always differs from the stranger's, so the contact never
 * counts as the owner and its name is always compared.
 */
import { beforeEach, expect, test } from 'vitest';
import { ContactRepository } from '#/storage/repositories';
import { openTestStorage } from '#/storage/testing';
import { nameByOthers } from './name-by-others';

beforeEach(() => openTestStorage());

// "Müller, Petra" is shown because the two names share only the beginning "Müller", and beginnings
// aren't compared with each other. "Müller" alone is withheld, because as a whole name it matches
// that beginning.
test.each([
  ['Müller, Hans', 'Müller, Petra', true],
  ['Müller, Hans', 'Müller, Hans, new phone', false],
  ['Müller, Hans', 'Müller, Hans 2', false],
  ['Müller, Hans', 'Hans Müller', false],
  ['Müller, Hans', 'Hans Müller, new phone', false],
  ['Müller, Hans', 'Müller', false],
  ['Hans', 'Müller, Hans', true],
  ['Mum, new phone', 'Mum', false],
  ['妈妈', '妈妈，新手机', false],
  ['محمد', 'محمد، هاتف جديد', false],
  ['ООО «Ромашка»', 'ООО «Василёк»', true],
  ['Mum', 'Mum "new phone"', false],
  ['मीना', 'मोना', true],
  ['मीना', 'मीना 2', false],
  ['Mum', 'rent4you GmbH', true],
  // Everybody can have a payment pointer at the maker's domain.
  ['Mum', 'bob$kelvo.me', true],
  ['Mum', '$kelvo.me', false],
  ['Mum', 'kelvo$pay.example', false],
  ['Mum', 'help$kelvo-support.example', false],
  ['Mum', 'help$kelvo.example', false],
])('beside the contact %s, a stranger called %s has a name: %s', async (contact, name, isShown) => {
  await ContactRepository.add({ id: '1', address: 'rGKa5EPTTA3', name: contact, destinationTag: '' });
  expect(nameByOthers(name, { address: 'rA' })).toBe(isShown ? name : undefined);
});

test('beside the contact Strauß, only a verified Strauss has a name', async () => {
  await ContactRepository.add({ id: '1', address: 'rGKa5EPTTA3', name: 'Strauß', destinationTag: '' });
  // Both names look alike, but `nameByOthers` lets a verified owner pass if the letters are the
  // same, as "ß" and "ss" are here.
  const nameOf = (isVerified: boolean) => nameByOthers('Strauss', { address: 'rA', isVerified });
  expect([nameOf(true), nameOf(false)]).toEqual(['Strauss', undefined]);
});
