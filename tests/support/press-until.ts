/**
 * Presses a button until the result appears. The app ignores a second press within half a second, so one more press may
 * be needed.
 */
import type { Locator } from 'playwright-core';
import { expect } from 'vitest';

export async function pressUntil(button: Locator, result: Locator): Promise<void> {
  await expect
    .poll(async () => {
      if (await result.isVisible()) return true;
      // The result may be opening right now, and cover the button.
      await button.tap({ timeout: 1000 }).catch(() => undefined);
      return result.waitFor({ timeout: 600 }).then(
        () => true,
        () => false,
      );
    })
    .toBe(true);
}
