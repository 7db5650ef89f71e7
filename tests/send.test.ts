/**
 * Payments from the Send screen. Each test checks them in the ledger: who got how much, and with which tag.
 *
 * Only the slide is done with a finger. Everything else is done with the mouse, because the first touch after a slide
 * only stops the movement that the finger has started.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { HexEncoding } from '#/base/strings';
import { AccountLib } from '#/ledger/account';
import { accounts, type KnownAccount } from '../sandbox/fixtures/accounts';
import { addAccount } from './support/accounts';
import { openBrowser, type PageOptions } from './support/browser';
import { leaveAndReturn, lockApp, openLink } from './support/from-outside';
import { serveInside } from './support/inside';
import { passcode } from './support/new-user';
import { pressUntil } from './support/press-until';
import { setForTest } from './support/set-for-test';
import { afterEachLedger, awaitUnconfirmed, passTimeUntil, slideToAccept } from './support/sign-review';
import { awaitToast } from './support/toast';
import { drag } from './support/touch';
import { wallets } from './support/wallet';

const app = serveInside();
const open = wallets(app, openBrowser());
const { alice, bob, bank, mint, shop, exchange } = accounts;

const shown = (page: Page, id: string) => page.getByTestId(id).filter({ visible: true });
/**
 * The name must match in full and in case: 'OK' and 'Ok' are different buttons in these tests.
 */
const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click();

const openWallet = (...known: KnownAccount[]) =>
  openWith({ permissions: ['notifications', 'clipboard-read', 'clipboard-write'] }, ...known);

/**
 * Adds the accounts in the given order and waits until the wallet can pay from as many as were
 * given. So they must all be different and able to pay, or the wait runs out.
 */
async function openWith(options: PageOptions, ...known: KnownAccount[]): Promise<Page> {
  const page = await open(options);
  for (const account of known) await addAccount(page, account);
  // The Send screen closes if no account can pay.
  const ready = () => page.evaluate(() => window.inside.AccountRepository.getSpendableAccounts().length);
  await expect.poll(ready).toBe(known.length);
  return page;
}

/**
 * `props` are what another screen would hand over, such as `amount` or `scanResult`. They are
 * copied into the page, so they can't hold functions.
 */
async function openSend(page: Page, props = {}): Promise<void> {
  await page.evaluate((given) => window.inside.Navigator.push('app.Transaction.Payment', given), props);
  await shown(page, 'amount-input').waitFor();
}

/**
 * Replaces the whole text of the field, so a second call corrects the first instead of adding to
 * it.
 */
const type = (page: Page, id: string, text: string) => shown(page, id).fill(text);
const next = (page: Page) => shown(page, 'next-button').click();
const chosen = (page: Page) => page.locator('[data-testid^="recipient-"][aria-current="true"]');

/** The card can only be pressed once the wallet knows the account's tokens. */
async function chooseToken(page: Page, { address }: KnownAccount, token: string): Promise<void> {
  await shown(page, 'currency-picker').and(page.getByRole('button')).click();
  await page.locator(`[data-testid*="${address}.${token}"][role="radio"]`).click();
}

/**
 * `query` is added to the typed address, as in '?dt=5' for a tag. The wait is needed because the
 * next step works with the selected recipient, and the selection may come some time after the
 * typing.
 */
async function choose(page: Page, { address }: KnownAccount, query = ''): Promise<void> {
  await type(page, 'destination-input', address + query);
  await chosen(page).filter({ hasText: address }).waitFor();
}

/** Fills in a payment of 5 XRP, and opens its summary unless there is a warning. */
async function offerFive(page: Page, payee: KnownAccount): Promise<void> {
  // For an account that requires a tag, such as `exchange`, these steps end at the question for
  // the tag instead of the summary.
  await openSend(page);
  await type(page, 'amount-input', '5');
  await next(page);
  await choose(page, payee);
  await next(page);
}

async function slide(page: Page): Promise<void> {
  await shown(page, 'fee-picker').waitFor();
  const thumb = shown(page, 'slide-to-send');
  await thumb.scrollIntoViewIfNeeded();
  // After a slide, the thumb takes a moment to return.
  await expect.poll(async () => (await thumb.boundingBox())?.x).toBeLessThan(50);
  // Measures again now that the thumb is back on the left, because the finger must land on its
  // centre. The drag keeps the same y, so the movement is purely horizontal.
  const box = await thumb.boundingBox();
  if (!box) throw new Error('There is no slide.');
  const start = { x: box.x + box.width / 2, y: box.y + box.height / 2 };
  await drag(page, start, { x: 370, y: start.y });
}

/**
 * The passcode goes to whatever has the focus, so its screen must be open first. The result may
 * already be there when the wait begins, so either of the two views ends it.
 */
async function sign(page: Page): Promise<void> {
  await shown(page, 'passcode-method').waitFor();
  await page.keyboard.type(passcode);
  await shown(page, 'submitting-view').or(shown(page, 'outcome-succeeded')).waitFor();
}

async function lockAndUnlock(page: Page): Promise<void> {
  await lockApp(page);
  await shown(page, 'lock-overlay').waitFor();
  await page.keyboard.type(passcode);
  await shown(page, 'lock-overlay').waitFor({ state: 'detached' });
}

