/**
 * The app stores which two assets are behind the shares of a pool.
 */
import { link, list, now } from './fields';
import { v15 } from './v15';
import { type Migration, reshape, version } from './version';

/**
 * The `mixed` list can hold values of different kinds. The type is new and has nothing to convert,
 * so it isn't in the list of migrations below.
 */
const AmmPairSchema = {
  schema: {
    name: 'AmmPair',
    primaryKey: 'id',
    properties: { id: 'string', pairs: list('mixed'), line: link('TrustLine'), registerAt: now, updatedAt: now },
  },
} as const;

/**
 * The new schema lacks `currency`, so the code is read from the old record with the same `id` and
 * stored as `currencyCode`.
 */
const renameCode: Migration = (oldDb, newDb) => {
  for (const currency of newDb.objects('Currency')) {
    currency.currencyCode = oldDb.objectForPrimaryKey('Currency', currency.id)?.currency;
  }
};

const CurrencySchema = {
  schema: reshape(v15.schemas.CurrencySchema.schema, {
    without: ['currency'],
    after: { issuer: { currencyCode: 'string' } },
  }),
  migration: renameCode,
};

export const v16 = version(16, { ...v15.schemas, AmmPairSchema, CurrencySchema }, ['CurrencySchema']);
