/**
 * The tokens for the backend can be renewed, and belong to the device.
 */
import { optionalString } from './fields';
import { v12 } from './v12';
import { assignAll, reshape, version } from './version';

const ProfileSchema = {
  schema: reshape(v12.schemas.ProfileSchema.schema, {
    after: { accessToken: { refreshToken: optionalString, bearerHash: optionalString } },
  }),
  migration: assignAll('Profile', { refreshToken: null, bearerHash: null }),
};

export const v13 = version(13, { ...v12.schemas, ProfileSchema }, ['ProfileSchema']);