/** Simulates the keyboard of a phone for a field. `height` is in pixels. */
const showKeyboard = (page: Page, id: string, height: number) =>
  shown(page, id).evaluate((field, height) => {
    const { virtualKeyboard } = navigator as unknown as { virtualKeyboard: EventTarget };
    // Hides the browser's own read-only value on this one object. It must stay configurable,
    // because a second call in the same page, such as one with height 0 to close the keyboard,
    // defines the property again and would otherwise throw.
    Object.defineProperty(virtualKeyboard, 'boundingRect', { value: { height }, configurable: true });
    // The field gets the focus before the event, so that whoever handles the event finds the field
    // that the keyboard belongs to. Changing the size alone tells the page nothing.
    field.focus();
    virtualKeyboard.dispatchEvent(new Event('geometrychange'));
  }, height);

/**
 * Presses only after the exact tag is on the screen, so a wrong tag makes the test fail here and
 * not after the payment.
 */
async function confirmTag(page: Page, tag: string): Promise<void> {
  await shown(page, 'destination-tag').getByText(tag, { exact: true }).waitFor();
  await shown(page, 'confirm-tag-button').click();
}

/**
 * Waits for the result, and returns its details. A ledger that closes by itself would take longer than a test should
 * wait.
 */
async function finish(page: Page): Promise<string> {
  // The ledger may close only once the payment is on its way. If it closed earlier, the payment
  // would miss it and have to wait for the next one.
  await page.getByText('Verifying').or(shown(page, 'outcome-succeeded')).first().waitFor();
  app.ledger.node.closeLedger();
  await shown(page, 'outcome-succeeded').click({ position: { x: 195, y: 400 } });
  const details = await shown(page, 'sent-details').innerText();
  await shown(page, 'outcome-button').click();
  await shown(page, 'tab-Home').waitFor();
  return details;
}

const paymentsOf = ({ address }: KnownAccount) =>
  [...app.ledger.node.ledger().transactions.values()].filter(
    ({ tx }) => tx.Account === address && tx.TransactionType === 'Payment',
  );

/** Returns a function that lists the payments of the account since this call. */
function watchPayments(payer: KnownAccount) {
  // Remembers how many payments there were, and later skips that many. So this must be called
  // before anything is paid, and it relies on new payments coming last in the ledger's list.
  const before = paymentsOf(payer).length;
  return () => paymentsOf(payer).slice(before);
}

test('after people change the recipient, the one in the summary is paid', async () => {
  const payments = watchPayments(alice);
  const page = await openWallet(alice, bob);
  const contact = { id: '1', address: exchange.address, name: 'My exchange', destinationTag: '7' };
  await page.evaluate((record) => window.inside.ContactRepository.add(record), contact);
  // Two contacts share one address and differ in name and tag, so the address alone doesn't tell
  // which tag belongs to the payment.
  const another = { ...contact, id: '2', name: 'Her account', destinationTag: '9' };
  await page.evaluate((record) => window.inside.ContactRepository.add(record), another);
  // A gate for the route below: its requests wait for `late` until the test calls `answer`. The
  // executor of a promise runs at once, so `answer` already opens the gate when the route is set
  // up.
  let answer = () => {};
  const late = new Promise<void>((resolve) => {
    answer = resolve;
  });
  await page.route(`**/account-info/${shop.address}`, async (route) => {
    await late;
    await route.continue();
  });

  // People scan a code and then tap somebody else. Only after that, the name of the code's owner arrives.
  await openSend(page, { scanResult: { to: shop.address } });
  await type(page, 'amount-input', '8.2');
  // The return key of a phone only closes its keyboard.
  await shown(page, 'amount-input').press('Enter');
  await expect.poll(() => page.evaluate(() => document.activeElement?.matches('input'))).toBe(false);
  expect(await shown(page, 'amount-input').isVisible()).toBe(true);
  await next(page);
  await chosen(page).filter({ hasText: shop.address }).waitFor();
  await press(page, 'Clear search');
  await shown(page, `recipient-${bob.address}`).click();
  // The wait must begin before the gate opens, or the response could pass unseen and the wait
  // would run out.
  const named = page.waitForResponse(`**/account-info/${shop.address}`);
  answer();
  await named;
  // Redraws all screens, as after a change of the theme or language.
  await page.evaluate(() => window.inside.Navigator.reRender());
  // The late name belongs to the shop, and neither it nor the redraw may take the selection away
  // from Bob.
  expect(await chosen(page).innerText()).toContain(bob.address);

  await type(page, 'destination-input', 'my exch');
  // No recipient is selected right after the text was typed, so one press may not be enough.
  await pressUntil(shown(page, 'next-button'), shown(page, 'summary-destination'));
  await expect.poll(() => shown(page, 'summary-destination').innerText()).toContain(`My exchange\n${exchange.address}`);
  await slide(page);
  // If people don't answer, they can continue with the form.
  const question = shown(page, 'confirm-destination-tag-overlay');
  await question.waitFor();
  await page.keyboard.press('Escape');
  await question.waitFor({ state: 'detached' });
  await slide(page);
  await confirmTag(page, '7');
  await shown(page, 'passcode-method').waitFor();
  // Cancelling at the passcode leads back to the summary, where the tag that was just confirmed
  // can still be changed. The new tag then needs its own confirmation.
  await shown(page, 'cancel-button').click();

  await shown(page, 'edit-tag-button').click();
  await shown(page, 'destination-tag-input').click();
  await showKeyboard(page, 'destination-tag-input', 300);
  await type(page, 'destination-tag-input', '8');
  const apply = shown(page, 'apply-tag-button');
  // The screen is 844 high and the keyboard 300, so the keyboard begins at 544. The top of the
  // button must be above 494, which leaves 50 for the button itself.
  await expect.poll(async () => (await apply.boundingBox())?.y).toBeLessThan(844 - 300 - 50);
  await apply.click();
  await showKeyboard(page, 'memo-input', 0);
  // Leaving the memo field with this text brings a question. The next steps go through three
  // answers to it; after the last one, leaving the field must bring no question any more.
  await type(page, 'memo-input', 'Rent?');
  await shown(page, 'memo-input').blur();
  await press(page, 'Dismiss (continue)');
  // The field has the focus again. If people leave it now, the question doesn't come again.
  await shown(page, 'fee-picker').click();
  await press(page, 'Apply');
  await type(page, 'memo-input', 'Rent');
  await shown(page, 'memo-input').blur();
  await press(page, "Don't remind me again");

  // People may paste a secret into the memo by mistake.
  await type(page, 'memo-input', `Rent ${alice.seed}`);
  await shown(page, 'memo-input').blur();
  await slide(page);
  await page.getByText('Never share your secret numbers').waitFor();
  await press(page, 'Cancel');
  // The secret in the memo stops the payment before the tag is asked for, so the two questions
  // never stand on top of each other here.
  expect(await shown(page, 'confirm-destination-tag-overlay').count()).toBe(0);
  await type(page, 'memo-input', 'Rent');
  await slide(page);
  await confirmTag(page, '8');
  await sign(page);
  await finish(page);

  expect(payments()).toHaveLength(1);
  const { Memos, ...paid } = payments()[0]?.tx ?? {};
  // The tag is the typed 8 and not the contact's 7, and 8.2 XRP are 8200000 drops.
  expect(paid).toMatchObject({ Destination: exchange.address, DestinationTag: 8, Amount: '8200000', Fee: '12' });
  expect(JSON.stringify(Memos)).toContain(HexEncoding.toHex('Rent').toUpperCase());
  // Meanwhile the app has asked the backend for the service fee. The secret must not have been in that request.
  const heard = JSON.stringify(app.backend.log.map(({ body }) => body));
  // Memos do reach the backend, as this check shows. Without it, the next one would also pass if
  // no memo had been sent at all.
  expect(heard).toContain(HexEncoding.toHex('Rent').toUpperCase());
  expect(heard).not.toContain(HexEncoding.toHex(String(alice.seed)).toUpperCase());
});

