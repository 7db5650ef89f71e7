/*
 * Stores the id of a closed message in the test storage, then checks whether a second message
 * still gets through: numbers by order, other ids by difference.
 */
import { expect, test } from 'vitest';
import { openTestStorage } from '#/storage/testing';
import { rememberPutAway, unlessPutAway } from './header-message';

const messageWith = (id: string | number) => ({ id, title: 'News', content: undefined, app: undefined });

test.each([
  [5, 4, false],
  [5, 5, false],
  [5, 6, true],
  ['summer', 'summer', false],
  ['summer', 'winter', true],
  ['summer', 6, true],
  [6, 'summer', true],
])('after the message %j was closed, the message %j is shown: %s', async (closed, id, isShown) => {
  await openTestStorage();
  // Returns no promise to wait for, so the check below relies on the storage showing this write to
  // the next read.
  rememberPutAway(messageWith(closed));
  const message = messageWith(id);
  expect(await unlessPutAway(message)).toBe(isShown ? message : undefined);
});
