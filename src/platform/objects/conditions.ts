/**
 * What a query asks of the records of a kind.
 */
import { ObjectId } from './object-id';
import { Row } from './row';
import type { Table } from './table';

type Condition = (row: Row) => boolean;

/** That fields equal the values. A field may lie one link away, as "currency.issuer". */
export function meets({ name, properties }: Table, conditions: object): Condition {
  const all = Object.entries(conditions).map(([path, value]) => {
    const [field = '', ...links] = path.split('.');
    if (!properties.has(field)) throw new Error(`${name} has no field ${path}.`);
    return equals(field, links, value);
  });
  return (row) => all.every((isMet) => isMet(row));
}

function equals(field: string, [next, ...further]: string[], wanted: unknown): Condition {
  if (next !== undefined) {
    const isMetThere = equals(next, further, wanted);
    return ({ values: { [field]: target } }) => target instanceof Row && isMetThere(target);
  }
  if (wanted instanceof ObjectId) return ({ values }) => wanted.equals(values[field]);
  return ({ values }) => values[field] === wanted;
}