test('warns before payments to dangerous or unsuitable recipients', async () => {
  const payments = watchPayments(alice);
  const page = await openWallet(alice);
  const { scam, suspect, abandoned, aloof, full } = accounts;
  const { address: nobody = '' } = AccountLib.generate.familySeed();
  // Expects a warning, answers it with the button that stops, and checks that the recipient is no
  // longer selected. The form stays at the choice of the recipient, so calls can follow each other
  // directly.
  const reject = async (recipient: KnownAccount, text: string, button: string) => {
    await choose(page, recipient);
    await next(page);
    const warning = page.getByRole('dialog').filter({ hasText: text });
    await warning.getByRole('button', { name: button }).click();
    await expect.poll(() => chosen(page).count()).toBe(0);
  };
  await offerFive(page, alice);
  await page.getByText('Source and Destination address cannot be the same!').waitFor();
  await press(page, 'OK');
  await reject(suspect, 'flagged as high risk', 'Back');
  await reject(scam, 'LOSS OF FUNDS IS PROBABLE', 'Cancel');
  await reject({ address: nobody }, '1 XRP of the 5 XRP will be used', 'Back');
  await reject(abandoned, 'Black Holed', 'Back');
  await reject(aloof, "doesn't want to receive XRP", 'Back');

  await choose(page, scam);
  await next(page);
  // This keyboard leaves less room than the question needs.
  await showKeyboard(page, 'reason-input', 450);
  // The field must end above the keyboard, and the point 20 pixels inside its lower left corner
  // must belong to the field itself. The second part fails if something lies over the field, which
  // its position alone wouldn't show.
  const isInSight = () =>
    shown(page, 'reason-input').evaluate((field) => {
      const { left, bottom } = field.getBoundingClientRect();
      return bottom < innerHeight - 450 && document.elementFromPoint(left + 20, bottom - 20) === field;
    });
  await expect.poll(isInSight).toBe(true);
  await type(page, 'reason-input', 'He is my brother');
  await press(page, 'Continue');
  await shown(page, 'summary-destination').getByText(scam.address).waitFor();
  // Exactly one entry is expected, so cancelling the same warning earlier must not have reported
  // anything.
  const told = app.backend.log.filter(({ call }) => call.includes('audit-trail'));
  expect(told.map(({ body }) => body)).toEqual([{ reason: 'He is my brother' }]);
  await press(page, 'Back');

  await openSend(page, { scanResult: { to: full.address, token: { currency: 'USD', issuer: bank.address } } });
  await type(page, 'amount-input', '5');
  await next(page);
  await chosen(page).waitFor();
  await next(page);
  await page.getByText("more than the recipient's TrustLine allows").waitFor();
  await press(page, 'Ok');
  await reject(suspect, 'flagged as high risk', 'Back');
  expect(payments()).toEqual([]);
});

