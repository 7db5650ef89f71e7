/**
 * Trust lines have a key that consists of their holder and their currency.
 */
import type { PlainObject } from '#/platform/objects';
import { v8 } from './v8';
import { type Migration, reshape, version } from './version';

/** A currency may have been stored several times. The first record gets the trust lines of the others. */
const mergeCurrencies: Migration = (_oldDb, newDb) => {
  const kept = new Map<string, PlainObject>();
  for (const currency of newDb.objects('Currency')) {
    const id = `${currency.issuer}.${currency.currency}`;
    const first = kept.get(id) ?? currency;
    kept.set(id, first);
    if (first === currency) currency.id = id;
    else {
      for (const line of newDb.linkingObjects(currency, 'TrustLine', 'currency')) line.currency = first;
      newDb.delete(currency);
    }
  }
};

const giveKeys: Migration = (oldDb, newDb) => {
  mergeCurrencies(oldDb, newDb);
  const taken = new Set<string>();
  for (const line of newDb.objects('TrustLine')) {
    const [holder] = newDb.linkingObjects(line, 'Account', 'lines');
    const currency = line.currency as PlainObject | undefined;
    const id = `${holder?.address}.${currency?.id}`;
    if (!holder || !currency || taken.has(id)) newDb.delete(line);
    else line.id = id;
    taken.add(id);
  }
};

const TrustLineSchema = {
  schema: { ...reshape(v8.schemas.TrustLineSchema.schema, { first: { id: 'string' } }), primaryKey: 'id' },
  migration: giveKeys,
};

export const v9 = version(9, { ...v8.schemas, TrustLineSchema }, ['TrustLineSchema']);
