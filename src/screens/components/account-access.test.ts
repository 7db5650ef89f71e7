/*
 * Checks the text and icon for four accounts of one list, which differ in their access level, in
 * whether the app can sign for them, and in whether they are another one's regular key.
 */
import { expect, test } from 'vitest';
import { accessAmong } from './account-access';

const account = (address: string, accessLevel: 'Full' | 'Readonly', regularKey = '') => ({
  address,
  label: `Label of ${address}`,
  accessLevel,
  regularKey,
});

const holder = account('holder', 'Full');
const plain = account('plain', 'Full');
/**
 * Readonly by itself, but signable through `holder`, so it gets full access with the key icon.
 */
const held = account('held', 'Readonly', 'holder');
const lookedAt = account('looked at', 'Readonly');

test.each([
  [plain, 'Full access', 'IconCornerLeftUp'],
  [held, 'Full access', 'IconKey'],
  [holder, 'Regular key for Label of held', 'IconKey'],
  [lookedAt, 'Read only', 'IconLock'],
])('says what people can do with the account %o', (subject, text, icon) => {
  expect(accessAmong([holder, plain, held, lookedAt], [holder, plain, held])(subject)).toEqual({ text, icon });
});
