/**
 * People can sort tokens and mark favourites.
 */
import { bool, int } from './fields';
import { v10 } from './v10';
import { assignAll, reshape, version } from './version';

/**
 * `order` is computed from the position, because a constant would give all stored tokens the same
 * place. New ones start with 0 and are no favourites.
 */
const TrustLineSchema = {
  schema: reshape(v10.schemas.TrustLineSchema.schema, {
    after: { obligation: { order: int(0), favorite: bool(false) } },
  }),
  migration: assignAll('TrustLine', (position) => ({ order: position, favorite: false })),
};

export const v11 = version(11, { ...v10.schemas, TrustLineSchema }, ['TrustLineSchema']);
