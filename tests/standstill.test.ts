/**
 * From the slide to the signature, the ledger must get what the screen shows, whatever people press and whatever
 * arrives late.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { HexEncoding } from '#/base/strings';
import { accounts, type KnownAccount } from '../sandbox/fixtures/accounts';
import { addAccount } from './support/accounts';
import { openBrowser } from './support/browser';
import { openLink } from './support/from-outside';
import { serveInside } from './support/inside';
import { passcode } from './support/new-user';
import { openExchange } from './support/open-exchange';
import { pressUntil } from './support/press-until';
import { slideToAccept } from './support/sign-review';
import { drag } from './support/touch';
import { wallets } from './support/wallet';

const app = serveInside();
const open = wallets(app, openBrowser());
const { alice, bob, bank } = accounts;
const shown = (page: Page, id: string) => page.getByTestId(id).filter({ visible: true });

async function openWallet(...known: KnownAccount[]): Promise<Page> {
  const page = await open({ permissions: ['notifications'] });
  for (const account of known) await addAccount(page, account);
  const ready = () => page.evaluate(() => window.inside.AccountRepository.getSpendableAccounts().length);
  await expect.poll(ready).toBe(known.length);
  return page;
}

/**
 * Holds back all answers of the ledger until `answer` is called, and fees until `price` is called. The parameter
 * `price` is the new fee in drops. It is usually so high that a change after the slide can't be missed.
 */
async function slowDown(page: Page, price: string) {
  await page.evaluate((value) => {
    const { NetworkService } = window.inside;
    const send = NetworkService.send.bind(NetworkService);
    const waitFor = (name: string) => new Promise((resolve) => Object.assign(window, { [name]: resolve }));
    const [answers, prices] = [waitFor('answer'), waitFor('price')];
    NetworkService.send = async (...request) => {
      await answers;
      return send(...request);
    };
    NetworkService.getAvailableNetworkFee = async () => {
      await prices;
      Object.assign(window, { isPriced: true });
      return { availableFees: [{ type: 'LOW', value }], feeHooks: 0, suggested: 'LOW' };
    };
  }, price);
  return {
    answer: () =>
      page.evaluate(() => {
        // The real fees come back, because the app wouldn't sign with a fee that is too low.
        Reflect.deleteProperty(window.inside.NetworkService, 'getAvailableNetworkFee');
        Object(window).answer();
      }),
    async price() {
      await page.evaluate(() => Object(window).price());
      await expect.poll(() => page.evaluate(() => Object(window).isPriced)).toBe(true);
    },
  };
}

/** Returns everything that people can read on a screen, including the content of its fields. */
const contentOf = (page: Page, id: string) =>
  shown(page, id).evaluate((screen) => [
    screen.textContent ?? '',
    ...[...screen.querySelectorAll<HTMLInputElement>('input, textarea')].map(({ value }) => value),
  ]);

/** Presses everything on a screen and types, but doesn't leave the screen. */
async function meddle(page: Page, id: string): Promise<void> {
  const controls = shown(page, id).locator('input, textarea, [role="button"], [role="radio"], [tabindex="0"]');
  for (const control of await controls.all()) {
    const isWayOut = await control.evaluate((element) =>
      element.matches('[data-testid="close-button"], [role="banner"] *'),
    );
    if (isWayOut || !(await control.isVisible())) continue;
    await control.click({ force: true });
    await page.keyboard.type('5');
  }
}

async function sign(page: Page): Promise<void> {
  // When a key was ignored, the keys that follow quickly are ignored, too. A press with the mouse ends this.
  await shown(page, 'passcode-method').click({ position: { x: 5, y: 5 } });
  // The last digit that was typed after the slide counts as the beginning of the passcode.
  await page.keyboard.press('Backspace');
  await page.keyboard.type(passcode);
  await shown(page, 'submitting-view').or(shown(page, 'outcome-succeeded')).waitFor();
  app.ledger.node.closeLedger();
  await shown(page, 'outcome-succeeded').waitFor();
}

const lastOf = ({ address }: KnownAccount) =>
  [...app.ledger.node.ledger().transactions.values()].findLast(({ tx }) => tx.Account === address)?.tx;

