/**
 * Checks that what is signed reads back as what was given. Binary values have no names and hardly any lengths: if a
 * reader finds the end of one value elsewhere, all fields after it get another meaning. So each value is read again
 * before it is used.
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
  // Definitions may give the same header to two fields.
  if (definitions.field.get(field.ordinal) !== field) return false;
  const bytes = value.toBytes();
  const parser = new BinaryParser(bytes, definitions);
  try {
    const read = field.associatedType?.fromParser(parser, field.isVariableLengthEncoded ? bytes.length : undefined);
    if (!read || !parser.end()) return false;
    // Other texts have several spellings with the same meaning, so comparing them here would be a waste of time.
    const isPlain = typeof given === 'string' ? given !== '' && !(read instanceof UInt32) : typeof given !== 'object';
    return isPlain || isMadeOf(given, read.toJSON(definitions, field.name));
  } catch {
    return false;
  }
}

/**
 * Compares loosely, because simple values have several spellings and an object may have members that aren't written.
 * But everything that was read must have been given: an empty text is no account, and "1e3" is not the number 1.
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
