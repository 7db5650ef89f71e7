/**
 * Payments from the Send screen. Each test ends with what the ledger has: who got what, with which tag.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { HexEncoding } from '#/base/strings';
import { accounts, type KnownAccount } from '../sandbox/fixtures/accounts';
import { keyOf } from '../sandbox/ledger/signer';
import { addAccount } from './support/accounts';
import { openBrowser } from './support/browser';
import { serveInside } from './support/inside';
import { becomeUser, passcode } from './support/new-user';
import { drag } from './support/touch';

const app = serveInside();
const { open } = openBrowser();
const { alice, bob, bank, mint, shop, exchange } = accounts;

const shown = (page: Page, id: string) => page.getByTestId(id).filter({ visible: true });
const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).tap();

async function openWallet(...known: KnownAccount[]): Promise<Page> {
  const page = await open(app.url, { permissions: ['notifications'] });
  await becomeUser(page);
  for (const account of known) await addAccount(page, account);
  const ready = () => page.evaluate(() => window.inside.AccountRepository.getSpendableAccounts().length);
  await expect.poll(ready).toBe(known.length);
  return page;
}

async function openSend(page: Page, props = {}): Promise<void> {
  await page.evaluate((given) => window.inside.Navigator.push('app.Transaction.Payment', given), props);
  await shown(page, 'amount-input').waitFor();
}

const type = (page: Page, id: string, text: string) => shown(page, id).fill(text);
const next = (page: Page) => shown(page, 'next-button').tap();
const chosen = (page: Page) => page.locator('[data-testid^="recipient-"][aria-current="true"]');

async function choose(page: Page, { address }: KnownAccount): Promise<void> {
  await type(page, 'destination-input', address);
  await chosen(page).filter({ hasText: address }).waitFor();
}

async function slide(page: Page): Promise<void> {
  await shown(page, 'fee-picker').waitFor();
  const thumb = shown(page, 'slide-to-send');
  // After a slide it takes a moment to come back.
  await expect.poll(async () => (await thumb.boundingBox())?.x).toBeLessThan(50);
  const box = await thumb.boundingBox();
  if (!box) throw new Error('There is no slide.');
  const start = { x: box.x + box.width / 2, y: box.y + box.height / 2 };
  await drag(page, start, { x: 370, y: start.y });
}

async function sign(page: Page): Promise<void> {
  await shown(page, 'passcode-method').waitFor();
  await page.keyboard.type(passcode);
  await shown(page, 'submitting-view').waitFor();
}

/** The ledger closes in its own time, which is longer than a test wants to wait. */
async function finish(page: Page): Promise<string> {
  await page.getByText('Verifying').or(shown(page, 'outcome-succeeded')).first().waitFor();
  app.ledger.node.closeLedger();
  await shown(page, 'outcome-succeeded').tap({ position: { x: 195, y: 400 } });
  const details = await shown(page, 'sent-details').innerText();
  await shown(page, 'outcome-button').tap();
  await shown(page, 'tab-Home').waitFor();
  return details;
}

const paymentsOf = ({ address }: KnownAccount) =>
  [...app.ledger.node.ledger().transactions.values()].filter(
    ({ tx }) => tx.Account === address && tx.TransactionType === 'Payment',
  );

/** What the account has paid during a test. */
function watchPayments(payer: KnownAccount) {
  const before = paymentsOf(payer).length;
  return () => paymentsOf(payer).slice(before);
}

test('whoever changes their mind pays the one whom the summary names', async () => {
  const payments = watchPayments(alice);
  const page = await openWallet(alice, bob);
  await page.evaluate(async (address) => {
    const { ContactRepository, CoreRepository } = window.inside;
    CoreRepository.saveSettings({ themeAutoSwitch: true });
    await ContactRepository.add({ id: '1', address, name: 'My exchange', destinationTag: '7' });
  }, exchange.address);
  let answer = () => {};
  const late = new Promise<void>((resolve) => {
    answer = resolve;
  });
  await page.route(`**/account-info/${shop.address}`, async (route) => {
    await late;
    await route.continue();
  });

  // A code is scanned, somebody else is tapped, and only then the code's owner is found.
  await openSend(page, { scanResult: { to: shop.address } });
  await type(page, 'amount-input', '8.2');
  await next(page);
  await shown(page, `recipient-${bob.address}`).tap();
  const named = page.waitForResponse(`**/account-info/${shop.address}`);
  answer();
  await named;
  await page.emulateMedia({ colorScheme: 'dark' });
  expect(await chosen(page).innerText()).toContain(bob.address);

  await type(page, 'destination-input', 'my exch');
  await next(page);
  const named2 = shown(page, 'summary-destination');
  expect(await named2.innerText()).toContain(`My exchange\n${exchange.address}`);
  await slide(page);
  await shown(page, 'destination-tag').getByText('7', { exact: true }).waitFor();
  await shown(page, 'confirm-tag-button').tap();
  await shown(page, 'passcode-method').waitFor();
  await shown(page, 'cancel-button').tap();

  await shown(page, 'edit-tag-button').tap();
  await type(page, 'destination-tag-input', '8');
  await shown(page, 'apply-tag-button').tap();
  await type(page, 'memo-input', 'Rent');
  await shown(page, 'memo-input').blur();
  await press(page, "Don't remind me");
  await slide(page);
  await shown(page, 'destination-tag').getByText('8', { exact: true }).waitFor();
  await shown(page, 'confirm-tag-button').tap();
  await sign(page);
  await finish(page);

  expect(payments()).toHaveLength(1);
  const { Memos, ...paid } = payments()[0]?.tx ?? {};
  expect(paid).toMatchObject({ Destination: exchange.address, DestinationTag: 8, Amount: '8200000', Fee: '12' });
  expect(JSON.stringify(Memos)).toContain(HexEncoding.toHex('Rent').toUpperCase());
});

