/*
 * Saves settings to the test storage and counts, for each save, how often the callback given to
 * `followSettings` runs.
 */
import { expect, test, vi } from 'vitest';
import { CoreRepository } from '#/storage/repositories';
import { openTestStorage } from '#/storage/testing';
import { followSettings } from './use-setting';

test('a screen hears of the settings that it names, also if their record stays the same, and of no others', async () => {
  await openTestStorage();
  const redraw = vi.fn();
  const stop = followSettings(['network', 'discreetMode'], redraw);
  const heard = [
    { network: CoreRepository.getSelectedNetwork() },
    { discreetMode: true },
    { lastUnlockedTimestamp: 5, passcodeFailedAttempts: 0 },
  ].map((changes) => {
    redraw.mockClear();
    CoreRepository.saveSettings(changes);
    return redraw.mock.calls.length;
  });
  stop();
  CoreRepository.saveSettings({ discreetMode: false });
  // The last save changes a named setting after `stop`. Its count is 0 because the mock was last
  // cleared before the third save.
  expect([...heard, redraw.mock.calls.length]).toEqual([1, 1, 0, 0]);
});
