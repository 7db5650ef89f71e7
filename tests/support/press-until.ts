/**
 * For buttons that are pressed again and again: one that has just been pressed takes no second press for half a second.
 */
import type { Locator } from 'playwright-core';
import { expect } from 'vitest';

export async function pressUntil(button: Locator, result: Locator): Promise<void> {
  await expect
    .poll(async () => {
      if (await result.isVisible()) return true;
      // The result may be on its way, and cover the button.
      await button.tap({ timeout: 1000 }).catch(() => undefined);
      return result.waitFor({ timeout: 600 }).then(
        () => true,
        () => false,
      );
    })
    .toBe(true);
}
