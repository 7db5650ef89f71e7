/**
 * Trust lines store the settings of both sides, and tokens can be on a short list.
 */
import { bool, double, optionalString } from './fields';
import { v3 } from './v3';
import { assignAll, reshape, version } from './version';

/**
 * Off at first, so nothing changes for people who already use the app.
 */
const CoreSchema = {
  schema: reshape(v3.schemas.CoreSchema.schema, { after: { hapticFeedback: { discreetMode: bool(false) } } }),
  migration: assignAll('Core', { discreetMode: false }),
};

/**
 * The default serves new records. The migration sets the same value for stored issuers, so that
 * they count as listed too.
 */
const CounterPartySchema = {
  schema: reshape(v3.schemas.CounterPartySchema.schema, { after: { domain: { shortlist: bool(true) } } }),
  migration: assignAll('CounterParty', { shortlist: true }),
};

/**
 * Listed from the start, like the issuers above.
 */
const CurrencySchema = {
  schema: reshape(v3.schemas.CurrencySchema.schema, { after: { avatar: { shortlist: bool(true) } } }),
  migration: assignAll('Currency', { shortlist: true }),
};

/**
 * Most settings come in pairs, one for each side, such as `freeze` and `freeze_peer`. Stored lines
 * get 0 and `false`, whatever the ledger says, until they are updated.
 */
const TrustLineSchema = {
  schema: reshape(v3.schemas.TrustLineSchema.schema, {
    instead: { no_ripple: bool(false), no_ripple_peer: bool(false) },
    after: {
      limit: { limit_peer: double(0) },
      quality_out: {
        authorized: bool(false),
        peer_authorized: bool(false),
        freeze: bool(false),
        freeze_peer: bool(false),
        obligation: bool(false),
      },
    },
  }),
  migration: assignAll('TrustLine', {
    limit_peer: 0,
    authorized: false,
    peer_authorized: false,
    freeze: false,
    freeze_peer: false,
    obligation: false,
  }),
};

/**
 * `deviceUUID` stands beside the existing `uuid` and doesn't replace it.
 */
const ProfileSchema = {
  schema: reshape(v3.schemas.ProfileSchema.schema, { after: { uuid: { deviceUUID: optionalString } } }),
  migration: assignAll('Profile', { deviceUUID: '' }),
};

/**
 * All five changed schemas have a migration, so each appears both in the object and in the list.
 */
export const v4 = version(
  4,
  { ...v3.schemas, CoreSchema, CounterPartySchema, CurrencySchema, TrustLineSchema, ProfileSchema },
  ['CoreSchema', 'CounterPartySchema', 'CurrencySchema', 'TrustLineSchema', 'ProfileSchema'],
);
