/**
 * The conditions of a query.
 */
import { Row } from './row';
import type { Table } from './table';

type Condition = (row: Row) => boolean;

/**
 * All given fields must equal the values, compared as texts. A field may belong to a linked record, as in
 * "currency.issuer".
 */
export function meets(table: Table, conditions: object): Condition {
  const all = Object.entries(conditions).map(([path, value]) => equals(table, path.split('.'), String(value)));
  return (row) => all.every((isMet) => isMet(row));
}

function equals(table: Table, [field = '', ...further]: string[], wanted: string): Condition {
  const { type, objectType = '' } = table.property(field);
  if (further.length === 0) return ({ values }) => values[field] !== null && String(values[field]) === wanted;
  if (type !== 'object') throw new TypeError(`${table.name}.${field} is no link.`);
  const isMetThere = equals(table.database.tableOf(objectType), further, wanted);
  return ({ values: { [field]: target } }) => target instanceof Row && isMetThere(target);
}
