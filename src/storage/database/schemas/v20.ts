/**
 * People can hide events of service fees.
 */
import { bool } from './fields';
import { v19 } from './v19';
import { assignAll, reshape, version } from './version';

/**
 * Starts with `false`, unlike `hideAdvisoryTransactions`, so these events stay visible until
 * someone hides them.
 */
const CoreSchema = {
  schema: reshape(v19.schemas.CoreSchema.schema, {
    after: { hideAdvisoryTransactions: { hideServiceFeeTransactions: bool(false) } },
  }),
  migration: assignAll('Core', { hideServiceFeeTransactions: false }),
};

/**
 * Only Core changes; the other schemas are the same objects as in `v19`.
 */
export const v20 = version(20, { ...v19.schemas, CoreSchema }, ['CoreSchema']);
