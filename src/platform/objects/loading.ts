/**
 * Loads the records of a file into the tables of a database. The schemas of the two may differ.
 */
import { ObjectId } from './object-id';
import type { Row, StoredValue } from './row';
import { canLink, isOptional, type ObjectSchema, type PropertyRecord, propertyOf } from './schema';
import type { Table } from './table';
import { addedValue } from './values';

/** A record whose links are numbers of other records. */
export interface PlainRow {
  id: number;
  type: string;
  values: Record<string, unknown>;
}

/** Skips fields that the new schema doesn't have. A field whose type has changed starts with its default value. */
export function loadRecords(
  tables: ReadonlyMap<string, Table>,
  records: PlainRow[],
  previous: readonly ObjectSchema[] = [],
): void {
  const rows = new Map<number, Row>();
  for (const { id, type } of records) {
    const row = tables.get(type)?.add(id, {});
    if (row) rows.set(id, row);
  }
  for (const { id, type, values } of records) {
    const row = rows.get(id);
    if (!row) continue;
    const before = previous.find(({ name }) => name === type)?.properties ?? {};
    const loaded: Record<string, StoredValue> = {};
    for (const [field, property] of row.table.properties) {
      if (property.type === 'linkingObjects') continue;
      const isSame = !before[field] || isSameKind(propertyOf(before[field]), property);
      if (Object.getOwnPropertyDescriptor(values, field)?.get && isSame && !canLink(property)) {
        addLater(loaded, field, () => revive(values[field], rows));
        continue;
      }
      const known = isSame ? values[field] : undefined;
      const isMissing = known === undefined || (known === null && !isOptional(property));
      loaded[field] = isMissing ? addedValue(`${type}.${field}`, property) : revive(known, rows);
    }
    row.values = loaded;
  }
}

/** Adds a member that is made when it is first read. */
export function addLater(record: object, name: string, make: () => unknown): void {
  let made: { value: unknown } | undefined;
  const get = () => {
    made ??= { value: make() };
    return made.value;
  };
  Object.defineProperty(record, name, { get, enumerable: true });
}

const isSameKind = (a: PropertyRecord, b: PropertyRecord) => a.type === b.type && a.objectType === b.objectType;

/** Links to records that were deleted or not loaded become empty. */
function revive(value: unknown, rows: ReadonlyMap<number, Row>): StoredValue {
  if (Array.isArray(value)) {
    const items = value.map((item) => revive(item, rows));
    return items.filter((item, index) => item !== null || value[index] === null);
  }
  if (typeof value !== 'object' || value === null) return value as StoredValue;
  const { $row, $id } = value as { $row?: number; $id?: string };
  if ($row !== undefined) return rows.get($row) ?? null;
  if ($id !== undefined) return new ObjectId($id);
  return Object.fromEntries(Object.entries(value).map(([name, item]) => [name, revive(item, rows)]));
}
