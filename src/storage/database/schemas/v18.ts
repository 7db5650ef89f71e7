/**
 * The names and pictures of issuers are now part of their currencies, so issuers have no records any more.
 */
import { bool, epoch, now, optionalString } from './fields';
import { v17 } from './v17';
import { type Migration, version } from './version';

/**
 * Currencies that no record links to are deleted instead of converted.
 */
const takeOverDetails: Migration = (oldDb, newDb) => {
  for (const currency of newDb.objects('Currency')) {
    if (newDb.linkingObjectsCount(currency) === 0) {
      newDb.delete(currency);
      continue;
    }
    const old = oldDb.objectForPrimaryKey('Currency', currency.id);
    // These two fields only change their names, so their values come from the old record.
    currency.kipletIdentifier = old?.kiplet_identifier;
    currency.avatarUrl = old?.avatar;
    // The oldest possible date makes the record count as not updated yet. `issuerName` and
    // `issuerAvatarUrl` stay empty here.
    currency.updatedAt = epoch.default();
  }
};

/**
 * Written out in full, because names and order change too much for `reshape`. `updatedAt` starts
 * at the epoch, unlike in the other schemas.
 */
const CurrencySchema = {
  schema: {
    name: 'Currency',
    primaryKey: 'id',
    properties: {
      id: 'string',
      issuer: 'string',
      name: optionalString,
      currencyCode: 'string',
      issuerName: optionalString,
      issuerAvatarUrl: optionalString,
      avatarUrl: optionalString,
      shortlist: bool(true),
      kipletIdentifier: optionalString,
      registerAt: now,
      updatedAt: epoch,
    },
  },
  migration: takeOverDetails,
} as const;

/**
 * Removes the issuers from this version and those that build on it.
 */
const { CounterPartySchema: _, ...remaining } = v17.schemas;

export const v18 = version(18, { ...remaining, CurrencySchema }, ['CurrencySchema']);
