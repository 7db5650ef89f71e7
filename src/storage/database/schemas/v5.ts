/**
 * Numbers can have the separators of the device.
 */
import { bool } from './fields';
import { v4 } from './v4';
import { assignAll, reshape, version } from './version';

/**
 * On for new and stored records alike, so people who already use the app also get the separators
 * of their device.
 */
const CoreSchema = {
  schema: reshape(v4.schemas.CoreSchema.schema, { after: { discreetMode: { useSystemSeparators: bool(true) } } }),
  migration: assignAll('Core', { useSystemSeparators: true }),
};

export const v5 = version(5, { ...v4.schemas, CoreSchema }, ['CoreSchema']);
