/**
 * The rule of the codec: what is signed reads back as what was given. Bytes carry no names and few lengths, so one value that
 * its reader ends elsewhere gives all fields behind it another meaning. Every value is therefore read again before it counts.
 */
import { BinaryParser } from '#/ledger/codec/binary-parser';
import type { Value } from '#/ledger/codec/data-type';
import type { XrplDefinitionsBase } from '#/ledger/codec/definitions';
import type { FieldEntry } from '#/ledger/codec/definitions/fields';
import { ValueError } from '#/ledger/codec/value-error';
import type { Members } from './members';
import { SerializedType } from './serialized-type';
import { UInt32 } from './uint';

export function checkReadsBack(
  field: FieldEntry,
  value: Value,
  given: unknown,
  definitions: XrplDefinitionsBase,
): void {
  if (!readsBack(field, value, given, definitions)) throw new ValueError('The value would be read as something else.');
}

function readsBack(field: FieldEntry, value: Value, given: unknown, definitions: XrplDefinitionsBase): boolean {
  // Definitions may give two fields the same header.
  if (definitions.field.get(field.ordinal) !== field) return false;
  const bytes = value.toBytes();
  const parser = new BinaryParser(bytes, definitions);
  try {
    const read = field.associatedType?.fromParser(parser, field.isVariableLengthEncoded ? bytes.length : undefined);
    if (!read || !parser.end()) return false;
    // Other texts mean the same in each of their spellings: to compare them would only take time.
    const isPlain = typeof given === 'string' ? given !== '' && !(read instanceof UInt32) : typeof given !== 'object';
    return isPlain || isMadeOf(given, read.toJSON(definitions, field.name));
  } catch {
    return false;
  }
}

/**
 * Single values have several spellings, and members may be of no use. Everything that was read must have been given, though:
 * nothing is no account, and "1e3" is not the 1 that it begins with.
 */
function isMadeOf(given: unknown, read: unknown): boolean {
  if (given instanceof SerializedType) return true;
  if (Array.isArray(read)) {
    return (
      Array.isArray(given) && given.length === read.length && read.every((item, index) => isMadeOf(given[index], item))
    );
  }
  if (Array.isArray(given) || given === undefined || given === null) return false;
  if (given === '') return read === '';
  if (typeof read === 'number') return typeof given === 'number' || /^\d+$/.test(String(given));
  if (typeof read !== 'object' || read === null) return true;
  for (const name in read) if (!isMadeOf((given as Members)[name], (read as Members)[name])) return false;
  return true;
}
