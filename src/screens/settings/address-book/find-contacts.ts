/**
 * The contacts in which a text was found, or all of them, by the first letters of their names.
 */
import Fuse from 'fuse.js';
import type { Contact } from '#/storage/models/contact';

type Named = Pick<Contact, 'name' | 'address' | 'destinationTag'>;

export interface ContactSection<Item extends Named> {
  title: string;
  data: Item[];
}

const search = {
  keys: ['name', 'address', 'destinationTag'],
  threshold: 0.3,
  ignoreLocation: true,
  shouldSort: false,
};

/** Capitals come before small letters. */
const compare = (one: string, other: string): number => (one < other ? -1 : Number(one > other));

export function findContacts<Item extends Named>(contacts: readonly Item[], text: string): ContactSection<Item>[] {
  const found = text ? new Fuse(contacts, search).search(text).map(({ item }) => item) : [...contacts];
  const sections = new Map<string, Item[]>();
  for (const contact of found.sort((one, other) => compare(one.name, other.name))) {
    // A whole character: an emoji has two halves.
    const [letter] = contact.name;
    if (!letter) continue;
    const title = letter.toUpperCase();
    sections.set(title, [...(sections.get(title) ?? []), contact]);
  }
  return [...sections].map(([title, data]) => ({ title, data })).sort((one, other) => compare(one.title, other.title));
}
