/**
 * The first run of the app, from the first tap to the tabs.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { serveApp } from './support/app';
import { openBrowser } from './support/browser';
import { passcode, passcodeSteps } from './support/new-user';
import { awaitToast } from './support/toast';

const app = serveApp();
const { open } = openBrowser();

/**
 * A test id may also sit on a hidden element. The filter leaves those out, because Playwright
 * refuses to tap when a locator matches several elements.
 */
const shown = (page: Page, id: string) => page.getByTestId(id).filter({ visible: true });
const confirm = (page: Page) => page.getByRole('button', { name: 'Confirm' });

/**
 * The taps follow one another, so the digits arrive in order. Without `exact`, a digit would also
 * match buttons whose name merely contains it.
 */
async function tapDigits(page: Page, digits: string): Promise<void> {
  for (const digit of digits) await page.getByRole('button', { name: digit, exact: true }).tap();
}

/** Chooses a passcode with the keyboard, which is faster than taps. */
async function choosePasscode(page: Page): Promise<void> {
  await shown(page, 'start-button').tap();
  await shown(page, 'go-button').tap();
  // The prompt has to be there before the digits are typed, because the keyboard writes to
  // whatever has the focus at that moment.
  for (const [prompt, next] of passcodeSteps) {
    await page.getByText(prompt).waitFor();
    await page.keyboard.type(passcode);
    await page.getByRole('button', { name: next }).tap();
  }
}

test('a new user gets to the tabs with taps, and later unlocks the app with the passcode', async () => {
  // Without any permissions, the browser refuses notifications at once.
  const page = await open(app.url, { permissions: [] });
  await shown(page, 'start-button').tap();
  await shown(page, 'go-button').tap();
  await tapDigits(page, passcode);
  await shown(page, 'next-button').tap();
  await page.getByText('Please repeat your new passcode').waitFor();
  await tapDigits(page, passcode);
  await shown(page, 'next-button').tap();
  await shown(page, 'yes-button').tap();
  await page.getByText("couldn't enable push notifications").waitFor();
  await page.getByText('Continue Setup').tap();
  await confirm(page).tap();
  for (const tab of ['Home', 'Events', 'Actions', 'Kiplets', 'Settings']) await shown(page, `tab-${tab}`).waitFor();
  // The log is read again at each poll, because the call may come after the tabs have appeared.
  await expect.poll(() => app.backend.log.map(({ call }) => call)).toContain('POST /ping');

  // Two minutes pass without a wait. The clock has to be ahead before the page loads again, so
  // that the app finds at its start that it was left long enough to lock.
  await page.clock.setSystemTime(Date.now() + 120_000);
  await page.reload();
  await page.getByText('Please enter your passcode').waitFor();
  await tapDigits(page, '111222');
  await page.getByText('Invalid passcode').waitFor();
  // The test deletes nothing after the wrong passcode, so the lock has to begin a new entry by
  // itself.
  await tapDigits(page, passcode);
  await shown(page, 'lock-overlay').waitFor({ state: 'detached' });
  await shown(page, 'tab-Settings').tap();
  await shown(page, 'settings-tab-view').waitFor();
});

test('an Escape that closes a question of the browser does nothing in the app', async () => {
  const page = await open(app.url, {
    // This promise never settles, so the question stays open for the whole test. An init script
    // runs before the scripts of the page, so the app gets this function and not the real one.
    prepare: (page) =>
      page.addInitScript(() => Object.assign(Notification, { requestPermission: () => new Promise(() => {}) })),
  });
  await choosePasscode(page);
  await shown(page, 'yes-button').tap();
  // The first Escape has to come while the question is open. Before that, it would go back, as the
  // second one does.
  await page.locator('[data-testid=yes-button][aria-busy=true]').waitFor();
  await page.keyboard.press('Escape');
  await shown(page, 'push-notification-setup-view').waitFor();
  await page.keyboard.press('Escape');
  await shown(page, 'passcode-setup-view').waitFor();
});

