/**
 * Screens that stay open while something above them changes the network or the account: a Kiplet, a link, an import.
 * What they show must belong together, and nothing else may close in their place.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { accounts } from '../sandbox/fixtures/accounts';
import { signFor } from '../sandbox/ledger/signer';
import { addAccount } from './support/accounts';
import { openBrowser } from './support/browser';
import { serveInside } from './support/inside';
import { openExchange } from './support/open-exchange';
import { wallets } from './support/wallet';

const app = serveInside();
const open = wallets(app, openBrowser());
const { alice, bob, shop } = accounts;
const shown = (page: Page, id: string) => page.getByTestId(id).filter({ visible: true });
const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click();

async function openWallet(): Promise<Page> {
  const page = await open();
  for (const account of [alice, bob]) await addAccount(page, account);
  const ready = () => page.evaluate(() => window.inside.AccountRepository.getSpendableAccounts().length);
  await expect.poll(ready).toBe(2);
  return page;
}

async function openSend(page: Page): Promise<void> {
  await page.evaluate((to) => {
    void window.inside.Navigator.push('app.Transaction.Payment', { amount: '5', scanResult: { to } });
  }, shop.address);
  await shown(page, 'amount-input').waitFor();
}

async function openSummary(page: Page): Promise<void> {
  await openSend(page);
  await press(page, 'Next');
  await page.locator('[data-testid^="recipient-"][aria-current="true"]').waitFor();
  await press(page, 'Next');
  await shown(page, 'fee-picker').waitFor();
}

/** Makes a payment of 2 XRP, and returns its hash. */
function pay(): string {
  const ledger = app.ledger.node.ledger();
  const payment = { TransactionType: 'Payment', Destination: bob.address, Amount: '2000000' } as const;
  const { hash } = ledger.submit(signFor(ledger, alice.seed, payment));
  app.ledger.node.closeLedger();
  return hash;
}

const details = (page: Page) => shown(page, 'transaction-details-view');

async function openDetails(page: Page): Promise<void> {
  await shown(page, 'tab-Events').tap();
  await shown(page, `event-${pay()}`).tap();
  await details(page).getByText('consumed 0.00001 XRP').waitFor();
}

/** Does what a Kiplet and a push message do. */
async function openDetailsAsModal(page: Page): Promise<void> {
  await page.evaluate((hash) => {
    const { CoreRepository, Navigator } = window.inside;
    const account = CoreRepository.getDefaultAccount();
    if (account) void Navigator.showModal('modal.TransactionLoader', { hash, account });
  }, pay());
  await details(page).getByText('consumed 0.00001 XRP').waitFor();
}

const openContact = async (page: Page) => {
  await page.evaluate(() => void window.inside.Navigator.push('app.Settings.AddressBook.Add', { name: 'Ann' }));
  await shown(page, 'address-input').waitFor();
};

const switchNetwork = (page: Page, key: string) =>
  page.evaluate(async (key) => {
    const { NetworkRepository, NetworkService } = window.inside;
    const network = NetworkRepository.findOne({ key });
    if (network) await NetworkService.switchNetwork(network);
  }, key);

const selectAccount = (page: Page, address: string) =>
  page.evaluate((address) => {
    const { AccountRepository, CoreRepository } = window.inside;
    const account = AccountRepository.findOne({ address });
    if (account) CoreRepository.setDefaultAccount(account);
  }, address);

/** The testID of each screen is there as long as the screen is open, even beneath others. */
test.each<[string, string, (page: Page) => Promise<void>, staysOpen: boolean]>([
  ['a payment', 'send-view', openSend, false],
  ['the summary of a payment', 'send-view', openSummary, false],
  ['an exchange', 'exchange-screen', openExchange, false],
  ['the details of an event', 'transaction-details-view', openDetails, false],
  ['the details of an event above other screens', 'transaction-details-view', openDetailsAsModal, false],
  ['a new contact', 'add-contact-view', openContact, true],
])('when the network changes above %s, only that screen closes', async (_, id, openScreen, staysOpen) => {
  const page = await openWallet();
  await openScreen(page);
  await page.evaluate(() => void window.inside.Navigator.push('app.Account.Add'));
  await page.getByTestId('account-add-view').waitFor({ state: 'attached' });
  // A change of the node isn't a change of the network.
  await switchNetwork(page, 'MAINNET');
  expect(await page.getByTestId(id).count()).toBe(1);
  await switchNetwork(page, 'XAHAU');
  await expect.poll(() => page.getByTestId(id).count()).toBe(staysOpen ? 1 : 0);
  await shown(page, 'account-add-view').waitFor();
});

test('after a change of the account, the details of an event keep their links but lose their buttons', async () => {
  const page = await openWallet();
  await openDetails(page);
  const again = details(page).getByRole('button', { name: 'New payment' });
  await again.waitFor();
  await selectAccount(page, bob.address);
  await again.waitFor({ state: 'detached' });
  await details(page).getByText('consumed 0.00001 XRP').waitFor();
  await details(page).getByRole('button', { name: 'More options' }).click();
  await page.getByText('Open in browser').waitFor();
});
