/**
 * The database stores the ledger's reserves, because they can change.
 */
import { NetworkConfig } from '#/base/constants';
import { double } from './fields';
import { v9 } from './v9';
import { assignAll, reshape, version } from './version';

/**
 * The same two numbers serve as defaults for new records and as values for stored ones, so both
 * start out equal.
 */
const { baseReserve, ownerReserve } = NetworkConfig;

/**
 * The reserves stay in Core until `v14`, where each network gets its own.
 */
const CoreSchema = {
  schema: reshape(v9.schemas.CoreSchema.schema, {
    after: { defaultExplorer: { baseReserve: double(baseReserve), ownerReserve: double(ownerReserve) } },
  }),
  migration: assignAll('Core', { baseReserve, ownerReserve }),
};

export const v10 = version(10, { ...v9.schemas, CoreSchema }, ['CoreSchema']);
