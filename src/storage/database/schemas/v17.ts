/**
 * Accounts have fields for rewards and imports, which some networks support.
 */
import { optionalInt, optionalString } from './fields';
import { v16 } from './v16';
import { assignAll, reshape, version } from './version';

/**
 * Only `importSequence` gets a value in stored records. The other two stay empty, and so does
 * `importSequence` in records created later, so readers have to handle both 0 and an empty value.
 */
const AccountDetailsSchema = {
  schema: reshape(v16.schemas.AccountDetailsSchema.schema, {
    after: {
      flagsString: { accountIndex: optionalString, importSequence: optionalInt },
      lines: { reward: { type: 'dictionary', objectType: 'mixed', optional: true } },
    },
  }),
  migration: assignAll('AccountDetails', { importSequence: 0 }),
};

export const v17 = version(17, { ...v16.schemas, AccountDetailsSchema }, ['AccountDetailsSchema']);
