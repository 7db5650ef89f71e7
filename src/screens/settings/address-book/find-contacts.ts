/**
 * Searches the contacts, and sorts them by the first letters of their names. Without a text, all contacts are returned.
 */
import { findRoughly } from '#/base/fuzzy-search';
import { searchable } from '#/base/search';
import { byLetter, type LetterSection } from '#/screens/components/by-letter';
import type { Contact } from '#/storage/models/contact';

type Named = Pick<Contact, 'name' | 'address' | 'destinationTag'>;

const namesOf = ({ name, address, destinationTag }: Named) => [name, address, destinationTag];

export function findContacts<Item extends Named>(contacts: readonly Item[], text: string): LetterSection<Item>[] {
  const found = searchable(text) ? findRoughly(contacts, text, namesOf) : contacts;
  return byLetter(found, ({ name }) => name);
}
