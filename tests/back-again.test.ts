/**
 * What people find when they have looked into another app for a while. The wallet has closed its connection meanwhile,
 * and the node hasn't answered again yet.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { accounts } from '../sandbox/fixtures/accounts';
import { addAccount } from './support/accounts';
import { openBrowser } from './support/browser';
import { hide } from './support/hide';
import { holdAnswer } from './support/hold-answer';
import { serveInside } from './support/inside';
import { pressUntil } from './support/press-until';
import { wallets } from './support/wallet';

const app = serveInside();
const open = wallets(app, openBrowser());

const shown = (page: Page, id: string) => page.getByTestId(id).filter({ visible: true });

/**
 * Looks into another app for 20 seconds. Afterwards, the page's clock stands still, so that the wallet can't lose its
 * patience with the node.
 */
async function lookElsewhere(page: Page) {
  await page.clock.install();
  const reveal = await hide(page);
  await page.clock.pauseAt(Date.now() + 20_000);
  await expect.poll(() => page.evaluate(() => window.inside.NetworkService.isConnected())).toBe(false);
  const greeting = holdAnswer(page, app, 'server_info');
  await reveal();
  await page.clock.runFor(100);
  await greeting.asked;
  return greeting;
}

test('an account can be checked as soon as people are back', async () => {
  const page = await open();
  await page.evaluate(() => window.inside.Navigator.push('app.Account.Import'));
  for (const choice of ['Full access', 'Family Seed / Private Key']) {
    await page.getByRole('radio', { name: choice }).tap();
    await shown(page, 'next-button').tap();
  }
  await shown(page, 'seed-input').fill(accounts.alice.seed);
  await pressUntil(shown(page, 'next-button'), shown(page, 'address-text'));

  const greeting = await lookElsewhere(page);
  await shown(page, 'next-button').tap();
  await greeting.letGo();
  await page.clock.resume();
  await shown(page, 'passcode-radio-button').waitFor();
});

test('the network shows no warning while the wallet connects again', async () => {
  const page = await open();
  await addAccount(page, accounts.alice);
  const network = shown(page, 'network-switch-button');
  const label = await network.innerText();
  const greeting = await lookElsewhere(page);
  expect(await network.innerText()).toBe(label);
  await greeting.letGo();
  await page.clock.resume();
});
