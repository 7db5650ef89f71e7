/**
 * An entry of the address book.
 */
import { StoredObject } from '#/platform/objects';
import { ContactSchema } from '#/storage/database/schemas/current';

export class Contact extends StoredObject {
  static readonly schema = ContactSchema.schema;

  declare id: string;
  declare address: string;
  declare name: string;
  /** Decimal text, "" for none. */
  declare destinationTag: string;
  declare registerAt: Date;
  declare updatedAt: Date;
}
