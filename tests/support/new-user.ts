/**
 * Completes the first run as quickly as possible, and makes the first account, for tests of what comes afterwards.
 */
import type { Page } from 'playwright-core';

export const passcode = '739184';

/**
 * The questions of the first run, each with the button that confirms it. Keys that are typed before the question
 * appears are lost.
 */
export const passcodeSteps = [
  ['Please set your passcode', 'Next'],
  ['Please repeat your new passcode', 'Save'],
] as const;

/** Completes the first run. On pages with `window.inside`, only the last question is answered with a tap. */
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
  await page.getByRole('button', { name: 'Confirm' }).click();
  await page.getByTestId('tab-Home').waitFor();
}

/** Makes an account as a new user does, and gets free money for it. */
export async function openFirstAccount(page: Page): Promise<void> {
  const tap = (id: string) => page.getByTestId(id).filter({ visible: true }).tap();
  await tap('add-account-button');
  await tap('degen-radio-button');
  await tap('next-button');
  await page.getByRole('button', { name: 'I accept the risk' }).tap();
  await tap('activate-account-button');
  const faucet = page.frameLocator('iframe');
  await faucet.getByText('Fund this account').tap();
  await faucet.getByText('Back to my wallet').tap();
  await page.getByTestId('account-native-balance').getByText('99').waitFor();
}
