/**
 * Accounts have an order, there is a waiting time after wrong passcodes, and there are themes.
 */
import { AppConfig } from '#/base/constants';
import { bool, int, optionalInt, string } from './fields';
import { v1 } from './v1';
import { assignAll, reshape, version } from './version';

/**
 * Three fields get clearer names. Their old values aren't carried over: the failed attempts and
 * both times start again from 0.
 */
const CoreSchema = {
  schema: reshape(v1.schemas.CoreSchema.schema, {
    without: ['timePassLocked', 'passcodeAttempts', 'lastUnlocked'],
    after: {
      minutesAutoLock: {
        lastPasscodeFailedTimestamp: optionalInt,
        passcodeFailedAttempts: int(0),
        lastUnlockedTimestamp: optionalInt,
        purgeOnBruteForce: bool(false),
      },
      defaultNode: { theme: string(AppConfig.defaultTheme) },
    },
  }),
  migration: assignAll('Core', {
    lastPasscodeFailedTimestamp: 0,
    passcodeFailedAttempts: 0,
    lastUnlockedTimestamp: 0,
    purgeOnBruteForce: false,
    theme: AppConfig.defaultTheme,
  }),
};

/**
 * Each stored account gets its position as its order, so the list keeps a definite sequence. A
 * constant would make them all equal.
 */
const AccountSchema = {
  schema: reshape(v1.schemas.AccountSchema.schema, { after: { default: { order: int(0) } } }),
  migration: assignAll('Account', (position) => ({ order: position })),
};

/**
 * The changed schemas come after the spread, because the later one of two equal keys wins. Placed
 * before it, they would be replaced by those of `v1`.
 */
export const v2 = version(2, { ...v1.schemas, AccountSchema, CoreSchema }, ['AccountSchema', 'CoreSchema']);
