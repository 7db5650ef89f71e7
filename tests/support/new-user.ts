/**
 * The first run, as quickly as the keyboard allows, for tests of what comes after it.
 */
import type { Page } from 'playwright-core';

export const passcode = '739184';

/** What the first run asks, and the button that goes on. Keys that come before the question reach nobody. */
export const passcodeSteps = [
  ['Please set your passcode', 'Next'],
  ['Please repeat your new passcode', 'Save'],
] as const;

/** Where the app's inside is in reach, the questions before the last one have been answered without a tap. */
export async function becomeUser(page: Page): Promise<void> {
  const start = page.getByTestId('start-button');
  await start.waitFor();
  const isAtTheEnd = await page.evaluate(async (passcode) => {
    if (!window.inside) return false;
    const { CoreRepository, Navigator } = window.inside;
    await CoreRepository.setPasscode(passcode);
    CoreRepository.saveSettings({ biometricMethod: 'None' });
    return Navigator.push('app.Setup.Finish');
  }, passcode);
  if (!isAtTheEnd) {
    await start.tap();
    await page.getByTestId('go-button').tap();
    for (const [prompt, next] of passcodeSteps) {
      await page.getByText(prompt).waitFor();
      await page.keyboard.type(passcode);
      await page.getByRole('button', { name: next }).tap();
    }
  }
  await page.getByRole('button', { name: 'Confirm' }).tap();
  await page.getByTestId('tab-Home').waitFor();
}
