/**
 * The contacts in which a text was found, or all of them, by the first letters of their names.
 */
import Fuse from 'fuse.js';
import { byLetter, type LetterSection } from '#/screens/components/by-letter';
import type { Contact } from '#/storage/models/contact';

type Named = Pick<Contact, 'name' | 'address' | 'destinationTag'>;

const search = {
  keys: ['name', 'address', 'destinationTag'],
  threshold: 0.3,
  ignoreLocation: true,
  shouldSort: false,
};

export function findContacts<Item extends Named>(contacts: readonly Item[], text: string): LetterSection<Item>[] {
  const found = text ? new Fuse(contacts, search).search(text).map(({ item }) => item) : contacts;
  return byLetter(found, ({ name }) => name);
}
