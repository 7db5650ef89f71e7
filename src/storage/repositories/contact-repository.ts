/**
 * The address book.
 */
import type { Collection } from '#/platform/objects';
import { Contact } from '#/storage/models/contact';
import type { Fields } from '#/storage/models/fields';
import { BaseRepository } from './base-repository';

type Recipient = Pick<Contact, 'address' | 'destinationTag'>;

/**
 * Each event is emitted after the write has been awaited, so a failed write announces nothing.
 */
interface Events {
  contactCreate: [contact: Contact];
  /** `former` is the address and tag that the contact had before. */
  contactUpdate: [contact: Contact, changes: Fields<Contact>, former?: Recipient];
  contactRemove: [removed: Recipient & { id: string }];
}

class ContactRecords extends BaseRepository<Contact, Events> {
  /**
   * A key that is already taken rejects here. Use `update` to change an existing contact.
   */
  async add(record: Fields<Contact>): Promise<Contact> {
    if (!this.hasKey(record)) throw new Error('Add contact require primary key to be set');
    const contact = await this.create(record);
    this.emit('contactCreate', contact);
    return contact;
  }

  async update(record: Fields<Contact>): Promise<Contact> {
    if (!this.hasKey(record)) throw new Error('Update require primary key to be set');
    // The old address and tag are copied before the write, because afterwards the record has the
    // new ones. If the key is unknown, `former` is undefined, and the write creates the contact
    // but still emits `contactUpdate`.
    const stored = this.database.objectForPrimaryKey(Contact, record.id);
    const former = stored && { address: stored.address, destinationTag: stored.destinationTag };
    const contact = await this.create(record, true);
    this.emit('contactUpdate', contact, record, former);
    return contact;
  }

  async remove(contact: Contact): Promise<void> {
    // Read before the deletion, since listeners need these values when the record is gone.
    const { id, address, destinationTag } = contact;
    if (!id) throw new Error('Remove require primary key to be set');
    await this.deleteById(id);
    this.emit('contactRemove', { id, address, destinationTag });
  }

  getContacts(): Collection<Contact> {
    return this.findAll();
  }

  /** `destinationTag` is an empty text if there is no tag. */
  exist(address: string, destinationTag: string): boolean {
    // Both must match: a contact with tag "7" isn't found by its address and an empty tag.
    return !this.query({ address, destinationTag }).isEmpty();
  }
}

export const ContactRepository = new ContactRecords(Contact);
