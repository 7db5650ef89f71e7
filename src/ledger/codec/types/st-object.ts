/**
 * Objects that consist of fields, such as a transaction, and lists of objects. Fields are always sorted, so an object
 * has only one binary form, and there is only one text to sign.
 */
import { term } from '#/base/foreign-text';
import { isValidXAddress, xAddressToClassicAddress } from '#/ledger/codec/address';
import { BinaryParser } from '#/ledger/codec/binary-parser';
import { BinarySerializer } from '#/ledger/codec/binary-serializer';
import { joinBytes } from '#/ledger/codec/bytes';
import type { Value } from '#/ledger/codec/data-type';
import { DEFAULT_DEFINITIONS, type XrplDefinitionsBase } from '#/ledger/codec/definitions';
import { type FieldEntry, ordinalOf } from '#/ledger/codec/definitions/fields';
import { checkDepth } from '#/ledger/codec/depth';
import { ValueError } from '#/ledger/codec/value-error';
import { AccountID } from './account-id';
import type { Members } from './members';
import { checkReadsBack } from './read-back';
import { SerializedType } from './serialized-type';

const endOfObject = Uint8Array.of(0xe1);
const endOfArray = Uint8Array.of(0xf1);

/** The markers that end an object and a list. They are fields, too. */
const endMarkers = { STObject: ordinalOf(14, 1), STArray: ordinalOf(15, 1) };

type Container = keyof typeof endMarkers;

/** The field that takes the tag of an X-address. */
const tagFields = new Map([
  ['Account', 'SourceTag'],
  ['Destination', 'DestinationTag'],
]);

type FieldFilter = (field: FieldEntry) => boolean;

export class STObject extends SerializedType {
  /** `filter` selects fields of this object, but not of the objects inside. */
  static override from(
    value: unknown,
    filter: FieldFilter = () => true,
    definitions: XrplDefinitionsBase = DEFAULT_DEFINITIONS,
    depth = 0,
  ): STObject {
    if (value instanceof STObject) return value;
    return new STObject(writtenMembers('STObject', value, definitions, depth, filter));
  }

  static override fromParser(parser: BinaryParser): STObject {
    const fields = new FieldWriter();
    readFields('STObject', parser, (field) => fields.write(field, parser.readFieldValue(field)));
    return new STObject(fields.toBytes());
  }

  override toJSON(definitions?: XrplDefinitionsBase): Members {
    return readMembers(new BinaryParser(this.bytes, definitions));
  }
}

export class STArray extends SerializedType {
  static override from(value: unknown, definitions: XrplDefinitionsBase = DEFAULT_DEFINITIONS, depth = 0): STArray {
    if (value instanceof STArray) return value;
    if (!Array.isArray(value) || !value.every(isWrappedObject)) {
      throw new Error('Cannot construct STArray from value given');
    }
    const elements = value.map((element) => writtenMembers('STArray', element, definitions, depth + 1));
    return new STArray(joinBytes([...elements, endOfArray]));
  }

  static override fromParser(parser: BinaryParser): STArray {
    const pieces: Uint8Array[] = [];
    readFields('STArray', parser, (field) => pieces.push(field.header, STObject.fromParser(parser).bytes, endOfObject));
    return new STArray(joinBytes([...pieces, endOfArray]));
  }

  override toJSON(definitions?: XrplDefinitionsBase): Members[] {
    return readElements(new BinaryParser(this.bytes, definitions));
  }
}

/** Writes the fields of an object. A field that contains an object ends with a marker. */
class FieldWriter {
  private readonly pieces: Uint8Array[] = [];
  private readonly serializer = new BinarySerializer({ put: (bytes) => this.pieces.push(bytes) });

  write(field: FieldEntry, value: Value, omitValue = false): void {
    this.serializer.writeFieldAndValue(field, value, omitValue);
    if (field.type.name === 'STObject') this.pieces.push(endOfObject);
  }

  toBytes(): Uint8Array {
    return joinBytes(this.pieces);
  }
}

function writtenMembers(
  container: Container,
  value: unknown,
  definitions: XrplDefinitionsBase,
  depth: number,
  filter: FieldFilter = () => true,
): Uint8Array {
  if (typeof value !== 'object' || value === null) throw new ValueError('An object is expected.');
  checkDepth(depth);
  const members = withClassicAddresses(value as Members);
  const fields = new FieldWriter();
  for (const field of fieldsOf(members, definitions).filter(filter)) {
    // This transaction, which the network makes itself, has an account field without a value.
    const omitValue = field.name === 'Account' && members.TransactionType === 'UNLModify';
    visit(field, container, () => {
      const value = omitValue ? AccountID.defaultAccountID : typedValue(field, members[field.name], definitions, depth);
      fields.write(field, value, omitValue);
    });
  }
  return fields.toBytes();
}

