/**
 * The scanner and what it opens, signed transactions from elsewhere, requests for money, and swaps.
 */
import type { Locator, Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { accounts } from '../sandbox/fixtures/accounts';
import { signFor } from '../sandbox/ledger/signer';
import { TrustLine } from '../sandbox/ledger/trust-line';
import { View } from '../sandbox/ledger/view';
import { addAccount } from './support/accounts';
import { openBrowser } from './support/browser';
import { serveInside } from './support/inside';
import { becomeUser } from './support/new-user';
import { signReview } from './support/sign-review';

const app = serveInside();
const { open } = openBrowser();
const { alice, bob, bank, shop } = accounts;
const shown = (page: Page, id: string) => page.getByTestId(id).filter({ visible: true });

async function openAsAlice(): Promise<Page> {
  const page = await open(app.url, { permissions: ['notifications', 'clipboard-read', 'clipboard-write'] });
  await becomeUser(page);
  await addAccount(page, alice);
  return page;
}

/** Presses until there is an answer: of presses in quick succession the button takes the first alone. */
async function paste(page: Page, text: string, answer: Locator): Promise<void> {
  await page.evaluate((copied) => navigator.clipboard.writeText(copied), text);
  const press = () => shown(page, 'clipboard-button').tap({ timeout: 500 });
  await expect
    .poll(() =>
      press().then(
        () => answer.isVisible(),
        () => answer.isVisible(),
      ),
    )
    .toBe(true);
}

const dollars = () => {
  const line = TrustLine.find(new View(app.ledger.node.ledger().entries), alice.address, bank.address, 'USD');
  return Number(line?.balance ?? 0);
};

test('the scanner takes what was copied, and says so when it makes no sense', async () => {
  const page = await openAsAlice();
  await page.evaluate(() => void window.inside.Navigator.showModal('modal.Scan'));
  for (const text of [alice.seed, 'nonsense', `${bob.address}?dt=abc`]) {
    const refusal = page.getByText('The clipboard data is not valid');
    await paste(page, text, refusal);
    await page.getByRole('button', { name: 'OK' }).tap();
    await refusal.waitFor({ state: 'detached' });
  }

  const ledger = app.ledger.node.ledger();
  const payment = { TransactionType: 'Payment', Destination: shop.address, Amount: '1000000' } as const;
  const blob = signFor(ledger, bob.seed, payment);
  const submit = page.getByRole('button', { name: 'Submit' });
  await paste(page, blob, submit);
  await submit.tap();
  await shown(page, 'submitting-view').or(shown(page, 'outcome-succeeded')).waitFor();
  app.ledger.node.closeLedger();
  await shown(page, 'outcome-succeeded').getByText('tesSUCCESS').waitFor();
  await shown(page, 'outcome-button').tap();

  await page.evaluate(() => void window.inside.Navigator.showModal('modal.Scan'));
  await paste(page, bob.address, shown(page, 'send-view'));
});

test('a request for dollars on another network is reviewed there', async () => {
  const page = await openAsAlice();
  await page.evaluate(() => void window.inside.Navigator.push('app.Transaction.Request'));
  await shown(page, 'amount-input').fill('25');
  await shown(page, 'copy-button').tap();
  const link = await page.evaluate(() => navigator.clipboard.readText());
  expect(link).toBe(`https://kelvo.example/detect/request:${alice.address}?amount=25&network=MAINNET`);
  const elsewhere = link.replace('MAINNET', 'TESTNET').replace(alice.address, bob.address);

  await page.evaluate(() => void window.inside.Navigator.showModal('modal.Scan'));
  const question = page.getByText('will change your selected network');
  await paste(page, `${elsewhere}&issuer=${bank.address}&currency=USD`, question);
  await page.getByRole('button', { name: 'Continue' }).tap();
  await shown(page, 'review-transaction-modal').getByText('25').first().waitFor();
  expect(await page.evaluate(() => window.inside.NetworkService.getNetwork().key)).toBe('TESTNET');
});

test('a swap brings what its quote has promised', async () => {
  const page = await openAsAlice();
  const usd = `${alice.address}.${bank.address}.USD}`;
  await expect.poll(() => page.evaluate((id) => window.inside.findLine(id) !== undefined, usd)).toBe(true);
  await page.evaluate((id) => {
    const { CoreRepository, Navigator, findLine } = window.inside;
    const [account, token] = [CoreRepository.getDefaultAccount(), findLine(id)];
    if (account && token) void Navigator.push('app.Transaction.Exchange', { account, token });
  }, usd);
  await shown(page, 'amount-input').fill('10');
  await expect.poll(() => shown(page, 'minimum-outcome').innerText()).not.toMatch(/^0/);
  const minimum = Number.parseFloat(await shown(page, 'minimum-outcome').innerText());
  const before = dollars();
  await shown(page, 'exchange-button').tap();
  await page.getByRole('button', { name: "Yes, I'm sure" }).tap();
  await page.getByRole('button', { name: 'I accept, exchange' }).tap();
  await signReview(page, app.ledger);
  await page.getByText('successfully exchanged 10 XRP').waitFor();
  expect(dollars() - before).toBeGreaterThanOrEqual(minimum);
});
