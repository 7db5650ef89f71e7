/**
 * The lock screen, and attempts to get past it.
 */
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { type LedgerServer, startLedger } from '../sandbox/ledger';
import type { app } from './pages/lock';
import { serveBuiltPage } from './support/app';
import { openBrowser } from './support/browser';
import { passcode } from './support/new-user';
import { supply } from './support/settings';

const built = serveBuiltPage('lock.html');
const { open } = openBrowser();
let ledger: LedgerServer;
beforeAll(async () => {
  ledger = await startLedger();
});
afterAll(() => ledger?.close());

/** What the page has on its `window`. */
type App = { app: typeof app; answers: string[]; ask: () => void };

const lock = (page: Page) => page.getByTestId('lock-overlay');
const opened = (page: Page) => lock(page).waitFor({ state: 'detached' });
let now = 0;

/**
 * Sets the page's clock to `seconds` and a little more after the last time that was set, because the clock has also run
 * on since then.
 */
const wait = (page: Page, seconds: number) => {
  now += (seconds + 50) * 1000;
  return page.clock.setSystemTime(now);
};

/** Opens the app of a user who has completed the first run, and has unlocked the app just now. */
async function openTabs(settings: object = {}): Promise<Page> {
  const prepare = supply(ledger.settings);
  const page = await open(built.url, { expected: /ERR_CONNECTION_REFUSED/, prepare });
  now = Date.now();
  await page.getByTestId('start-button').waitFor();
  await page.evaluate(
    async ([code, more]) => {
      const { CoreRepository, disk } = (window as unknown as App).app;
      await CoreRepository.setPasscode(code);
      const lastUnlockedTimestamp = Math.floor(Date.now() / 1000);
      CoreRepository.saveSettings({ initialized: true, lastUnlockedTimestamp, ...more });
      await disk.settled();
    },
    [passcode, settings] as const,
  );
  await page.reload();
  await page.getByTestId('tab-Home').waitFor();
  return page;
}

/** Switches quickly between the app and others. */
const switchApps = (page: Page) =>
  page.evaluate(() => {
    for (const value of ['hidden', 'visible', 'hidden', 'visible']) {
      Object.defineProperty(document, 'visibilityState', { value, configurable: true });
      document.dispatchEvent(new Event('visibilitychange', { bubbles: true }));
    }
  });

/** Leaves the app for longer than the auto-lock time, and then comes back. */
async function leaveAndReturn(page: Page): Promise<void> {
  await wait(page, 120);
  await switchApps(page);
}

test('nothing gets past the lock, and open questions are still there afterwards', async () => {
  const page = await openTabs();
  await page.evaluate(async () => {
    const { Navigator, Prompt } = (window as unknown as App).app;
    const answers: string[] = [];
    Object.assign(window, { answers });
    const answer = (text: string) => () => void answers.push(text);
    await Navigator.showAlertModal({
      type: 'warning',
      text: '',
      buttons: [{ text: 'Go on', onPress: answer('Go on') }],
    });
    // A question that appears while the app is locked needs an answer, too.
    const ask = () =>
      Prompt('Sign?', '', [
        { text: 'No', onPress: answer('No') },
        { text: 'Sign', onPress: answer('Sign') },
      ]);
    Object.assign(window, { ask });
  });
  await leaveAndReturn(page);
  await lock(page).waitFor();
  await page.evaluate(() => (window as unknown as App).ask());
  for (const key of ['Escape', 'Enter', 'Tab', 'Enter', 'Shift+Tab', 'Space', 'Alt+ArrowLeft'])
    await page.keyboard.press(key);
  await page.evaluate(() => history.back());
  await page.evaluate(() => {
    window.dispatchEvent(new Event('kelvo:back'));
    window.dispatchEvent(new CustomEvent('kelvo:open-link', { detail: 'https://kelvo.example/detect/request:r' }));
    return (window as unknown as App).app.Navigator.startDefault();
  });
  // People who save or print the page must not see the app either.
  expect(await page.content()).not.toMatch(/Settings|Go on|Sign\?/);
  expect(await page.evaluate(() => (window as unknown as App).answers)).toEqual([]);

  // Some of those keys have pressed digits on the keypad of the lock. They are removed here.
  for (let digit = 0; digit < 6; digit++) await page.keyboard.press('Backspace');
  await page.keyboard.type(passcode);
  await opened(page);
  await page.getByText('Sign', { exact: true }).tap();
  await page.getByText('Go on').tap();
  await expect.poll(() => page.evaluate(() => (window as unknown as App).answers)).toEqual(['Sign', 'Go on']);
});

