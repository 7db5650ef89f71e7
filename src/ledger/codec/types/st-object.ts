/**
 * Objects made of fields, such as a transaction, and lists of them. Fields always stand in the same order, so that there
 * is one binary form of each object, and one text to sign.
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

/** The same as fields, by what they end. */
const endMarkers = { STObject: ordinalOf(14, 1), STArray: ordinalOf(15, 1) };

type Container = keyof typeof endMarkers;

/** Where the tag of an X-address goes. */
const tagFields = new Map([
  ['Account', 'SourceTag'],
  ['Destination', 'DestinationTag'],
]);

type FieldFilter = (field: FieldEntry) => boolean;

export class STObject extends SerializedType {
  /** The filter chooses among the fields of this object, not of those inside. */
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

/** Collects the fields of an object. Those that are objects themselves end with a marker. */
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
    // The one transaction that nobody sends has an account without a value.
    const omitValue = field.name === 'Account' && members.TransactionType === 'UNLModify';
    visit(field, container, () => {
      const value = omitValue ? AccountID.defaultAccountID : typedValue(field, members[field.name], definitions, depth);
      fields.write(field, value, omitValue);
    });
  }
  return fields.toBytes();
}

/** What is written of an object, in binary order. */
function fieldsOf(members: Members, definitions: XrplDefinitionsBase): FieldEntry[] {
  const fields: FieldEntry[] = [];
  for (const name of Object.keys(members)) {
    const field = definitions.field.get(name);
    if (field?.isSerialized && isPresent(field, members[name])) fields.push(field);
  }
  return fields.sort((a, b) => a.ordinal - b.ordinal);
}

/** An empty list of paths has no binary form, and means the same as none. */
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

/** Elements of a list are objects of one member, whose name says what the object inside is. */
function isWrappedObject(element: unknown): boolean {
  const values = Object.values(Object(element)).filter((value) => value !== undefined);
  return values.length === 1 && typeof values[0] === 'object' && values[0] !== null;
}

/** The same members with X-addresses taken apart into address and tag. */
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

/** The fields of an object or list one by one, up to its end. `take` reads the value. */
function readFields(container: Container, parser: BinaryParser, take: (field: FieldEntry) => void): void {
  parser.enter();
  while (!parser.end()) {
    const field = parser.readField();
    if (field.ordinal === endMarkers[container]) break;
    visit(field, container, () => take(field));
  }
  parser.leave();
}

/** Every field that is written or read passes here. What fails without saying whose value it is about gets the name. */
function visit(field: FieldEntry, container: Container, run: () => void): void {
  try {
    if (!mayStandIn(container, field)) throw new ValueError('It has no place here.');
    run();
  } catch (error) {
    throw error instanceof ValueError ? new Error(`${field.name}: ${error.message}`) : error;
  }
}

/** Markers are members of nothing, and lists have objects only. */
function mayStandIn(container: Container, { ordinal, type }: FieldEntry): boolean {
  if (ordinal === endMarkers.STObject || ordinal === endMarkers.STArray) return false;
  return container === 'STObject' || type.name === 'STObject';
}

/** To JSON in one pass, however deep the objects lie in each other. */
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
