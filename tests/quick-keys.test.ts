/**
 * Passcodes that people type before the app asks for them.
 */
import type { Page } from 'playwright-core';
import { test } from 'vitest';
import { lull } from '#/platform/navigation/unread';
import { accounts } from '../sandbox/fixtures/accounts';
import { addAccount } from './support/accounts';
import { openBrowser } from './support/browser';
import { lockApp, openLink } from './support/from-outside';
import { holdAnswer } from './support/hold-answer';
import { serveInside } from './support/inside';
import { passcode } from './support/new-user';
import { slideToAccept } from './support/sign-review';
import { wallets } from './support/wallet';

const app = serveInside();
const open = wallets(app, openBrowser());
const { alice, shop, suspect } = accounts;

/**
 * Hidden elements don't count. Waiting for `detached` therefore ends when no visible element has
 * the id, even if a hidden one stays in the page.
 */
const shown = (page: Page, id: string) => page.getByTestId(id).filter({ visible: true });

async function openWallet(hasTouch = false): Promise<Page> {
  const page = await open({ permissions: ['notifications'], hasTouch });
  await addAccount(page, alice);
  return page;
}

async function openReview(page: Page, Destination: string): Promise<void> {
  // The amount is in drops, which are millionths of an XRP, so this asks for 1.25 XRP.
  const request_json = { TransactionType: 'Payment', Destination, Amount: '1250000' };
  await openLink(page, app.backend.createRequest({ request_json }).link);
  await shown(page, 'fee-picker').waitFor();
}

/**
 * A disabled button doesn't match, so the key press waits until the review can be accepted.
 */
const pressAccept = (page: Page) => page.getByRole('button', { name: 'Accept', disabled: false }).press('Enter');

test.each([
  ['the return key', false, pressAccept],
  ['a slide', true, slideToAccept],
])('after %s, people can type the passcode before its keypad appears', async (_, hasTouch, accept) => {
  const page = await openWallet(hasTouch);
  await openReview(page, shop.address);
  const answer = holdAnswer(page, app, 'account_info');
  await accept(page);
  // From here on, the app waits for the ledger's answer, so the digits below are typed before the
  // keypad is there.
  await answer.asked;
  // The 0 is a wrong fifth digit, and Backspace takes it back. If only one of these two keys got
  // through, the last two digits below wouldn't complete the passcode.
  await page.keyboard.type(`${passcode.slice(0, 4)}0`);
  await page.keyboard.press('Backspace');
  await answer.letGo();
  await shown(page, 'passcode-method').waitFor();
  await page.keyboard.type(passcode.slice(4));
  // The submission may be over before this line looks for it, so its outcome counts too.
  await shown(page, 'submitting-view').or(shown(page, 'outcome-succeeded')).waitFor();
});

test('while a payment is checked, screen readers say no digits, and the focus returns if no question follows', async () => {
  const page = await openWallet();
  await shown(page, 'send-button').click();
  await shown(page, 'amount-input').fill('5');
  await shown(page, 'next-button').click();
  await shown(page, 'destination-input').fill(shop.address);
  await page.locator('[data-testid^="recipient-"][aria-current="true"]').waitFor();
  await shown(page, 'next-button').click();
  await shown(page, 'fee-picker').waitFor();
  // A handle leaves `held` in the page, because its function can't be copied into the test.
  const failure = await page.evaluateHandle(() => {
    // `tell` does nothing until the service is asked. If it were called earlier, the promise would
    // never end.
    const held = { tell: () => {} };
    window.inside.ResolverService.getAccountAdvisoryInfo = () =>
      new Promise((_, reject) => {
        held.tell = () => reject(new Error('No answer'));
      });
    return held;
  });
  const send = page.getByRole('button', { name: 'Send', exact: true, disabled: false });
  await send.press('Enter');
  // In a password field, screen readers only say that a character was typed.
  await page.locator('input[type="password"]:focus').waitFor({ state: 'attached' });
  await failure.evaluate((held) => held.tell());
  await send.and(page.locator(':focus')).waitFor();
});

/** Holds back the next check of a passcode. */
const holdCheck = (page: Page) =>
  page.evaluateHandle(() => {
    const { CoreRepository } = window.inside;
    const { checkPasscode } = CoreRepository;
    const held = { letGo: () => {} };
    // A promise runs its function at once, so `letGo` is already the real one when the handle is
    // returned.
    const end = new Promise<void>((resolve) => {
      held.letGo = resolve;
    });
    CoreRepository.checkPasscode = async (digits) => {
      // The real method must be back before the call below. Otherwise that call would end up here
      // again, without end, and later checks would be held too.
      CoreRepository.checkPasscode = checkPasscode;
      await end;
      return CoreRepository.checkPasscode(digits);
    };
    return held;
  });

test('digits that are typed while a passcode is being checked are the beginning of the next one', async () => {
  const page = await openWallet();
  await lockApp(page);
  await shown(page, 'lock-overlay').waitFor();
  const wrong = await holdCheck(page);
  // The first six digits start the check that is held. The other four are typed during it and must
  // outlast the wrong answer, so the lock then shows 4 of 6.
  await page.keyboard.type(`111111${passcode.slice(0, 4)}`);
  await wrong.evaluate((held) => held.letGo());
  await page.getByText('4 / 6').waitFor({ state: 'attached' });
  await page.keyboard.type(passcode.slice(4));
  await shown(page, 'lock-overlay').waitFor({ state: 'detached' });

  await page.evaluate(() => window.inside.Navigator.push('app.Settings.Security.ChangePasscode'));
  await page.getByText('Enter your old passcode').waitFor();
  const right = await holdCheck(page);
  // The six digits answer the question for the old passcode. The three after them must count for
  // the new one, which then shows 3 of 6.
  await page.keyboard.type(`${passcode}918`);
  await right.evaluate((held) => held.letGo());
  await page.getByText('Enter your new passcode').waitFor();
  await page.getByText('3 / 6').waitFor({ state: 'attached' });
});

test('digits that are typed after a slide get into no other question, and not into the lock', async () => {
  const page = await openWallet();
  await openReview(page, suspect.address);
  const begin = async () => {
    const answer = holdAnswer(page, app, 'account_info');
    await pressAccept(page);
    await answer.asked;
    // Three digits are too few to complete a passcode, so a question that took them would show
    // them in its meter.
    await page.keyboard.type('739');
    return answer;
  };
  const isEmpty = () => page.locator('[role="meter"][aria-valuenow="0"]').waitFor();

  const first = await begin();
  await lockApp(page);
  await isEmpty();
  // For this time, the lock takes digits for the rest of those before. Nobody comes back to a locked phone so fast.
  await page.waitForTimeout(lull + 10);
  // If the lock had kept the three digits from before, it would be full after three of these and
  // check a wrong passcode.
  await page.keyboard.type(passcode);
  await shown(page, 'lock-overlay').waitFor({ state: 'detached' });
  await first.letGo();

  const second = await begin();
  // For this recipient, a question about the risk comes between the slide and the passcode. The
  // keypad after it must start empty.
  await second.letGo();
  await page.getByText('flagged as high risk').waitFor();
  await page.getByRole('button', { name: 'Continue' }).click();
  await isEmpty();
});
