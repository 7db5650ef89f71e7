/**
 * The fields of a network's definitions. They can be found by name, or by the number in their binary header.
 */
import type { DataType } from '#/ledger/codec/data-type';
import type { Bytes, BytesLookup } from './code-table';
import type { DefinitionsDocument, FieldInformation } from './document';

export class FieldEntry {
  readonly nth: number;
  readonly isVariableLengthEncoded: boolean;
  readonly isSerialized: boolean;
  readonly isSigningField: boolean;
  /** The position of the field: the fields of an object are always sorted by this number. */
  readonly ordinal: number;
  readonly header: Uint8Array;
  /** `undefined` when the codec doesn't know the type. */
  associatedType?: DataType;

  constructor(
    readonly name: string,
    readonly type: Bytes,
    information: FieldInformation,
  ) {
    this.nth = information.nth;
    this.isVariableLengthEncoded = information.isVLEncoded;
    this.isSerialized = information.isSerialized;
    this.isSigningField = information.isSigningField;
    this.ordinal = ordinalOf(type.code, this.nth);
    this.header = headerOf(type.code, this.nth);
  }
}

export class FieldLookup {
  private readonly byName = new Map<string, FieldEntry>();
  private readonly byOrdinal = new Map<number, FieldEntry>();

  constructor(fields: DefinitionsDocument['FIELDS'], types: BytesLookup) {
    for (const [name, information] of fields) {
      const type = types.from(information.type);
      // A node may list a field whose type it doesn't list. Such a field can't be read or written.
      if (!type) continue;
      const field = new FieldEntry(name, type, information);
      this.byName.set(name, field);
      this.byOrdinal.set(field.ordinal, field);
    }
  }

  get(nameOrOrdinal: string | number): FieldEntry | undefined {
    return typeof nameOrOrdinal === 'string' ? this.byName.get(nameOrOrdinal) : this.byOrdinal.get(nameOrOrdinal);
  }

  [Symbol.iterator](): Iterator<FieldEntry> {
    return this.byName.values();
  }
}

export function ordinalOf(type: number, nth: number): number {
  return type * 65_536 + nth;
}

/** A type and a field code below 16 share the first byte. Larger ones follow in bytes of their own, the type first. */
function headerOf(type: number, nth: number): Uint8Array {
  const header = [(type < 16 ? type << 4 : 0) | (nth < 16 ? nth : 0)];
  if (type >= 16) header.push(type);
  if (nth >= 16) header.push(nth);
  return Uint8Array.from(header);
}
