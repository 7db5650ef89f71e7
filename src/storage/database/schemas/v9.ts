/**
 * Trust lines get a key, made of their holder and their currency.
 */
import type { PlainObject } from '#/platform/objects';
import { v8 } from './v8';
import { type Migration, reshape, version } from './version';

const giveKeys: Migration = (_oldDb, newDb) => {
  for (const currency of newDb.objects('Currency')) currency.id = `${currency.issuer}.${currency.currency}`;
  for (const line of newDb.objects('TrustLine')) {
    const [holder] = newDb.linkingObjects(line, 'Account', 'lines');
    const currency = line.currency as PlainObject | undefined;
    if (holder && currency) line.id = `${holder.address}.${currency.id}`;
    else newDb.delete(line);
  }
};

const TrustLineSchema = {
  schema: { ...reshape(v8.schemas.TrustLineSchema.schema, { first: { id: 'string' } }), primaryKey: 'id' },
  migration: giveKeys,
};

export const v9 = version(9, { ...v8.schemas, TrustLineSchema }, ['TrustLineSchema']);
