/**
 * Accounts can be hidden, people choose the currency for prices, and there is a developer mode.
 */
import { AppConfig } from '#/base/constants';
import { bool, string } from './fields';
import { v6 } from './v6';
import { assignAll, reshape, version } from './version';

const CoreSchema = {
  schema: reshape(v6.schemas.CoreSchema.schema, {
    after: {
      language: { currency: string(AppConfig.defaultCurrency) },
      useSystemSeparators: { developerMode: bool(false) },
    },
  }),
  migration: assignAll('Core', { currency: AppConfig.defaultCurrency, developerMode: false }),
};

const AccountSchema = {
  schema: reshape(v6.schemas.AccountSchema.schema, { after: { order: { hidden: bool(false) } } }),
  migration: assignAll('Account', { hidden: false }),
};

export const v7 = version(7, { ...v6.schemas, CoreSchema, AccountSchema }, ['CoreSchema', 'AccountSchema']);
