/**
 * Objects made of fields, such as a transaction, and lists of them. Fields always stand in the same order, so that there
 * is one binary form of each object, and one text to sign.
 */
import { isValidXAddress, xAddressToClassicAddress } from '#/ledger/codec/address';
import { BinaryParser } from '#/ledger/codec/binary-parser';
import { BinarySerializer } from '#/ledger/codec/binary-serializer';
import { BytesList } from '#/ledger/codec/bytes-list';
import { type Coder, unknownValue } from '#/ledger/codec/coder';
import { DEFAULT_DEFINITIONS, type XrplDefinitionsBase } from '#/ledger/codec/definitions';
import type { FieldEntry } from '#/ledger/codec/definitions/fields';
import { SerializedType } from './serialized-type';

const endOfObject = 0xe1;
const endOfArray = 0xf1;

/** Where the tag of an X-address goes. */
const tagFields = new Map([
  ['Account', 'SourceTag'],
  ['Destination', 'DestinationTag'],
]);

export type FieldFilter = (field: FieldEntry) => boolean;
type Members = Record<string, unknown>;

function writeObject(out: BytesList, value: unknown, definitions: XrplDefinitionsBase, filter?: FieldFilter): void {
  if (typeof value !== 'object' || value === null) throw new Error('An object is expected.');
  out.depth.enter();
  const members = withClassicAddresses(value as Members);
  const fields = Object.keys(members)
    .map((name) => definitions.field.get(name))
    .filter((field) => field !== undefined)
    .filter((field) => field.isSerialized && isPresent(field, members[field.name]) && (!filter || filter(field)))
    .sort((a, b) => a.ordinal - b.ordinal);

  for (const field of fields) {
    out.put(field.header);
    // The one transaction that nobody sends has an account without a value.
    if (field.name === 'Account' && members.TransactionType === 'UNLModify') out.putByte(0);
    else writeValue(out, field, members[field.name], definitions);
  }
  out.depth.leave();
}

/** An empty list of paths has no binary form, and means the same as none. */
function isPresent(field: FieldEntry, value: unknown): boolean {
  const isEmptyPathSet = field.type.name === 'PathSet' && Array.isArray(value) && value.length === 0;
  return value !== undefined && !isEmptyPathSet;
}

function writeValue(out: BytesList, field: FieldEntry, value: unknown, definitions: XrplDefinitionsBase): void {
  const { coder } = field;
  if (!coder) throw unknownValue(field.name, value);
  if (field.isVariableLengthEncoded) out.putWithLength(() => coder.write(out, value, field.name, definitions));
  else coder.write(out, value, field.name, definitions);
  if (field.type.name === 'STObject') out.putByte(endOfObject);
}

function readObject(parser: BinaryParser): Members {
  parser.depth.enter();
  const members: Members = {};
  while (!parser.end()) {
    const field = parser.readField();
    if (field.name === 'ObjectEndMarker') break;
    members[field.name] = parser.readFieldJSON(field);
  }
  parser.depth.leave();
  return members;
}

function writeArray(out: BytesList, value: unknown, definitions: XrplDefinitionsBase): void {
  if (!Array.isArray(value) || !value.every(isWrappedObject)) {
    throw new Error('Cannot construct STArray from value given');
  }
  for (const element of value) writeObject(out, element, definitions);
  out.putByte(endOfArray);
}

function readArray(parser: BinaryParser): Members[] {
  const elements: Members[] = [];
  while (!parser.end()) {
    const field = parser.readField();
    if (field.name === 'ArrayEndMarker') break;
    elements.push({ [field.name]: readObject(parser) });
  }
  return elements;
}

/** Elements of a list are objects of one member, whose name says what the object inside is. */
function isWrappedObject(element: unknown): boolean {
  const values = Object.values(Object(element));
  return values.length === 1 && typeof values[0] === 'object' && values[0] !== null;
}

/** The same members with X-addresses taken apart into address and tag. */
function withClassicAddresses(members: Members): Members {
  let result = members;
  for (const name of Object.keys(members)) {
    const value = members[name];
    if (!isValidXAddress(value)) continue;
    const { classicAddress, tag } = xAddressToClassicAddress(value);
    if (result === members) result = { ...members };
    result[name] = classicAddress;
    if (tag === false) continue;
    const tagField = tagFields.get(name);
    if (!tagField) throw new Error(`${name} cannot have an associated tag`);
    if (members[tagField] !== undefined) throw new Error(`Cannot have ${name} X-Address and ${tagField}`);
    result[tagField] = tag;
  }
  return result;
}

export class STObject extends SerializedType {
  static readonly coder: Coder = {
    write(out, value, _field, definitions) {
      if (value instanceof STObject) out.put(value.bytes);
      else writeObject(out, value, definitions);
    },
    read: readObject,
  };

  static override from(value: unknown, filter?: FieldFilter, definitions = DEFAULT_DEFINITIONS): STObject {
    if (value instanceof STObject) return value;
    const out = new BytesList();
    writeObject(out, value, definitions, filter);
    return new STObject(out.toBytes());
  }

  static override fromParser(parser: BinaryParser): STObject {
    const out = new BytesList();
    const serializer = new BinarySerializer(out);
    parser.depth.enter();
    while (!parser.end()) {
      const field = parser.readField();
      if (field.name === 'ObjectEndMarker') break;
      serializer.writeFieldAndValue(field, parser.readFieldValue(field));
      if (field.type.name === 'STObject') out.putByte(endOfObject);
    }
    parser.depth.leave();
    return new STObject(out.toBytes());
  }

  override toJSON(definitions?: XrplDefinitionsBase): Members {
    return readObject(new BinaryParser(this.bytes, definitions));
  }
}

export class STArray extends SerializedType {
  static readonly coder: Coder = {
    write(out, value, _field, definitions) {
      if (value instanceof STArray) out.put(value.bytes);
      else writeArray(out, value, definitions);
    },
    read: readArray,
  };

  static override from(value: unknown, definitions: XrplDefinitionsBase = DEFAULT_DEFINITIONS): STArray {
    if (value instanceof STArray) return value;
    const out = new BytesList();
    writeArray(out, value, definitions);
    return new STArray(out.toBytes());
  }

  static override fromParser(parser: BinaryParser): STArray {
    const out = new BytesList();
    while (!parser.end()) {
      const field = parser.readField();
      if (field.name === 'ArrayEndMarker') break;
      out.put(field.header).put(STObject.fromParser(parser).bytes).putByte(endOfObject);
    }
    out.putByte(endOfArray);
    return new STArray(out.toBytes());
  }

  override toJSON(definitions?: XrplDefinitionsBase): Members[] {
    return readArray(new BinaryParser(this.bytes, definitions));
  }
}
