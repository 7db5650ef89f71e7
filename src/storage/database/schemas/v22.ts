/**
 * The theme can follow the appearance of the device.
 */
import { bool } from './fields';
import { v21 } from './v21';
import { assignAll, reshape, version } from './version';

const CoreSchema = {
  schema: reshape(v21.schemas.CoreSchema.schema, { after: { theme: { themeAutoSwitch: bool(false) } } }),
  migration: assignAll('Core', { themeAutoSwitch: false }),
};

export const v22 = version(22, { ...v21.schemas, CoreSchema }, ['CoreSchema']);
