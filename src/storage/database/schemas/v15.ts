/**
 * Networks have a key, because several of them may share the ledger's number.
 */
import { ObjectId } from '#/platform/objects';
import { v14 } from './v14';
import { type Migration, reshape, version } from './version';

/**
 * `id` has a new type, so old and new records are matched by `key`, which stays the same. A
 * network stored with `id` 1 gets `networkId` 1 and a fresh `ObjectId`.
 */
const replaceKeys: Migration = (oldDb, newDb) => {
  for (const network of newDb.objects('Network')) {
    const [old] = oldDb.matching('Network', { key: network.key });
    network.id = new ObjectId();
    network.networkId = old?.id;
  }
};

/**
 * `networkId` is required and has no default, so the migration must fill it.
 */
const NetworkSchema = {
  schema: reshape(v14.schemas.NetworkSchema.schema, {
    instead: { id: 'objectId' },
    after: { key: { networkId: 'int' } },
  }),
  migration: replaceKeys,
};

export const v15 = version(15, { ...v14.schemas, NetworkSchema }, ['NetworkSchema']);
