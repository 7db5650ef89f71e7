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
  /** A decimal text. It is empty if there is no tag. */
  declare destinationTag: string;
  declare registerAt: Date;
  declare updatedAt: Date;
}
