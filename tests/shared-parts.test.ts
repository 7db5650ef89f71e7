/**
 * The parts that many screens share: pickers, cards and questions. They must work on every screen.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import type { FeeLevels } from '#/ledger/network/network-fee';
import type { parts } from './pages/shared-parts';
import { openBrowser } from './support/browser';
import { serveInside } from './support/inside';
import { passcode } from './support/new-user';
import { pressUntil } from './support/press-until';
import { wallets } from './support/wallet';

/**
 * Gives a type to the global that the callbacks of `page.evaluate` use in the browser. It rests on
 * a type-only import, so the code of the page isn't loaded into the process that runs the tests.
 */
declare global {
  interface Window {
    parts: typeof parts;
  }
}

const app = serveInside('shared-parts.tsx');
/**
 * The steps of this preparation depend on their order. The start button shows that the page is up,
 * and each call is awaited before the next one begins.
 */
const open = wallets(app, openBrowser(), async (page) => {
  await page.getByTestId('start-button').waitFor();
  await page.evaluate(async () => {
    await window.parts.makeWallet();
    await window.parts.register();
    // The last test may come later than the minute after which the app locks itself.
    await window.parts.CoreRepository.saveSettings({ minutesAutoLock: 60 });
  });
});

const savings = 'rPEPPER7kfTD9w2To4CQk6UCfuHM9c6GDY';

/**
 * Without a name this shows no part, and the test brings up what it needs by itself. The test of
 * the fees relies on that, because it has to replace a method before its part appears.
 */
async function openWallet(shown?: string): Promise<Page> {
  const page = await open();
  if (shown) await page.evaluate((name) => window.parts.show(name), shown);
  return page;
}

/**
 * Presses a button of a question, and waits until the question is gone. Only then do keys reach the screen beneath it.
 */
async function press(page: Page, name: string): Promise<void> {
  // The exact name keeps a short one, such as "OK", from matching a longer name that contains it.
  const button = page.getByRole('button', { name, exact: true });
  await button.tap();
  await button.waitFor({ state: 'detached' });
}

test('a picker can be opened again, however it was closed', async () => {
  const page = await openWallet('Accounts');
  const picker = page.getByTestId('account-picker');
  const list = page.getByTestId('select-account-overlay');
  // The choice of an account has to come last, because the line after the loop expects the savings
  // account in the picker. Each earlier way of closing is followed by another opening, which would
  // fail if the picker still thought that its list was open.
  for (const close of [
    () => press(page, 'Cancel'),
    () => page.keyboard.press('Escape'),
    () => page.evaluate(() => window.parts.Navigator.dismissTopOverlay()),
    () => list.getByTestId(`account-${savings}`).tap(),
  ]) {
    await pressUntil(picker, list);
    await close();
    // Without this wait, the next round could take the list that is still closing for a new one.
    await list.waitFor({ state: 'detached' });
  }
  await picker.getByText(savings).waitFor();
});

test('a card shows the name of each new address', async () => {
  const page = await openWallet('Accounts');
  await page.getByText('Maya').tap();
  const card = page.getByTestId('recipient-rHb9CJAWyB4rj91VRWn96DkukG4bwdtyTh');
  await card.getByText('Everyday').waitFor();
  // A tag of 0 is a real tag, so it must be shown and not be treated like a missing one.
  await card.getByText('Destination tag: 0').waitFor();
  // This count is taken once, without waiting, so it has to follow the waits for the new name and
  // tag.
  expect(await page.getByText('Maya').count()).toBe(0);
});

test('a question takes the newest answer that has come, and is repeated by itself after a failure', async () => {
  const page = await openWallet('Question');
  const read = (text: string) => page.getByText(text, { exact: true }).waitFor();
  // The count includes every attempt so far, answered or not. Attempts are numbered from 0, so
  // after `asked(4)` the newest one is attempt 3.
  const asked = (count: number) => expect.poll(() => page.evaluate(() => window.parts.attempts.length)).toBe(count);
  const answer = (attempt: number, text: string) =>
    page.evaluate(([index, told]) => window.parts.attempts[index]?.answer(told), [attempt, text] as const);
  const fail = (attempt: number) => page.evaluate((index) => window.parts.attempts[index]?.fail(), attempt);

  await asked(1);
  await fail(0);
  await read('Who? nobody, failed');
  // The node returns twice, but the second attempt isn't answered yet.
  for (const _ of ['a return', 'another']) {
    // The listener is added before the reconnection starts, or a quick connection could be missed.
    // The promise is returned so that `evaluate` ends only when the network is back.
    await page.evaluate(() => {
      const { NetworkService } = window.parts;
      const isBack = new Promise<void>((resolve) => void NetworkService.once('connect', () => resolve()));
      NetworkService.reconnect();
      return isBack;
    });
  }
  // Two returns bring one new attempt, because attempt 1 is still open at the second return. If
  // that return asked again, the two loads below would take the count to 5 and not to 4.
  await asked(2);
  await read('Who? nobody, failed');
  // Both loads start in one go, before either has an answer, and become attempts 2 and 3. `void`
  // keeps their results from being handed back to the test.
  await page.evaluate(() => void [window.parts.load(), window.parts.load()]);
  await asked(4);
  // Attempt 1 is older than the two open ones, but no newer answer has come yet, so it is shown.
  await answer(1, 'Ann');
  await read('Who? Ann, complete');
  await answer(3, 'Bob');
  await read('Who? Bob, complete');
  // Attempt 2 is answered after attempt 3, which is newer. Its late answer must not replace Bob.
  await answer(2, 'Cid');
  await read('Who? Bob, complete');

  // Attempt 4 still asks the old question, and the change of the question makes attempt 5. Dora
  // answers the old question, so her name must not appear under the new one, which goes on
  // loading.
  await page.evaluate(() => {
    void window.parts.load();
    window.parts.setQuestion('Where?');
  });
  await asked(6);
  await answer(4, 'Dora');
  await read('Where? nobody, loading');
  await answer(5, 'here');
  await read('Where? here, complete');
});

