/**
 * The whole road of a new user, by taps alone, and the lock that closes behind them.
 */
import type { Page } from 'playwright-core';
import { describe, expect, test } from 'vitest';
import { serveApp } from './support/app';
import { openBrowser } from './support/browser';

const app = serveApp();
const { open } = openBrowser();

const passcode = '739184';
const byId = (page: Page, id: string) => page.getByTestId(id).filter({ visible: true });

async function tapDigits(page: Page, digits: string): Promise<void> {
  for (const digit of digits)
    await page.getByRole('button', { name: digit, exact: true }).filter({ visible: true }).tap();
}

async function choosePasscode(page: Page, digits = passcode): Promise<void> {
  await byId(page, 'start-button').tap();
  await byId(page, 'go-button').tap();
  await tapDigits(page, digits);
  await byId(page, 'next-button').tap();
  await page.getByText('Please repeat your new passcode').waitFor();
  await tapDigits(page, digits);
  await byId(page, 'next-button').tap();
}

async function finish(page: Page): Promise<void> {
  await byId(page, 'skip-button').tap();
  await byId(page, 'confirm-button').and(page.getByRole('button')).tap();
}

async function setUp(options: Parameters<typeof open>[1] = {}): Promise<Page> {
  const page = await open(app.url, options);
  await choosePasscode(page);
  await finish(page);
  await byId(page, 'tab-Home').waitFor();
  return page;
}

/** Opens the app again once the auto-lock time has passed. */
async function returnLater(page: Page): Promise<void> {
  await page.clock.setSystemTime(Date.now() + 120_000);
  await page.reload();
  await page.getByTestId('lock-overlay').waitFor();
}

test('from the first tap to the tabs, and back in with the passcode', async () => {
  const page = await setUp();
  for (const tab of ['Home', 'Events', 'Actions', 'Kiplets', 'Settings']) await byId(page, `tab-${tab}`).waitFor();
  await expect.poll(() => app.backend.log.map(({ call }) => call)).toContain('POST /ping');

  await returnLater(page);
  await tapDigits(page, '111222');
  await page.getByText('Invalid passcode').waitFor();
  await tapDigits(page, passcode);
  await page.getByTestId('lock-overlay').waitFor({ state: 'detached' });
  await byId(page, 'tab-Home').waitFor();
});

test('a weak passcode is questioned, and another one the second time is refused', async () => {
  const page = await open(app.url);
  await byId(page, 'start-button').tap();
  await byId(page, 'go-button').tap();
  await tapDigits(page, '123456');
  await page.getByText('Change Passcode').tap();
  await tapDigits(page, passcode);
  await byId(page, 'next-button').tap();
  await page.getByText('Please repeat your new passcode').waitFor();
  await tapDigits(page, '739185');
  await page.getByText('The passcodes do not match!').waitFor();
  await page.getByText('Please set your passcode').waitFor();
});

/** A closed dialog takes its entry out of the history, which may stop a reload of the same moment. */
const reload = (page: Page) => expect.poll(() => page.reload().then(Boolean, () => false)).toBe(true);

describe('with a failing backend', () => {
  const expected = /Failed to load resource/;

  test.each([
    ['POST /add-user', { status: 500, code: 500 }, 'Api error 500'],
    ['POST /add-user', { raw: 'no json' }, 'could not read'],
    ['POST /activate-device', { drop: true }, 'Cannot active the device!'],
  ])('%s: %j leaves nothing behind', async (call, failure, message) => {
    const page = await open(app.url, { expected });
    await choosePasscode(page);
    app.backend.failNext({ call, ...failure });
    await finish(page);
    await page.getByText(message).waitFor();
    await page.getByText('OK', { exact: true }).tap();

    await reload(page);
    await choosePasscode(page);
    await finish(page);
    await byId(page, 'tab-Home').waitFor();
  });

  test('the terms are loaded again on request, and a slow answer is waited for', async () => {
    const page = await open(app.url, { expected });
    await page.route('**/sandbox/relay', (route) => route.abort(), { times: 1 });
    await choosePasscode(page);
    await byId(page, 'skip-button').tap();
    await page.getByText('Try again').tap();
    app.backend.failNext({ call: 'POST /activate-device', delayMs: 500 });
    await byId(page, 'confirm-button').and(page.getByRole('button')).tap();
    await byId(page, 'tab-Home').waitFor();
  });
});

test('whoever guesses has to wait longer and longer', async () => {
  const page = await setUp();
  await returnLater(page);
  for (let attempt = 0; attempt < 6; attempt++) {
    await tapDigits(page, `00000${attempt}`);
    await expect.poll(() => page.getByRole('meter').getAttribute('aria-valuenow')).toBe('0');
  }
  await tapDigits(page, passcode);
  await page.getByText('Please try again in 1 minutes.').waitFor();
  // Starting anew doesn't shorten the wait.
  await returnLater(page);
  await tapDigits(page, passcode);
  await page.getByText('Please try again in 1 minutes.').waitFor();
});

test('nothing gets past the lock', async () => {
  const page = await setUp();
  await returnLater(page);
  const lock = page.getByTestId('lock-overlay');
  await page.keyboard.press('Escape');
  await page.evaluate(() => history.back());
  await page.keyboard.press('Tab');
  await page.keyboard.press('Enter');
  expect(await lock.isVisible()).toBe(true);
  // What lies beneath can't take keys or taps.
  const reachable = await page.evaluate(() => {
    const tab = document.querySelector('[data-testid="tab-Settings"]');
    return tab ? tab.closest('[inert]') === null : false;
  });
  expect(reachable).toBe(false);
});