test('the app locks when the device wakes up after a long sleep', async () => {
  const page = await openTabs();
  await page.clock.install();
  await page.clock.fastForward(3_600_000);
  await lock(page).waitFor();
});

test('setting the date back opens no locked app, and a reload after the passcode asks for nothing', async () => {
  const page = await openTabs();
  // The date is an hour later until the page is loaded again.
  await page.evaluate(() => {
    const { now } = Date;
    Date.now = () => now() + 3_600_000;
  });
  await switchApps(page);
  await lock(page).waitFor();
  await page.reload();
  await lock(page).waitFor();
  await page.keyboard.type(passcode);
  await opened(page);
  await page.reload();
  await page.getByTestId('tab-Home').waitFor();
  expect(await lock(page).count()).toBe(0);
});

test('wrong passcodes make people wait, and after a last warning the app is erased', async () => {
  const page = await openTabs({ purgeOnBruteForce: true, passcodeFailedAttempts: 5 });
  await leaveAndReturn(page);
  await lock(page).waitFor();
  const enter = async (digits: string, answer: string) => {
    await page.keyboard.type(digits);
    await page.getByText(answer).waitFor();
  };
  await enter('000000', 'Invalid passcode');
  await enter(passcode, 'try again in 1 minute.');
  // A restart doesn't shorten the waiting time.
  await page.reload();
  await lock(page).waitFor();
  await enter(passcode, 'try again in 1 minute.');
  // An alert beneath the lock must not hold back the warning.
  await page.evaluate(() => (window as unknown as App).app.Navigator.showAlertModal({ type: 'info', text: '' }));
  for (const [seconds, minutes] of [
    [60, 5],
    [300, 15],
    [900, 60],
  ] as const) {
    await wait(page, seconds);
    await enter('000000', 'Invalid passcode');
    await enter('000000', `try again in ${minutes} minutes`);
  }
  await wait(page, 3600);
  await enter('000000', 'after 1 more unsuccessful attempt, the app will be reset');
  await page.getByText('Dismiss (continue)').tap();
  await wait(page, 7200);
  await enter('000000', 'Kelvo is closed.');
  await page.getByText('Open Kelvo').tap();
  await page.getByTestId('start-button').waitFor();
});

test('a fingerprint opens the lock without a tap, and the keypad still works if the sensor refuses', async () => {
  const page = await openTabs({ biometricMethod: 'TouchID' });
  const reasons = await page.evaluateHandle((): string[] => []);
  const pretend = (isRecognised: boolean) =>
    page.evaluate(
      ([isRecognised, reasons]) => {
        const { BiometricModule } = (window as unknown as App).app;
        BiometricModule.isSensorAvailable = async () => 'TouchID';
        BiometricModule.authenticate = async (reason) => {
          reasons.push(reason);
          if (!isRecognised) throw new Error('Another finger');
          return 'TouchID';
        };
      },
      [isRecognised, reasons] as const,
    );
  await pretend(false);
  await leaveAndReturn(page);
  await page.getByRole('button', { name: 'Biometrics' }).tap();
  await page.getByText('Invalid authentication for TouchID/FaceID').waitFor();
  await page.getByText('OK', { exact: true }).tap();
  await page.keyboard.type(passcode);
  await opened(page);

  await pretend(true);
  await leaveAndReturn(page);
  await expect.poll(() => reasons.jsonValue()).toEqual(['Unlock', 'Unlock', 'Unlock']);
  await opened(page);
});
