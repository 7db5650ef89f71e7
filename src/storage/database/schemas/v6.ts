/**
 * The key of an account can be on a card.
 */
import { AccountTypes } from '#/base/enums';
import { optionalString, string } from './fields';
import { v5 } from './v5';
import { assignAll, reshape, version } from './version';

/**
 * Accounts stored before this version all get the regular type, since no other type existed.
 * `additionalInfoString` stays empty for them.
 */
const AccountSchema = {
  schema: reshape(v5.schemas.AccountSchema.schema, {
    first: { type: string(AccountTypes.Regular) },
    after: { encryptionLevel: { additionalInfoString: optionalString } },
  }),
  migration: assignAll('Account', { type: AccountTypes.Regular }),
};

export const v6 = version(6, { ...v5.schemas, AccountSchema }, ['AccountSchema']);