test('a link with an amount brings the same warnings', async () => {
  const payments = watchPayments(alice);
  const page = await openWallet(alice);
  const { scam, suspect, abandoned, aloof, full } = accounts;
  const { address: unused = '' } = AccountLib.generate.familySeed();
  const nobody: KnownAccount = { address: unused };
  const dollars = `currency=USD&issuer=${bank.address}`;
  // Cases without a third value pay XRP. `full` needs the token, because the limit of its trust
  // line concerns USD and not XRP.
  for (const [{ address }, text, currency = ''] of [
    [suspect, 'flagged as high risk'],
    [scam, 'under investigation'],
    [abandoned, 'lack hole'],
    [aloof, 'disallow incoming XRP'],
    [exchange, 'requires a Destination Tag'],
    [nobody, 'an initial deposit of at least 1 XRP'],
    [full, "more than the recipient's TrustLine allows", dollars],
  ] as const) {
    // 0.5 XRP is less than the 1 XRP that a new account needs, so the same amount also serves the
    // case of `nobody`.
    await openLink(page, `xrpl:${address}?amount=0.5&${currency}`);
    // For a token, the only way to pay is selected already.
    if (!currency) await shown(page, 'payment-option-native').click();
    await slideToAccept(page);
    await page.getByText(text).waitFor();
    // What the ledger would refuse can't be accepted.
    await page.getByRole('button', { name: /^(Cancel|OK)$/i }).click();
    // The warning leaves the request open underneath. It must be gone before the next link
    // arrives, or the steps of the next round could act on the old one.
    await shown(page, 'review-transaction-modal').getByRole('button', { name: 'Close' }).click();
    await shown(page, 'review-transaction-modal').waitFor({ state: 'detached' });
  }
  expect(payments()).toEqual([]);
});

test('the lock, a push message and a link do not change an open payment', async () => {
  const payments = watchPayments(alice);
  const page = await openWallet(alice);
  await offerFive(page, bob);
  await lockAndUnlock(page);

  await shown(page, 'summary-destination').getByText(bob.address).waitFor();
  const request_json = { TransactionType: 'Payment', Destination: shop.address, Amount: '9000000' };
  await expect.poll(() => app.backend.push(app.backend.createRequest({ request_json }), true)).toBe(true);
  const review = shown(page, 'review-transaction-modal');
  await review.getByText('9 XRP', { exact: true }).waitFor();
  await review.getByRole('button', { name: 'Close' }).click();
  await shown(page, 'decline-button').click();
  await review.waitFor({ state: 'detached' });

  // People unlock the app while it checks the recipient once more. After that they must slide again.
  const late: (() => Promise<void>)[] = [];
  // Collects the held requests instead of answering them. The length of `late` then also tells
  // that the slide has asked about the recipient again.
  await page.route('**/account-advisory/*', (route) => void late.push(() => route.continue()));
  await slide(page);
  await expect.poll(() => late).toHaveLength(1);
  await lockAndUnlock(page);
  // The answers arrive only now, after the lock, and must not bring the old slide back to life.
  // The route is removed afterwards so that the check of the next slide isn't held too.
  for (const answer of late) await answer();
  await page.unroute('**/account-advisory/*');

  // A link that arrives before the result must wait until people have read the result.
  const link = `xrpl:${shop.address}?amount=9&network=TESTNET`;
  // The link is opened while the submit command is being handled, which is between signing and the
  // result.
  app.ledger.node.failNext({ command: 'submit', until: () => openLink(page, link) });
  await slide(page);
  await sign(page);
  await finish(page);
  // Only the payment to Bob was made: the pushed 9 XRP and the link's 9 XRP have changed nothing
  // in it. The link's question about the network is expected after the result was closed.
  expect(payments().map(({ tx }) => [tx.Destination, tx.Amount])).toEqual([[bob.address, '5000000']]);
  await page.getByText('will change your selected network').waitFor();
});

test('a payment that was left open is checked again before it is paid', async () => {
  const payments = watchPayments(alice);
  const page = await openWallet(alice);
  await openSend(page);
  await type(page, 'amount-rate-input', '100');
  // 100 USD at 0.52 USD per XRP are 192.307692 XRP, with the six decimals that XRP has.
  await expect.poll(() => shown(page, 'amount-input').inputValue()).toBe('192.307692');
  // Replaces one answer only; later requests get the usual price again. At 0.65 the worth becomes
  // 192.307692 × 0.65 = 125 USD, while the XRP amount, which is what will be paid, must stay.
  app.backend.failNext({ call: 'GET /rates/{currency}', raw: '{"XRP":0.65}' });
  await leaveAndReturn(page);
  await expect.poll(() => shown(page, 'amount-rate-input').inputValue()).toBe('125');
  expect(await shown(page, 'amount-input').inputValue()).toBe('192.307692');

  await next(page);
  await choose(page, bob);
  await next(page);
  await shown(page, 'worth').filter({ hasText: '~ 125 USD' }).waitFor();
  const priced = async (XRP: number) => {
    app.backend.failNext({ call: 'GET /rates/{currency}', raw: JSON.stringify({ XRP }) });
    await slide(page);
  };
  // People have typed 100 dollars, so they are asked about every other worth, but only once.
  for (const [price, change] of [
    [0.65, 'Amount: ~ 100 USD → ~ 125 USD'],
    [0.65, undefined],
    [0.4, 'Amount: ~ 125 USD → ~ 76.92 USD'],
  ] as const) {
    // The first round asks although 125 USD were already visible, because 100 was typed. The
    // second finds the accepted worth unchanged. The third falls to 192.307692 × 0.4 = 76.92 USD
    // and asks again.
    await priced(price);
    if (change) {
      await page.getByText(change).waitFor();
      await press(page, 'Continue');
    }
    await shown(page, 'passcode-method').waitFor();
    await shown(page, 'cancel-button').click();
  }
  await shown(page, 'worth').filter({ hasText: '~ 76.92 USD' }).waitFor();

  // Bob becomes dangerous while the summary is already open, so only a new check at the slide can
  // notice it.
  setForTest<KnownAccount>(bob, { danger: 'CONFIRMED' });
  await priced(0.4);
  await page.getByText('LOSS OF FUNDS IS PROBABLE').waitFor();
  // The lock answers nothing, so the recipient stays.
  await lockAndUnlock(page);
  await shown(page, 'summary-destination').getByText(bob.address).waitFor();
  // The app has asked for the price again.
  await shown(page, 'worth').filter({ hasText: '~ 100 USD' }).waitFor();
  // The worth at this price, 76.92 USD, was accepted before, so no question about the amount
  // stands in front of the warning.
  await priced(0.4);
  await shown(page, 'flagged-destination-overlay').getByTestId('cancel-button').click();
  await shown(page, 'destination-input').waitFor();

  await choose(page, bob);
  await next(page);
  await page.getByText('LOSS OF FUNDS IS PROBABLE').waitFor();
  await lockAndUnlock(page);
  await chosen(page).waitFor();
  expect(payments()).toEqual([]);
});

