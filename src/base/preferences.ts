/**
 * A few texts outside the database. Most of them are kept when the database is deleted.
 */
import { SharedPreferencesModule } from '#/platform/modules/shared-preferences';

const keys = {
  /** "YES" if the Send screen has explained memos. */
  DISPLAYED_MEMO_ALERT: 'DISPLAYED_MEMO_ALERT',
  /** The version of the app at its last start. */
  LATEST_VERSION_CODE: 'LATEST_VERSION_CODE',
  /** The newer version that the user has declined. */
  UPDATE_IGNORE_VERSION_CODE: 'UPDATE_IGNORE_VERSION_CODE',
  /** The message in the list of Kiplets that the user has closed. */
  KIPLET_STORE_IGNORE_MESSAGE_ID: 'KIPLET_STORE_IGNORE_MESSAGE_ID',
  /** "true" or "false": whether people use the experimental home screen. */
  EXPERIMENTAL_SIMPLICITY_UI: 'EXPERIMENTAL_SIMPLICITY_UI',
  /** Requests that were signed, with reports that the backend doesn't have yet. */
  SIGNED_REQUESTS: 'SIGNED_REQUESTS',
  /** Requests that were declined, as long as the backend doesn't know it. */
  DECLINED_REQUESTS: 'DECLINED_REQUESTS',
  /** The highest service fee that people know, in drops. */
  USUAL_SERVICE_FEE: 'USUAL_SERVICE_FEE',
  /**
   * What was submitted in the last hours. Payments and exchanges are removed when people know that they have arrived. It
   * is deleted together with the database.
   */
  SENT_PAYMENTS: 'SENT_PAYMENTS',
  /** For each account, whether the user wants push messages about it. It is deleted together with the database. */
  PUSH_ACCOUNTS: 'PUSH_ACCOUNTS',
} as const;

type Key = keyof typeof keys;

export const Preferences = {
  keys,
  get: (key: Key): Promise<string | undefined> => SharedPreferencesModule.get(key),
  set: (key: Key, value: string): Promise<void> => SharedPreferencesModule.set(key, value),
  del: (key: Key): Promise<void> => SharedPreferencesModule.del(key),
};