test('the shown network is the one in use, even after quick changes', async () => {
  const page = await openWallet('Accounts');
  // Only visible elements count here, so a name in a hidden part of the page can't change the
  // result.
  const shown = (name: string) => page.getByText(name, { exact: true }).filter({ visible: true });
  await page.getByTestId('network-switch-button').filter({ visible: true, hasText: 'XRPL' }).tap();
  // The name is in the switch between the two main networks, and in the button beside it.
  await expect.poll(() => shown('XAHAU').count()).toBe(2);
  await page.evaluate(() => window.parts.switchTwice());
  // The wait for the final network comes first. The old name must then go from both places, which
  // may take a moment longer, so its count is polled.
  await shown('XRPL Testnet').first().waitFor();
  await expect.poll(() => shown('XAHAU').count()).toBe(0);
});

test('the chosen fee level stays when the transaction changes, and only the newest price is used', async () => {
  const page = await openWallet();
  await page.evaluate(() => {
    // The high fee is twice the low one, so the told text reveals both the level and the price it
    // came from: a price of 10 gives LOW 10 or HIGH 20.
    const levels = (low: number): FeeLevels => ({
      availableFees: [
        { type: 'LOW', value: `${low}` },
        { type: 'HIGH', value: `${2 * low}` },
      ],
      feeHooks: 0,
      suggested: 'LOW',
    });
    // Holds a function for each amount that has been asked about. The object is put on `window`,
    // so later calls of `evaluate` can release a price at the moment the test chooses.
    const answers: Record<string, () => void> = {};
    // Both controls on the page ask for the price, but not at the same moment.
    const prices: Record<string, Promise<FeeLevels>> = {};
    Object.assign(window, { answers });
    // Replaced before the part is shown, so that even its first question for a price comes here.
    window.parts.NetworkService.getAvailableNetworkFee = (transaction) => {
      const { Amount } = transaction as { Amount: string };
      // The first question for an amount makes the promise, and later ones share it. A second
      // promise would overwrite the function in `answers`, and whoever asked first would wait
      // forever.
      prices[Amount] ??= new Promise((resolve) => {
        answers[Amount] = () => resolve(levels(Number(Amount)));
      });
      return prices[Amount];
    };
    return window.parts.show('Fees');
  });
  // Polls until the page has asked for this amount, and releases the price in the same step.
  // Calling the function again would do no harm, as a promise settles only once.
  const answer = (amount: string) =>
    expect
      .poll(() =>
        page.evaluate((name) => {
          const { answers } = window as unknown as { answers: Record<string, () => void> };
          answers[name]?.();
          return name in answers;
        }, amount),
      )
      .toBe(true);
  const change = (amount: string) => page.evaluate((value) => window.parts.setAmount(value), amount);

  await answer('10');
  await page.getByText('Told: LOW 10 + 0').waitFor();
  await page.getByTestId('fee-picker').tap();
  await page.getByTestId('fee-HIGH').tap();
  await press(page, 'Apply');
  await page.getByText('Told: HIGH 20 + 0').waitFor();

  await change('30');
  // Waits until the price for 30 has been asked for, but leaves it open. It has to be under way
  // before the amount becomes 40, so that its answer can come too late.
  await expect.poll(() => page.evaluate(() => '30' in (window as unknown as { answers: object }).answers)).toBe(true);
  await change('40');
  await answer('40');
  await page.getByText('Told: HIGH 80 + 0').waitFor();
  // The price for 30 comes after the one for 40. If it were used, the high fee would fall from 80
  // to 60.
  await answer('30');
  // The fee of 80 is in drops, of which a million make 1 XRP, so the picker shows 0.00008 XRP.
  await page.getByText('0.00008 XRP').waitFor();
  expect(await page.getByText('Told: HIGH 80 + 0').count()).toBe(1);
});

