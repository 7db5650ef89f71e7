/**
 * The first release. There was a single network, so the account's own record has its balance.
 */
import { AppConfig, NetworkConfig } from '#/base/constants';
import { bool, double, int, link, linksFrom, list, now, optionalInt, optionalString, string } from './fields';
import { version } from './version';

/**
 * An issuer holds its currencies in a list, and `owners` of Currency is the way back. Both names
 * must stay in step, because `linksFrom` refers to them as plain text.
 */
const CounterPartySchema = {
  schema: {
    name: 'CounterParty',
    primaryKey: 'id',
    properties: {
      id: 'int',
      name: { type: 'string', indexed: true },
      avatar: 'string',
      domain: 'string',
      currencies: list('Currency'),
      registerAt: now,
      updatedAt: now,
    },
  },
} as const;

/**
 * Only `name` and `avatar` may be empty. The other texts have no default, so whoever creates a
 * currency must give them.
 */
const CurrencySchema = {
  schema: {
    name: 'Currency',
    primaryKey: 'id',
    properties: {
      id: 'string',
      issuer: 'string',
      currency: 'string',
      name: optionalString,
      avatar: optionalString,
      owners: linksFrom('CounterParty', 'currencies'),
    },
  },
} as const;

/**
 * There is no primary key, so a profile can't be looked up by one. Migrations change whatever
 * profiles are stored.
 */
const ProfileSchema = {
  schema: {
    name: 'Profile',
    properties: {
      username: optionalString,
      slug: optionalString,
      uuid: optionalString,
      signedTOSVersion: optionalInt,
      signedTOSDate: { type: 'date', optional: true },
      accessToken: optionalString,
      idempotency: int(0),
      registerAt: now,
      lastSync: now,
    },
  },
} as const;

/**
 * Amounts are doubles here and become decimal texts in `v14`. The two optional flags can be unset,
 * which differs from `false`; `v4` gives them a default instead.
 */
const TrustLineSchema = {
  schema: {
    name: 'TrustLine',
    properties: {
      currency: link('Currency'),
      balance: double(0),
      transfer_rate: double(0),
      no_ripple: { type: 'bool', optional: true },
      no_ripple_peer: { type: 'bool', optional: true },
      limit: double(0),
      quality_in: double(0),
      quality_out: double(0),
      owners: linksFrom('Account', 'lines'),
    },
  },
} as const;

/**
 * The key is `id` and not the address, so one address can be stored several times, for example
 * with different destination tags.
 */
const ContactSchema = {
  schema: {
    name: 'Contact',
    primaryKey: 'id',
    properties: {
      id: 'string',
      address: { type: 'string', indexed: true },
      name: 'string',
      destinationTag: 'string',
      registerAt: now,
      updatedAt: now,
    },
  },
} as const;

/**
 * The address is the key, so an account exists once. `default` marks the selected account until
 * `v14` replaces the mark with a link in Core. `accessLevel` and `encryptionLevel` have no
 * defaults and must be given.
 */
const AccountSchema = {
  schema: {
    name: 'Account',
    primaryKey: 'address',
    properties: {
      address: { type: 'string', indexed: true },
      label: string('Personal account'),
      balance: double(0),
      ownerCount: int(0),
      sequence: int(0),
      publicKey: optionalString,
      regularKey: optionalString,
      accessLevel: 'string',
      encryptionLevel: 'string',
      flags: int(0),
      default: bool(false),
      lines: list('TrustLine'),
      registerAt: now,
      updatedAt: now,
    },
  },
} as const;

/**
 * Holds the settings of the whole app. `defaultNode` is a plain text here, because nodes have no
 * records of their own before `v14`.
 */
const CoreSchema = {
  schema: {
    name: 'Core',
    properties: {
      initialized: bool(false),
      passcode: optionalString,
      minutesAutoLock: int(1),
      timePassLocked: optionalInt,
      passcodeAttempts: int(0),
      lastUnlocked: optionalInt,
      biometricMethod: optionalString,
      passcodeFallback: bool(false),
      language: string(AppConfig.defaultLanguage),
      defaultNode: string(NetworkConfig.legacy.defaultNode),
      showMemoAlert: bool(true),
    },
  },
} as const;

/**
 * The last list names the schemas that have a migration. It is empty, as nothing comes before this
 * version. Later versions reshape these objects, so an edit here would also change the versions
 * built on them.
 */
export const v1 = version(
  1,
  { CounterPartySchema, CurrencySchema, ProfileSchema, TrustLineSchema, ContactSchema, AccountSchema, CoreSchema },
  [],
);
