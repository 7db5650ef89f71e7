/**
 * People can hide events of which the advisory service warns.
 */
import { bool } from './fields';
import { v18 } from './v18';
import { assignAll, reshape, version } from './version';

const CoreSchema = {
  schema: reshape(v18.schemas.CoreSchema.schema, {
    after: { hapticFeedback: { hideAdvisoryTransactions: bool(true) } },
  }),
  migration: assignAll('Core', { hideAdvisoryTransactions: true }),
};

export const v19 = version(19, { ...v18.schemas, CoreSchema }, ['CoreSchema']);
