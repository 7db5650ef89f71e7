/**
 * The first run, as quickly as the keyboard allows, for tests of what comes after it.
 */
import type { Page } from 'playwright-core';

export const passcode = '739184';

export async function becomeUser(page: Page): Promise<void> {
  await page.getByTestId('start-button').tap();
  await page.getByTestId('go-button').tap();
  for (const next of ['Next', 'Save']) {
    await page.keyboard.type(passcode);
    await page.getByRole('button', { name: next }).tap();
  }
  await page.getByRole('button', { name: 'Confirm' }).tap();
  await page.getByTestId('tab-Home').waitFor();
}