test('accepts only a passcode that is repeated correctly, and a weak one only after a warning', async () => {
  const page = await open(app.url);
  // This matches the button only while it can be used. Waiting until it is `detached` therefore
  // means that it is disabled or gone.
  const next = page.getByRole('button', { name: 'Next', disabled: false });
  await shown(page, 'start-button').tap();
  await shown(page, 'go-button').tap();
  await page.getByText('Please set your passcode').waitFor();
  await page.keyboard.type(passcode);
  await next.waitFor();
  // The first passcode no longer counts when a digit is removed.
  await page.keyboard.press('Backspace');
  await next.waitFor({ state: 'detached' });
  // One digit is already gone, so the loop counts from 1 to 5 and removes the other five.
  for (let digit = 1; digit < 6; digit++) await page.keyboard.press('Backspace');
  await page.keyboard.type('123456');
  await page.getByText('Change Passcode').tap();
  await page.getByText('Change Passcode').waitFor({ state: 'detached' });
  await next.waitFor({ state: 'detached' });

  await page.keyboard.type('123456');
  await page.getByText('Use anyway').tap();
  await page.getByText('Use anyway').waitFor({ state: 'detached' });
  await page.getByText('Please repeat your new passcode').waitFor();
  // This differs from the 123456 accepted above, so the app has to refuse the pair and ask for a
  // first passcode again.
  await page.keyboard.type(passcode);
  await awaitToast(page, 'The passcodes do not match!');
  await page.getByText('Please set your passcode').waitFor();
  await next.waitFor({ state: 'detached' });
});

const expected = /Failed to load resource/;
/**
 * Where this is granted beforehand, the tests go from the passcode to the terms without a tap on
 * `yes-button`.
 */
const permissions = ['notifications'];

test('reports a failure of the backend, and works at the next attempt', async () => {
  const page = await open(app.url, { expected, permissions });
  // Only the first request is aborted, so that 'Try again' can load the terms.
  await page.route('**/sandbox/relay', (route) => route.abort(), { times: 1 });
  await choosePasscode(page);
  await page.getByText('Your browser may also block the page.').waitFor();
  await page.getByRole('button', { name: 'Try again' }).tap();
  app.backend.failNext({ call: 'POST /activate-device', drop: true, delayMs: 500 });
  await confirm(page).tap();
  await page.getByText('Cannot active the device!').waitFor();
  await page.getByText('OK', { exact: true }).tap();
  await confirm(page).tap();
  await shown(page, 'tab-Home').waitFor();
});

test('a new user gets in although the terms and the registration have no answer at first', async () => {
  // The fake clock has to be there before the app sets its timers. Then `fastForward` can end a
  // time limit at once.
  const page = await open(app.url, { permissions, prepare: (page) => page.clock.install() });
  await choosePasscode(page);
  const asked = page.waitForRequest('**/sandbox/relay');
  // A handler that does nothing leaves the request open, without an answer or an error. That is
  // what a time limit is for.
  await page.route('**/sandbox/relay', () => {}, { times: 1 });
  await asked;
  await page.clock.fastForward(20_000);
  await page.getByRole('button', { name: 'Try again' }).tap();
  app.backend.failNext({ call: 'POST /add-user', until: () => new Promise(() => {}) });
  const registered = page.waitForRequest('**/add-user');
  await confirm(page).tap();
  // The clock may move only once the request is under way, or its time limit might not have begun.
  await registered;
  await page.clock.fastForward(20_000);
  await page.getByText('took too long to answer').waitFor();
  await page.getByText('OK', { exact: true }).tap();
  await confirm(page).tap();
  await shown(page, 'tab-Home').waitFor();
});

test('terms that come after the message that they are missing can still be accepted', async () => {
  const page = await open(app.url, { permissions, prepare: (page) => page.clock.install() });
  // The promise runs its function at once, so `release` is the real one before the route can use
  // it.
  let release = () => {};
  const held = new Promise<void>((resolve) => {
    release = resolve;
  });
  await page.route('**/sandbox/relay', (route) => held.then(() => route.continue()));
  // The wait begins before the passcode is chosen, so it can't miss a request that is sent early.
  const asked = page.waitForRequest('**/sandbox/relay');
  await choosePasscode(page);
  await asked;
  await page.clock.fastForward(20_000);
  const complaint = page.getByRole('button', { name: 'Try again' });
  await complaint.waitFor();
  release();
  // Nobody taps 'Try again' here. The message has to go away by itself when the held request gets
  // its answer.
  await complaint.waitFor({ state: 'detached' });
  await confirm(page).tap();
  await shown(page, 'tab-Home').waitFor();
});

test('when the app is closed before it has registered, the first run starts again', async () => {
  const page = await open(app.url, { permissions });
  await choosePasscode(page);
  app.backend.failNext({ call: 'POST /activate-device', until: () => new Promise(() => {}) });
  // The page with the terms may still be loading.
  const countCalls = () => app.backend.log.filter(({ call }) => call.startsWith('POST')).length;
  const before = countCalls();
  await confirm(page).tap();
  // The user can't go back while the app registers, so it can't register twice.
  await page.keyboard.press('Escape');
  // Only calls after the tap count: with 4 in the log before it, there must be 6 now.
  await expect.poll(() => countCalls() - before).toBe(2);
  expect(await confirm(page).getAttribute('aria-busy')).toBe('true');
  await page.reload();
  await shown(page, 'start-button').waitFor();
});
