/**
 * Accounts store which cipher encrypted their vault, and tokens can have a Kiplet.
 */
import { EncryptionLevels } from '#/base/enums';
import { bool, optionalInt, optionalString } from './fields';
import { v11 } from './v11';
import { assignAll, type Migration, reshape, version } from './version';

/**
 * Declared as `unknown[]` so that `includes` accepts the untyped value that comes from a record.
 */
const WITH_VAULT: unknown[] = [EncryptionLevels.Passcode, EncryptionLevels.Passphrase];
/**
 * Vaults that exist before this version carry no mark of their cipher, so all of them get this
 * number.
 */
const FIRST_CIPHER = 1;

/**
 * Accounts with any other encryption level keep an empty `encryptionVersion`, which is why the
 * field is optional.
 */
const stampVaults: Migration = (_oldDb, newDb) => {
  for (const account of newDb.objects('Account')) {
    if (WITH_VAULT.includes(account.encryptionLevel)) account.encryptionVersion = FIRST_CIPHER;
  }
};

/** Explorers that don't exist any more, and the one that replaces them. */
const CLOSED_EXPLORERS: unknown[] = ['xrplorer', 'xrpintel'];
/**
 * Must not be one of `CLOSED_EXPLORERS`.
 */
const OPEN_EXPLORER = 'bithomp';

/**
 * The panel is switched on in every case, but the explorer changes only if it is closed:
 * `xrpintel` becomes `bithomp`, while any other choice stays.
 */
const replaceExplorers: Migration = (_oldDb, newDb) => {
  for (const core of newDb.objects('Core')) {
    core.showFiatPanel = true;
    if (CLOSED_EXPLORERS.includes(core.defaultExplorer)) core.defaultExplorer = OPEN_EXPLORER;
  }
};

/**
 * Needs its own migration instead of `assignAll` with a constant, as the value depends on each
 * account.
 */
const AccountSchema = {
  schema: reshape(v11.schemas.AccountSchema.schema, { after: { encryptionLevel: { encryptionVersion: optionalInt } } }),
  migration: stampVaults,
};

const CurrencySchema = {
  schema: reshape(v11.schemas.CurrencySchema.schema, { after: { shortlist: { kiplet_identifier: optionalString } } }),
  migration: assignAll('Currency', { kiplet_identifier: null }),
};

/**
 * One migration serves both the new field and the explorers, whose field keeps its shape.
 */
const CoreSchema = {
  schema: reshape(v11.schemas.CoreSchema.schema, { after: { discreetMode: { showFiatPanel: bool(true) } } }),
  migration: replaceExplorers,
};

export const v12 = version(12, { ...v11.schemas, AccountSchema, CurrencySchema, CoreSchema }, [
  'AccountSchema',
  'CurrencySchema',
  'CoreSchema',
]);