test('on a small phone, the keyboard does not cover the worth of the amount', async () => {
  const page = await openWith({ viewport: { width: 320, height: 568 } }, alice);
  for (const screen of ['app.Transaction.Payment', 'app.Transaction.Request'] as const) {
    await page.evaluate((id) => window.inside.Navigator.push(id, {}), screen);
    const worth = shown(page, 'amount-rate-input');
    await worth.waitFor();
    await showKeyboard(page, 'amount-input', 260);
    const endOfWorth = () => worth.evaluate((field) => field.getBoundingClientRect().bottom);
    // The keyboard covers everything below 568 − 260 = 308. The focus is in the amount field, but
    // the worth must stay visible as well.
    await expect.poll(endOfWorth, { message: screen }).toBeLessThan(568 - 260);
    await page.evaluate(() => window.inside.Navigator.pop());
    await worth.waitFor({ state: 'detached' });
  }
});

test('a payment closes if the account lacks its token, or if the network changes', async () => {
  const page = await openWallet(alice);
  await openSend(page, { scanResult: { to: bob.address, token: { currency: 'XYZ', issuer: bank.address } } });
  await awaitToast(page, 'The selected account does not support this token');
  await shown(page, 'send-view').waitFor({ state: 'detached' });

  await openSend(page, { amount: '1000', scanResult: { to: exchange.address, tag: 5 } });
  await next(page);
  await chosen(page).waitFor();
  await next(page);
  await slide(page);
  const question = shown(page, 'confirm-destination-tag-overlay');
  await question.waitFor();
  await page.evaluate(() => {
    const { NetworkRepository, NetworkService } = window.inside;
    const network = NetworkRepository.findOne({ key: 'TESTNET' });
    if (network) void NetworkService.switchNetwork(network);
  });
  await awaitToast(page, 'Please switch to XRP Ledger and try again');
  await question.waitFor({ state: 'detached' });
  await shown(page, 'send-view').waitFor({ state: 'detached' });
});

test('an account that is added while the payment is open can pay and be paid', async () => {
  const page = await openWallet(alice);
  await openSend(page, { amount: '5' });
  await addAccount(page, bob);
  // One press may come before the open screen knows the new account, so it is repeated until Bob's
  // account is listed.
  await pressUntil(shown(page, 'account-picker'), shown(page, `account-${bob.address}`));
  await shown(page, `account-${alice.address}`).click();
  await next(page);
  await shown(page, `recipient-${bob.address}`).waitFor();
});

test('other screens can ask for a recipient, and also get the scanned tag', async () => {
  const page = await openWallet(alice);
  await page.evaluate(() => {
    // A function can't be passed into the page, so it is created there and leaves its arguments on
    // `window`, where `picked` reads them below.
    const onSelect = (destination: object, info: object) => Object.assign(window, { picked: { destination, info } });
    void window.inside.Navigator.showModal('modal.DestinationPicker', { onSelect });
  });
  await choose(page, exchange);
  await next(page);
  const sheet = shown(page, 'enter-destination-tag-overlay');
  const scan = () => sheet.getByRole('button', { name: 'Scan QR code' }).click();
  await type(page, 'destination-tag-input', '42');
  await scan();
  await shown(page, 'scan-modal').getByTestId('close-button').click();
  await expect.poll(() => shown(page, 'destination-tag-input').inputValue()).toBe('42');
  await scan();
  // 4294967295 is 2^32 − 1, the highest tag that fits into the ledger's 32 bits. The word before
  // the number must be ignored.
  await page.evaluate(() => navigator.clipboard.writeText('Tag: 4294967295'));
  await shown(page, 'clipboard-button').click();
  await expect.poll(() => shown(page, 'destination-tag-input').inputValue()).toBe('4294967295');
  // One more digit makes the tag invalid. If the app left the digit out, it would use another tag than people have
  // typed.
  await shown(page, 'destination-tag-input').press('End');
  await page.keyboard.type('0');
  await expect.poll(() => shown(page, 'apply-tag-button').getAttribute('aria-disabled')).toBe('true');
  await sheet.getByText('Invalid destination tag').waitFor();
  await page.keyboard.press('Backspace');
  await shown(page, 'apply-tag-button').click();
  const picked = () => page.evaluate(() => Object(window).picked);
  // The tag must arrive as a number, although it was entered as text, and the highest one must
  // come through without overflow.
  await expect.poll(picked).toMatchObject({
    destination: { name: 'Demo Exchange', address: exchange.address, tag: 4294967295 },
    info: { exist: true, requireDestinationTag: true },
  });
  await shown(page, 'destination-picker-modal').waitFor({ state: 'detached' });
});