/** The fields of an object that are written, in binary order. */
function fieldsOf(members: Members, definitions: XrplDefinitionsBase): FieldEntry[] {
  const fields: FieldEntry[] = [];
  for (const name of Object.keys(members)) {
    const field = definitions.field.get(name);
    if (field?.isSerialized && isPresent(field, members[name])) fields.push(field);
  }
  return fields.sort((a, b) => a.ordinal - b.ordinal);
}

/** An empty list of paths can't be written. It means the same as no list. */
function isPresent(field: FieldEntry, value: unknown): boolean {
  const isEmptyPathSet = field.type.name === 'PathSet' && Array.isArray(value) && value.length === 0;
  return value !== undefined && !isEmptyPathSet;
}

function typedValue(field: FieldEntry, member: unknown, definitions: XrplDefinitionsBase, depth: number): Value {
  if (field.type.name === 'STObject') return STObject.from(member, undefined, definitions, depth + 1);
  if (field.type.name === 'STArray') return STArray.from(member, definitions, depth);
  const value = field.associatedType?.from(member, field.name);
  if (!value) throw new TypeError(`Unable to interpret "${field.name}: ${term(member)}".`);
  checkReadsBack(field, value, member, definitions);
  return value;
}

/** An element of a list has a single member. Its name tells what kind of object it contains. */
function isWrappedObject(element: unknown): boolean {
  const values = Object.values(Object(element)).filter((value) => value !== undefined);
  return values.length === 1 && typeof values[0] === 'object' && values[0] !== null;
}

/** Splits X-addresses into an address and a tag. */
function withClassicAddresses(members: Members): Members {
  let result = members;
  for (const [name, value] of Object.entries(members)) {
    if (!isValidXAddress(value)) continue;
    const { classicAddress, tag } = xAddressToClassicAddress(value);
    if (result === members) result = { ...members };
    result[name] = classicAddress;
    if (tag === false) continue;
    const tagField = tagFields.get(name);
    if (!tagField) throw new Error(`${term(name)} cannot have an associated tag`);
    if (members[tagField] !== undefined) throw new Error(`Cannot have ${term(name)} X-Address and ${tagField}`);
    result[tagField] = tag;
  }
  return result;
}

/** Reads the fields of an object or list up to its end marker. `take` reads each value. */
function readFields(container: Container, parser: BinaryParser, take: (field: FieldEntry) => void): void {
  parser.enter();
  while (!parser.end()) {
    const field = parser.readField();
    if (field.ordinal === endMarkers[container]) break;
    visit(field, container, () => take(field));
  }
  parser.leave();
}

/** Runs for every field that is read or written. It adds the name of the field to errors that don't have one. */
function visit(field: FieldEntry, container: Container, run: () => void): void {
  try {
    if (!mayStandIn(container, field)) throw new ValueError('It has no place here.');
    run();
  } catch (error) {
    throw error instanceof ValueError ? new Error(`${field.name}: ${error.message}`) : error;
  }
}

/** Objects can't contain end markers, and lists can only contain objects. */
function mayStandIn(container: Container, { ordinal, type }: FieldEntry): boolean {
  if (ordinal === endMarkers.STObject || ordinal === endMarkers.STArray) return false;
  return container === 'STObject' || type.name === 'STObject';
}

/** Converts to JSON in one pass, with all objects inside. */
function readMembers(parser: BinaryParser): Members {
  const members: Members = {};
  readFields('STObject', parser, (field) => {
    members[field.name] = readJSON(field, parser);
  });
  return members;
}

function readElements(parser: BinaryParser): Members[] {
  const elements: Members[] = [];
  readFields('STArray', parser, (field) => elements.push({ [field.name]: readMembers(parser) }));
  return elements;
}

function readJSON(field: FieldEntry, parser: BinaryParser): unknown {
  if (field.type.name === 'STObject') return readMembers(parser);
  if (field.type.name === 'STArray') return readElements(parser);
  return parser.readFieldValue(field).toJSON(parser.definitions, field.name);
}
