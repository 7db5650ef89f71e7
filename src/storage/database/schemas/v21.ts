/**
 * The backend tells which networks offer exchanges.
 */
import { optionalString } from './fields';
import { v20 } from './v20';
import { assignAll, reshape, version } from './version';

/**
 * The field is optional, so a new profile has no value at first, while the migration gives stored
 * profiles a text.
 */
const ProfileSchema = {
  schema: reshape(v20.schemas.ProfileSchema.schema, { after: { deviceUUID: { swapNetworks: optionalString } } }),
  migration: assignAll('Profile', { swapNetworks: '' }),
};

export const v21 = version(21, { ...v20.schemas, ProfileSchema }, ['ProfileSchema']);