test('the summary shows the name of a contact, and other names as soon as they have loaded', async () => {
  const page = await openWallet(alice);
  const contact = { id: '1', address: exchange.address, name: 'My savings', destinationTag: '5' };
  await page.evaluate((record) => window.inside.ContactRepository.add(record), contact);
  const summary = () => shown(page, 'summary-destination').innerText();
  await offerFive(page, exchange);
  await type(page, 'destination-tag-input', '5');
  await shown(page, 'apply-tag-button').click();
  await expect.poll(summary).toContain('My savings');
  await press(page, 'Back');

  let answer = () => {};
  const late = new Promise<void>((resolve) => {
    answer = resolve;
  });
  await page.route(`**/account-info/${shop.address}`, async (route) => {
    await late;
    await route.continue();
  });
  await offerFive(page, shop);
  // The form doesn't wait for the name: the summary opens while the answer is still held back.
  await expect.poll(summary).toContain('Loading');
  answer();
  await expect.poll(summary).toContain('Demo Shop');
});

test('a contact without a tag lends its name to the one that people add after a payment with their tag', async () => {
  const page = await openWallet(alice);
  const broker = { address: exchange.address, name: 'My broker' };
  const contact = { ...broker, id: '1', destinationTag: '' };
  await page.evaluate((record) => window.inside.ContactRepository.add(record), contact);
  await offerFive(page, exchange);
  await type(page, 'destination-tag-input', '6');
  await shown(page, 'apply-tag-button').click();
  await slide(page);
  await confirmTag(page, '6');
  await sign(page);
  // Does the first steps of `finish`, but not the last ones: those would leave the result, and the
  // button for adding a contact is on it.
  await page.getByText('Verifying').or(shown(page, 'outcome-succeeded')).first().waitFor();
  app.ledger.node.closeLedger();
  await shown(page, 'outcome-succeeded').click({ position: { x: 195, y: 400 } });
  await shown(page, 'add-contact-button').click();
  // No name is typed here, so the one that is saved must have come from the contact without a tag.
  await shown(page, 'save-button').click();
  await shown(page, 'add-contact-view').waitFor({ state: 'detached' });
  const found = page.evaluate((address) => window.inside.ResolverService.getAccountName(address, 6), broker.address);
  expect(await found).toMatchObject(broker);
});

test('a number beside an address becomes the tag only if the user says so', async () => {
  const page = await openWallet(alice);
  for (const [{ address }, button, summary] of [
    [shop, 'no-tag-button', 'add-tag-button'],
    [shop, 'apply-tag-button', 'summary-tag'],
    // The exchange requires a tag, but this number may be something else.
    [exchange, 'apply-tag-button', 'summary-tag'],
  ] as const) {
    await openSend(page);
    await type(page, 'amount-input', '5');
    await next(page);
    await type(page, 'destination-input', `Pay ${address} Order 4711`);
    await chosen(page).filter({ hasText: address }).waitFor();
    await next(page);
    await expect.poll(() => shown(page, 'destination-tag-input').inputValue()).toBe('4711');
    await page.getByText('Is this the correct one?').waitFor();
    // Only the first of two quick answers counts.
    await shown(page, button).evaluate((element: HTMLElement) => {
      // For 'apply-tag-button', the second click would drop the tag if it counted, and
      // `summary-tag` would not appear. Both clicks run in one call, so the page gets no pause
      // between them.
      element.click();
      document.querySelector<HTMLElement>('[data-testid="no-tag-button"]')?.click();
    });
    await shown(page, summary).waitFor();
    await press(page, 'Back');
    await shown(page, 'send-view').waitFor({ state: 'detached' });
  }
});

test('a link that names an invoice pays it, also if people have to add the tag', async () => {
  const payments = watchPayments(alice);
  const page = await openWallet(alice);
  const InvoiceID = 'AB'.repeat(32);
  // Without an amount, the link leads to the Send form, where people type it. The invoice must
  // survive all steps from there to the summary, including the one that adds the tag.
  await openLink(page, `xrpl:${exchange.address}?invoice=${InvoiceID}`);
  await type(page, 'amount-input', '5');
  await next(page);
  await chosen(page).waitFor();
  await next(page);
  await type(page, 'destination-tag-input', '9');
  await shown(page, 'apply-tag-button').click();
  await shown(page, 'invoice-id').getByText(InvoiceID).waitFor();
  await slide(page);
  await confirmTag(page, '9');
  await sign(page);
  await finish(page);
  expect(payments().map(({ tx }) => tx)).toMatchObject([
    { Destination: exchange.address, DestinationTag: 9, InvoiceID },
  ]);
});