test('nobody is paid whom the wallet knows better not to pay', async () => {
  const payments = watchPayments(alice);
  const page = await openWallet(alice);
  const { scam, suspect, abandoned, aloof, full } = accounts;
  const nobody = { address: keyOf('sp5fghtJtpUorTwvof1NpDXAzNwf5').address ?? '' };
  const reject = async (recipient: KnownAccount, text: string, button: string) => {
    await choose(page, recipient);
    await next(page);
    await page.getByText(text).waitFor();
    await press(page, button);
    await expect.poll(() => chosen(page).count()).toBe(0);
  };
  await openSend(page);
  await type(page, 'amount-input', '5');
  await next(page);
  await reject(suspect, 'flagged as high risk', 'Back');
  await reject(scam, 'LOSS OF FUNDS IS PROBABLE', 'Cancel');
  await reject(nobody, '1 XRP of the 5 XRP will be used', 'Back');
  await reject(abandoned, 'Black Holed', 'Back');
  await reject(aloof, "doesn't want to receive XRP", 'Back');

  await choose(page, scam);
  await next(page);
  await type(page, 'reason-input', 'He is my brother');
  await press(page, 'Continue');
  await shown(page, 'summary-destination').getByText(scam.address).waitFor();
  const told = app.backend.log.filter(({ call }) => call.includes('audit-trail'));
  expect(told.map(({ body }) => body)).toEqual([{ reason: 'He is my brother' }]);
  await press(page, 'Back');

  await openSend(page, { scanResult: { to: full.address, token: { currency: 'USD', issuer: bank.address } } });
  await type(page, 'amount-input', '5');
  await next(page);
  await chosen(page).waitFor();
  await next(page);
  await page.getByText("more than the recipient's TrustLine allows").waitFor();
  await press(page, 'OK');
  await reject(suspect, 'flagged as high risk', 'Back');
  expect(payments()).toEqual([]);
});

test('the issuer of a token takes its part, and only its part', async () => {
  const [fromAlice, fromBank] = [watchPayments(alice), watchPayments(bank)];
  const page = await openWallet(alice, bank);
  const pay = async (amount: string, token: string, issuer: KnownAccount, to: KnownAccount) => {
    await openSend(page);
    await shown(page, 'currency-picker').tap();
    await page.locator(`[data-testid*="${issuer.address}.${token}"][role="radio"]`).tap();
    if (amount === 'All') await shown(page, 'all-button').tap();
    else await type(page, 'amount-input', amount);
    await next(page);
    await choose(page, to);
    await next(page);
    await slide(page);
    const fee = await shown(page, 'issuer-fee').count();
    await sign(page);
    return { fee, details: await finish(page) };
  };

  expect(await pay('100', 'USD', bank, bob)).toMatchObject({ fee: 1, details: expect.stringContaining('99.8003992') });
  expect(await pay('5', 'USD', bank, bank)).toMatchObject({ fee: 0, details: expect.stringContaining('5 USD') });
  expect(await pay('All', 'EUR', bank, shop)).toMatchObject({ fee: 1 });
  expect(await pay('0.5', 'GLD', mint, bob)).toMatchObject({ fee: 0 });
  const partial = 0x00020000;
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
  expect(await pay('7', 'USD', bank, bob)).toMatchObject({ fee: 0, details: expect.stringContaining('7 USD') });
  expect(fromBank().map(({ tx }) => [tx.Destination, Object(tx.Amount).value, tx.Flags ?? 0])).toEqual([
    [bob.address, '7', 0],
  ]);
});

test('a payment that the ledger is slow to take has not failed', async () => {
  const payments = watchPayments(alice);
  const page = await openWallet(alice);
  await openSend(page);
  await type(page, 'amount-input', '3');
  await next(page);
  await choose(page, bob);
  await next(page);
  await slide(page);
  app.ledger.node.isHalted = true;
  await page.clock.install();
  await sign(page);
  await page.getByText('Verifying').waitFor();
  await page.clock.fastForward(31_000);
  await shown(page, 'outcome-unconfirmed').waitFor();
  expect(payments()).toEqual([]);

  app.ledger.node.isHalted = false;
  app.ledger.node.closeLedger();
  await shown(page, 'outcome-button').tap();
  await shown(page, 'tab-Home').waitFor();
  expect(payments().map(({ tx }) => [tx.Destination, tx.Amount])).toEqual([[bob.address, '3000000']]);
});
