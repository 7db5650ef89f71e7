/**
 * A few texts kept outside the database: they outlive a wipe of it.
 */
import { SharedPreferencesModule } from '#/platform/modules/shared-preferences';

const keys = {
  /** "YES" once the send flow has explained memos. */
  DISPLAYED_MEMO_ALERT: 'DISPLAYED_MEMO_ALERT',
  /** The app's version at the last start. */
  LATEST_VERSION_CODE: 'LATEST_VERSION_CODE',
  /** The store's version that the user has declined. */
  UPDATE_IGNORE_VERSION_CODE: 'UPDATE_IGNORE_VERSION_CODE',
  /** The message of the Kiplet directory that the user has put away. */
  KIPLET_STORE_IGNORE_MESSAGE_ID: 'KIPLET_STORE_IGNORE_MESSAGE_ID',
  /** "true" or "false": the experimental home screen. */
  EXPERIMENTAL_SIMPLICITY_UI: 'EXPERIMENTAL_SIMPLICITY_UI',
  /** What was signed for others, and who hasn't heard of it yet. */
  SIGNED_REQUESTS: 'SIGNED_REQUESTS',
} as const;

type Key = keyof typeof keys;

export const Preferences = {
  keys,
  get: (key: Key): Promise<string | undefined> => SharedPreferencesModule.get(key),
  set: (key: Key, value: string): Promise<void> => SharedPreferencesModule.set(key, value),
  del: (key: Key): Promise<void> => SharedPreferencesModule.del(key),
};