test("the issuer's fee is shown and paid only if there is one", async () => {
  const [fromAlice, fromBank] = [watchPayments(alice), watchPayments(bank)];
  const page = await openWallet(alice, bank);
  const pay = async (amount: string, token: string, issuer: KnownAccount, to: KnownAccount, query = '') => {
    await openSend(page);
    await chooseToken(page, issuer, token);
    if (amount === 'All') await shown(page, 'all-button').click();
    else await type(page, 'amount-input', amount);
    await next(page);
    await choose(page, to, query);
    await next(page);
    await slide(page);
    // `count` doesn't wait, but the slide has already waited for the summary. It must be read
    // before signing, which leaves that screen.
    const fee = await shown(page, 'issuer-fee').count();
    await sign(page);
    return { fee, details: await finish(page) };
  };

  // The 100 USD include the bank's 0.2% here: 100 / 1.002 = 99.8003992 arrive. In the next line
  // the bank itself is paid, and its fee doesn't apply.
  expect(await pay('100', 'USD', bank, bob)).toMatchObject({ fee: 1, details: expect.stringContaining('99.8003992') });
  expect(await pay('5', 'USD', bank, bank)).toMatchObject({ fee: 0, details: expect.stringContaining('5 USD') });
  expect(await pay('All', 'EUR', bank, shop)).toMatchObject({ fee: 1 });
  expect(await pay('0.5', 'GLD', mint, bob)).toMatchObject({ fee: 0 });
  const partial = 0x00020000;
  // With a fee, less arrives than Amount says, and the ledger accepts that only with the partial
  // flag. So the flag must be in exactly those rows that showed a fee. 'All' has become the whole
  // balance of 120.5 EUR.
  expect(fromAlice().map(({ tx }) => [tx.Destination, Object(tx.Amount).value, tx.Flags ?? 0])).toEqual([
    [bob.address, '100', partial],
    [bank.address, '5', 0],
    [shop.address, '120.5', partial],
    [bob.address, '0.5', 0],
  ]);

  await page.evaluate((address) => {
    const { AccountRepository, CoreRepository } = window.inside;
    const account = AccountRepository.findOne({ address });
    if (account) CoreRepository.setDefaultAccount(account);
  }, bank.address);
  // An issuer isn't asked to compare the tag.
  const issued = await pay('7', 'USD', bank, bob, '?dt=5');
  expect(issued).toMatchObject({ fee: 0, details: expect.stringContaining('7 USD') });
  expect(
    fromBank().map(({ tx }) => [tx.Destination, tx.DestinationTag, Object(tx.Amount).value, tx.Flags ?? 0]),
  ).toEqual([[bob.address, 5, '7', 0]]);
});

test('an amount that is typed after "All" stays', async () => {
  const page = await openWallet(alice);
  await openSend(page);
  await chooseToken(page, bank, 'USD');
  const all = shown(page, 'all-button');
  const amount = shown(page, 'amount-input');
  // Delays each question to the ledger until `answer` is called. The result is kept as a handle,
  // because a function can't be copied out of the page. `bind` keeps the service as `this` for the
  // original method.
  const node = await page.evaluateHandle(() => {
    const { NetworkService } = window.inside;
    const ask = NetworkService.ask.bind(NetworkService);
    let answer = () => {};
    const late = new Promise<void>((resolve) => {
      answer = resolve;
    });
    NetworkService.ask = (...question) => late.then(() => ask(...question));
    return { answer };
  });
  await all.click();
  await amount.fill('7.25');
  await node.evaluate(({ answer }) => answer());
  // The late balance has been handled once the button isn't busy any more. Checked earlier, the
  // amount would look right even if it were replaced a moment later.
  await expect.poll(() => all.getAttribute('aria-busy')).not.toBe('true');
  expect(await amount.inputValue()).toBe('7.25');
});

test('a payment has the fee that was chosen', async () => {
  const payments = watchPayments(alice);
  const page = await openWallet(alice);
  await offerFive(page, bob);
  await shown(page, 'fee-picker').click();
  const dearest = shown(page, 'fee-HIGH');
  // Takes the fee from its label. If there is no number, `fee` stays empty, counts as 0 and can't
  // pass the checks at the end.
  const [fee = ''] = (await dearest.innerText()).match(/0\.\d+/) ?? [];
  await dearest.click();
  await shown(page, 'apply-button').click();
  await shown(page, 'fee-picker').getByText(fee).waitFor();
  await slide(page);
  await sign(page);
  await finish(page);
  expect(payments().map(({ tx }) => Number(tx.Fee) / 1_000_000)).toEqual([Number(fee)]);
  expect(Number(fee)).toBeGreaterThan(0.000012);
});

test('fees that were shown and are still high enough are signed unchanged', async () => {
  const payments = watchPayments(alice);
  const { network } = app.ledger.node.ledger();
  const { state } = app.backend;
  // 100 drops for the network and 2000 for the service make the 0.0021 XRP that the summary shows
  // below.
  setForTest(network, { baseFee: 100 });
  setForTest(state, { serviceFee: '2000' });
  const page = await openWallet(alice);
  await offerFive(page, bob);
  await shown(page, 'fee-picker').getByText('0.0021 XRP').waitFor();

  // Now both fees change, and the price can't be loaded.
  network.baseFee = 98;
  state.serviceFee = '2001';
  // This isn't JSON, so reading the price fails; the payment must go on without it.
  app.backend.failNext({ call: 'GET /rates/{currency}', raw: 'Good day' });
  await slide(page);
  await shown(page, 'passcode-method').waitFor();
  // The network's fee changes once more, now after the slide. 100 drops still cover 99, so the
  // signed fee must stay 100.
  network.baseFee = 99;
  await sign(page);
  await finish(page);
  // The service fee is a payment of its own, to somebody other than Bob. So the first number is
  // the network's fee of Bob's payment, and the second is the amount of the other one.
  const costs = () => payments().map(({ tx }) => (tx.Destination === bob.address ? tx.Fee : tx.Amount));
  await expect.poll(costs).toEqual(['100', '2000']);
});

test('the usual service fee brings no question, and a higher one brings one question', async () => {
  const { address = '', secret } = AccountLib.generate.familySeed();
  const payer = { address, seed: secret.familySeed, name: 'Everyday' };
  app.ledger.node.fund(address, 8);
  const { state } = app.backend;
  // 100000 drops are 0.1 XRP; with the 12 drops for the network, the summary shows 0.100012.
  setForTest(state, { serviceFee: '100000' });
  const page = await openWallet(payer);
  const vault = shown(page, 'passcode-method');
  const question = (price: string) => page.getByText(`The fees are unusually high: ${price} XRP (Service Fee)`);
  await offerFive(page, bob);
  await shown(page, 'fee-picker').getByText('0.100012 XRP').waitFor();
  await slide(page);
  await vault.waitFor();
  await shown(page, 'cancel-button').click();

  // People look at the same payment again, and the price has changed meanwhile.
  state.serviceFee = '200000';
  await leaveAndReturn(page);
  await shown(page, 'high-fee').getByText('0.200012 XRP').waitFor();
  await slide(page);
  await question('0.2').waitFor();
  await press(page, 'Continue');
  await vault.waitFor();
  await shown(page, 'cancel-button').click();

  // After a restart, 0.2 XRP are usual.
  state.serviceFee = '300000';
  await page.reload();
  await shown(page, 'tab-Home').waitFor();
  await offerFive(page, bob);
  await slide(page);
  await question('0.3').waitFor();
});