test('an accepted row of secret numbers is reported only once', async () => {
  const page = await openWallet('Keypad');
  // A refused row can be corrected.
  await page.keyboard.type('212345');
  await page.keyboard.press('Backspace');
  await page.keyboard.type('6');
  await page.getByText('Rows: 212345,212346').tap();
  await page.keyboard.type('112345');
  // The row 112345 was reported with its sixth digit. If these keys could still edit it, 112346
  // would be reported too, and the exact text below would not be found.
  await page.keyboard.press('Backspace');
  await page.keyboard.type('67');
  await page.getByText('Rows: 212345,212346,112345', { exact: true }).tap();
  await page.keyboard.type('198765');
  await page.getByText('Rows: 212345,212346,112345,198765', { exact: true }).waitFor();
});

test('the question for the passcode gives one answer, and an error of its caller is not a wrong passcode', async () => {
  const page = await openWallet();
  const ask = () =>
    page.evaluate(() => {
      // Each question gets a new array, so an answer to an earlier question can't be mistaken for
      // one to this question.
      const answers: string[] = [];
      Object.assign(window, { answers });
      window.parts.Navigator.showOverlay('overlay.Auth', {
        purpose: 'Developer mode',
        onSuccess: async () => {
          answers.push('success');
          // Only the first success fails. The same question can then be answered again, which
          // gives the second success expected below.
          if (answers.length === 1) throw new Error('The disk is full');
        },
        onDismissed: () => void answers.push('dismissed'),
      });
    });
  const answers = () => page.evaluate(() => (window as unknown as { answers: string[] }).answers);
  const overlay = page.getByTestId('auth-overlay');

  await ask();
  await overlay.waitFor();
  await page.keyboard.type('000000');
  await page.getByText('Error: Invalid passcode').waitFor();
  await press(page, 'OK');
  await page.keyboard.type(passcode);
  await page.getByText('Error: The disk is full').waitFor();
  // The right passcode was typed last, and the error came from the caller. It must not leave a
  // failed attempt behind, although 000000 was refused before.
  expect(await page.evaluate(() => window.parts.CoreRepository.getSettings().passcodeFailedAttempts)).toBe(0);
  await press(page, 'OK');
  await page.keyboard.type(passcode);
  await overlay.waitFor({ state: 'detached' });
  await expect.poll(answers).toEqual(['success', 'success']);

  // Whichever way the question is left, its caller must hear of it exactly once. A way that
  // reported nothing would leave the caller waiting.
  for (const leave of [
    () => page.keyboard.press('Escape'),
    () => press(page, 'Cancel'),
    // A link that needs the screen closes the question like this.
    () => page.evaluate(() => window.parts.Navigator.dismissTopOverlay()),
  ]) {
    await ask();
    await overlay.waitFor();
    await leave();
    await overlay.waitFor({ state: 'detached' });
    await expect.poll(answers).toEqual(['dismissed']);
  }
});

test("an account's own password opens its vault, exactly as it was typed", async () => {
  const page = await openWallet();
  // Not awaited here, because the promise brings the password, which is typed only further down.
  const key = page.evaluate(
    (address) => window.parts.askForAccountKey(window.parts.accountOf(address), 'Back up'),
    savings,
  );
  const field = page.getByTestId('passphrase-input');
  // The space at the end makes this a different password. If the app trimmed the text, the vault
  // would open and there would be no "Try again".
  await field.fill('a long password ');
  await page.getByTestId('authenticate-button').tap();
  await press(page, 'Try again');
  await field.fill('a long password');
  // The app ignores a press within half a second of the last one, so one press may not be enough.
  const button = page.getByTestId('authenticate-button');
  // A tap can fail because the button has already gone, so its error is ignored and only the field
  // decides whether to go on. The short timeout keeps one tap from using up the time of the poll.
  const pressAndLook = async () => {
    await button.tap({ timeout: 1000 }).catch(() => undefined);
    return field.isVisible();
  };
  await expect.poll(pressAndLook, { interval: 600 }).toBe(false);
  expect(await key).toBe('a long password');
  // A field can be invisible and still be part of the page, so the content is read only after it
  // has been removed.
  await field.waitFor({ state: 'detached' });
  // When people save the page, the password must not be in it.
  expect(await page.content()).not.toContain('a long password');
});

test("critical work can't be interrupted, and its caller learns of an error after the overlay has closed", async () => {
  const page = await openWallet();
  await page.evaluate(() => {
    const title = 'Encrypting...';
    const isShown = () => document.body.textContent?.includes(title);
    // Notes whether the title is still on the page at the very moment of the call. The expected
    // `false` therefore proves that the overlay had gone before the caller heard of the error.
    const onError = (reason: unknown) => Object.assign(window, { heard: [String(reason), isShown()] });
    // This throws at once and returns no rejected promise, and such an error must reach `onError`
    // too.
    const task = () => {
      throw new Error('No key');
    };
    window.parts.Navigator.showOverlay('overlay.CriticalProcessing', { title, task, onError });
  });
  await page.getByText('Encrypting...').waitFor();
  await page.keyboard.press('Escape');
  expect(await page.getByText('Encrypting...').count()).toBe(1);
  await expect
    .poll(() => page.evaluate(() => (window as unknown as { heard?: unknown }).heard))
    .toEqual(['Error: No key', false]);
});
