/**
 * People can choose an explorer, and turn haptic feedback on or off.
 */
import { NetworkConfig } from '#/base/constants';
import { bool, string } from './fields';
import { v2 } from './v2';
import { assignAll, reshape, version } from './version';

/**
 * `showMemoAlert` is dropped together with its value. Both new fields start the same way in new
 * and stored records.
 */
const CoreSchema = {
  schema: reshape(v2.schemas.CoreSchema.schema, {
    without: ['showMemoAlert'],
    after: {
      defaultNode: { defaultExplorer: string(NetworkConfig.legacy.defaultExplorer), hapticFeedback: bool(true) },
    },
  }),
  migration: assignAll('Core', { hapticFeedback: true, defaultExplorer: NetworkConfig.legacy.defaultExplorer }),
};

/**
 * The name in the list must match a key of the schemas that has a migration.
 */
export const v3 = version(3, { ...v2.schemas, CoreSchema }, ['CoreSchema']);