test('a payment that the ledger accepts late is not reported as a failure', async () => {
  const { address = '', secret } = AccountLib.generate.familySeed();
  const payer = { address, seed: secret.familySeed, name: 'Everyday' };
  app.ledger.node.fund(address, 100);
  const payments = watchPayments(payer);
  const page = await openWallet(payer);
  await openSend(page);
  // All but the reserve of 1 XRP can be sent: 100 − 1 = 99.
  await shown(page, 'all-button').click();
  await next(page);
  await choose(page, bob);
  await next(page);
  await slide(page);
  // A changed clock may stop animations, so the question must be open before.
  await shown(page, 'passcode-method').waitFor();
  setForTest(app.ledger.node, { isHalted: true });
  await page.clock.install();
  await sign(page);
  // People can't leave the screen before they have seen the result.
  await page.evaluate(() => history.back());
  await lockAndUnlock(page);
  await awaitUnconfirmed(page);
  expect(payments()).toEqual([]);

  // People still look at the screen, and would pay again.
  app.ledger.node.isHalted = false;
  // Ledgers have to close again for the payment to arrive, and the same screen must then turn from
  // unconfirmed to successful without a press.
  await afterEachLedger(app.ledger, () => shown(page, 'outcome-succeeded').isVisible()).toBe(true);
  await shown(page, 'outcome-button').click();
  await shown(page, 'tab-Home').waitFor();
  expect(payments().map(({ tx }) => [tx.Destination, tx.Amount])).toEqual([[bob.address, '99000000']]);

  await shown(page, 'tab-Events').click();
  const told = page.locator('[data-testid^="event-"]').filter({ hasText: '-99 XRP' });
  await told.waitFor();
  expect(await told.count()).toBe(1);
});

const leaveResult = async (page: Page) => {
  await awaitUnconfirmed(page);
  await shown(page, 'outcome-button').click();
};

/**
 * Reloading forgets what the page holds in memory, so a warning after it must rest on something
 * that outlives the page.
 */
const startAgain = async (page: Page) => {
  await page.reload();
  await shown(page, 'tab-Home').waitFor();
};

test.each<[string, leave: (page: Page) => Promise<void>]>([
  ['people fill in the same one again', leaveResult],
  ['the app starts again', startAgain],
])('a payment that arrives while %s is not made twice', async (_, leave) => {
  const payments = watchPayments(alice);
  const page = await openWallet(alice);
  await offerFive(page, bob);
  await slide(page);
  await shown(page, 'passcode-method').waitFor();
  setForTest(app.ledger.node, { isHalted: true });
  await page.clock.install();
  await sign(page);
  await page.getByText('Verifying').or(shown(page, 'outcome-unconfirmed')).first().waitFor();
  await leave(page);
  await offerFive(page, bob);
  app.ledger.node.isHalted = false;
  // The first payment arrives while the second one is already filled in. Nothing that was checked
  // before can know of it, so the slide itself has to look again.
  app.ledger.node.closeLedger();
  await slide(page);
  const warning = page.getByText('an earlier attempt that has arrived after all');
  await warning.waitFor();
  expect(payments()).toHaveLength(1);
  // People may still want another one.
  await press(page, 'Ok');
  await warning.waitFor({ state: 'detached' });
  await slide(page);
  await sign(page);
  await finish(page);
  expect(payments()).toHaveLength(2);
  // The next one is a new payment, and nobody has tried it before.
  await startAgain(page);
  await offerFive(page, bob);
  await slide(page);
  await sign(page);
  await finish(page);
  expect(payments()).toHaveLength(3);
});

/**
 * Signs a payment that the ledger never gets, and stops at the unconfirmed result. The order
 * matters: the clock is replaced only after the passcode screen is open, and the loss is arranged
 * just before signing, so that it hits this payment.
 */
async function losePayment(page: Page): Promise<void> {
  await offerFive(page, bob);
  await slide(page);
  await shown(page, 'passcode-method').waitFor();
  await page.clock.install();
  app.ledger.node.failNext({ command: 'submit', lose: true });
  await sign(page);
  await awaitUnconfirmed(page);
}

test('a payment that was lost can be made again at once', async () => {
  const page = await openWallet(alice);
  await losePayment(page);
  await shown(page, 'outcome-button').click();
  // No warning may come here, because nothing of the first payment is in the ledger; otherwise
  // `sign` would wait in vain.
  await offerFive(page, bob);
  await slide(page);
  await sign(page);
  await finish(page);
});

test('people learn that a payment was lost when the ledger proves it', async () => {
  const page = await openWallet(alice);
  await losePayment(page);
  // A payment can name the last ledger that may take it. Once the ledger has gone past that
  // number, the payment can't arrive any more, and only then may the app call it a failure. 22
  // ledgers must be enough for that.
  for (let ledger = 0; ledger < 22; ledger++) app.ledger.node.closeLedger();
  await passTimeUntil(page, shown(page, 'outcome-failed').getByText('It has expired'));
});