/** Completes the form, slides, presses and types everywhere, and signs. Returns what the screen showed at the slide. */
async function slideAndMeddle(
  page: Page,
  screen: string,
  slide: () => Promise<void>,
  complete?: () => Promise<void>,
  price = '7000000',
): Promise<string> {
  const ledger = await slowDown(page, price);
  await complete?.();
  await slide();
  const accepted = await contentOf(page, screen);
  if (complete) await ledger.price();
  await meddle(page, screen);
  expect(await contentOf(page, screen)).toEqual(accepted);
  await ledger.answer();
  await shown(page, 'passcode-method').waitFor();
  expect(await contentOf(page, screen)).toEqual(accepted);
  await sign(page);
  return accepted.join('\n');
}

test('a request without an amount stays as it was at the slide', async () => {
  const page = await openWallet(alice, bob);
  const request_json = { TransactionType: 'Payment', Destination: bank.address };
  await openLink(page, app.backend.createRequest({ request_json, submit: true }).link);
  await shown(page, 'fee-picker').waitFor();
  const complete = () => shown(page, 'amount-input').fill('50');
  const text = await slideAndMeddle(page, 'review-transaction-modal', () => slideToAccept(page), complete);
  for (const part of ['50', alice.address, '0.000012 XRP']) expect(text).toContain(part);
  expect(lastOf(alice)).toMatchObject({ Amount: '50000000', Fee: '12' });
});

test('a payment whose memo has the focus stays as it was at the slide', async () => {
  const page = await openWallet(alice, bob);
  await page.evaluate(() => void window.inside.Navigator.push('app.Transaction.Payment', { amount: '50' }));
  await shown(page, 'next-button').click();
  await shown(page, 'destination-input').fill(bob.address);
  await page.locator('[aria-current="true"]').filter({ hasText: bob.address }).waitFor();
  await shown(page, 'next-button').click();
  await shown(page, 'fee-picker').waitFor();

  const slide = async () => {
    const thumb = shown(page, 'slide-to-send');
    await expect.poll(async () => (await thumb.boundingBox())?.x).toBeLessThan(50);
    const { x = 0, y = 0, width = 0, height = 0 } = (await thumb.boundingBox()) ?? {};
    const start = { x: x + width / 2, y: y + height / 2 };
    await drag(page, start, { x: 370, y: start.y });
  };
  await shown(page, 'memo-input').click();
  await page.keyboard.type('Customer 77');
  await slide();
  // The question about the memo comes first, and only once.
  await page.getByRole('button', { name: 'Dismiss' }).click();
  await shown(page, 'passcode-method').waitFor();
  await shown(page, 'cancel-button').click();
  await shown(page, 'summary-destination').click();
  await shown(page, 'slide-to-send').waitFor();
  expect(await page.getByRole('button', { name: 'Dismiss' }).count()).toBe(0);

  const complete = () => shown(page, 'memo-input').fill('Customer 78');
  // The slide takes the focus from the field again.
  const slideAndDismiss = async () => {
    await slide();
    await page.getByRole('button', { name: 'Dismiss' }).click();
  };
  // The app asks for the fee once more after the slide. If the fee were another one, people would have to slide again.
  const text = await slideAndMeddle(page, 'send-summary', slideAndDismiss, complete, '12');
  for (const part of ['50', 'Customer 78', '0.000012 XRP']) expect(text).toContain(part);
  expect(lastOf(alice)).toMatchObject({ Destination: bob.address, Amount: '50000000', Fee: '12' });
  expect(JSON.stringify(lastOf(alice)?.Memos)).toContain(HexEncoding.toHex('Customer 78').toUpperCase());
});

test('a swap stays as it was at the slide', async () => {
  const page = await openWallet(alice);
  await openExchange(page);
  await shown(page, 'amount-input').fill('10');
  const question = page.getByRole('button', { name: "Yes, I'm sure" });
  await pressUntil(shown(page, 'exchange-button'), question);
  const [offered = '', amount] = await contentOf(page, 'exchange-screen');
  await question.click();
  await page.getByRole('button', { name: 'I accept, exchange' }).click();
  await shown(page, 'fee-picker').waitFor();
  const text = await slideAndMeddle(page, 'review-transaction-modal', () => slideToAccept(page));
  expect(text).toContain('10 XRP');
  expect(lastOf(alice)).toMatchObject({ TransactionType: 'OfferCreate', TakerGets: '10000000', Fee: '12' });
  await shown(page, 'outcome-button').click();
  await page.getByText('successfully exchanged 10 XRP').waitFor();
  // The button gets its label back a moment later. Only the spendable amount, which stands before "All", has changed.
  const [, terms = ''] = offered.split('All');
  await expect.poll(() => contentOf(page, 'exchange-screen')).toEqual([expect.stringContaining(terms), amount]);
});
