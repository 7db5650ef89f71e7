/**
 * Screens that stay open while something above them changes the network, the account, its money or its keys: a Kiplet, a
 * link, a request, an import. What they show must belong together, and nothing else may close in their place.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { transactionFlags } from '#/ledger/codec/definitions/transaction-flags';
import { accounts } from '../sandbox/fixtures/accounts';
import { signFor } from '../sandbox/ledger/signer';
import { addAccount } from './support/accounts';
import { openBrowser } from './support/browser';
import { serveInside } from './support/inside';
import { openExchange } from './support/open-exchange';
import { openRequest } from './support/sign-examples';
import { wallets } from './support/wallet';

/**
 * Opens a screen, changes the ledger or the app's own data behind it, and checks what the screen
 * then shows and whether it is still open. Helpers drive the page from two sides: some press what
 * a user would press, others call the app's navigator and repositories through `window.inside`,
 * because the changes have to come while another screen is in the way. Transactions are signed
 * outside the app with Alice's seed and reach the page through the simulated ledger. That takes a
 * moment, so the tests poll or wait before they go on. Each test begins with new ledgers, since
 * many of them spend money or give up keys for good.
 */
const app = serveInside();
const open = wallets(app, openBrowser());
const { alice, bank, bob, exchange, shop } = accounts;
const dollar = { currency: 'USD', issuer: bank.address };
/**
 * Serves both as the ID of the trust line in the app and as the test ID of the token on the home
 * screen.
 */
const dollars = `${bank.address}.USD`;
const shown = (page: Page, id: string) => page.getByTestId(id).filter({ visible: true });
const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click();

async function openWallet(): Promise<Page> {
  // Comes before the page opens, so the app never sees balances or keys that an earlier test left
  // behind.
  app.ledger.node.replaceLedgers();
  const page = await open({ permissions: ['notifications'] });
  for (const account of [alice, bob]) await addAccount(page, account);
  // An account counts as a payer once the app can spend from it, which may be later than the
  // moment it was added. Payment screens opened sooner could lack one.
  await expect.poll(() => countPayers(page)).toBe(2);
  return page;
}

const countPayers = (page: Page) => page.evaluate(() => window.inside.AccountRepository.getSpendableAccounts().length);

async function openSend(page: Page): Promise<void> {
  await page.evaluate((to) => {
    // `void` keeps the evaluation from waiting for the navigator. The wait for the input below
    // tells when the screen is there.
    void window.inside.Navigator.push('app.Transaction.Payment', { amount: '5', scanResult: { to } });
  }, shop.address);
  await shown(page, 'amount-input').waitFor();
}

const openSummary = (page: Page) => openSend(page).then(() => goToSummary(page));

async function goToSummary(page: Page): Promise<void> {
  await press(page, 'Next');
  // The second Next belongs to the step with the recipients. Pressed before one is selected, it
  // could hit the step before or find nobody to pay.
  await page.locator('[data-testid^="recipient-"][aria-current="true"]').waitFor();
  await press(page, 'Next');
  await shown(page, 'fee-picker').waitFor();
}

async function openDollars(page: Page): Promise<void> {
  // The trust line arrives from the ledger after the account. Opened earlier, the screen would get
  // a token that the app doesn't know yet.
  await expect.poll(() => balanceOfDollars(page)).toBeGreaterThan(0);
  // The function runs in the page and can't see variables of the test, so both addresses are
  // handed over as an argument.
  await page.evaluate(
    ([to = '', issuer = '']) => {
      const scanResult = { to, token: { currency: 'USD', issuer } };
      void window.inside.Navigator.push('app.Transaction.Payment', { amount: '5', scanResult });
    },
    [bob.address, bank.address],
  );
  await shown(page, 'amount-input').waitFor();
}

const openSummaryOfDollars = (page: Page) => openDollars(page).then(() => goToSummary(page));

/**
 * A missing trust line and an empty one both give 0.
 */
const balanceOfDollars = (page: Page) =>
  page.evaluate((id) => Number(window.inside.findLine(id)?.balance ?? 0), dollars);

/** Alice signs the transaction, as after a request or on another device. */
function sign(transaction: Parameters<typeof signFor>[2]): string {
  // One ledger serves for signing and for submitting, so the transaction is prepared from the same
  // state that receives it.
  const ledger = app.ledger.node.ledger();
  const { hash } = ledger.submit(signFor(ledger, alice.seed, transaction));
  app.ledger.node.closeLedger();
  return hash;
}

/** Makes a payment of 2 XRP, and returns its hash. */
const pay = () => sign({ TransactionType: 'Payment', Destination: bob.address, Amount: '2000000' });

/** Gives all dollars back to the bank, and closes the trust line. */
async function loseDollars(page: Page): Promise<void> {
  // The balance is read before anything is signed, because the payment must return exactly all of
  // it.
  const all = { ...dollar, value: String(await balanceOfDollars(page)) };
  sign({ TransactionType: 'Payment', Destination: bank.address, Amount: all });
  // The ledger removes a trust line when its balance is zero and its settings are the default
  // ones. Hence the payment goes first, the limit becomes 0, and the flag restores the default for
  // an account that doesn't let payments ripple through.
  sign({
    TransactionType: 'TrustSet',
    LimitAmount: { ...dollar, value: '0' },
    Flags: transactionFlags.TrustSet.tfSetNoRipple,
  });
  // The ledger is already right here, but the tests are about the app, so this waits until the app
  // has noticed.
  await expect.poll(() => balanceOfDollars(page)).toBe(0);
}

/** From now on, only a key that the app doesn't have can sign for the account. */
function loseKey(): void {
  // The order is fixed: the ledger doesn't let an account give up its master key while it has no
  // other way to sign. Both transactions still use Alice's own seed, so no `sign` can follow in
  // the same test.
  sign({ TransactionType: 'SetRegularKey', RegularKey: exchange.address });
  sign({ TransactionType: 'AccountSet', SetFlag: 4 });
}

const details = (page: Page) => shown(page, 'transaction-details-view');

async function openDetails(page: Page): Promise<void> {
  await shown(page, 'tab-Events').tap();
  // The payment is made while the tab is already open, so its event has to appear in the list by
  // itself.
  await shown(page, `event-${pay()}`).tap();
  // The text stands for a fee of 10 drops, and shows that the transaction itself has been loaded,
  // not just its frame.
  await details(page).getByText('consumed 0.00001 XRP').waitFor();
}

/** Does what a Kiplet and a push message do. */
async function openDetailsAsModal(page: Page): Promise<void> {
  await page.evaluate((hash) => {
    const { CoreRepository, Navigator } = window.inside;
    const account = CoreRepository.getDefaultAccount();
    // Without a default account nothing opens, and the wait below reports it.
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
    // Awaited inside the page, so the change is finished when the helper returns. An unknown key
    // changes nothing.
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
  // Counts without the filter for visible elements, because the screen now lies beneath another
  // one.
  expect(await page.getByTestId(id).count()).toBe(1);
  await switchNetwork(page, 'XAHAU');
  await expect.poll(() => page.getByTestId(id).count()).toBe(staysOpen ? 1 : 0);
  await shown(page, 'account-add-view').waitFor();
});

test('after a change of the account, the details of an event keep their links but lose their buttons', async () => {
  const page = await openWallet();
  await openDetails(page);
  const again = details(page).getByRole('button', { name: 'New payment' });
  // Must be seen first: waiting for a button to disappear succeeds at once if it was never there.
  await again.waitFor();
  await selectAccount(page, bob.address);
  await again.waitFor({ state: 'detached' });
  await details(page).getByText('consumed 0.00001 XRP').waitFor();
  await details(page).getByRole('button', { name: 'More options' }).click();
  await page.getByText('Open in browser').waitFor();
});

const noDollars = 'The maximum amount you can send is 0 USD';

test('a payment in a token that the account has lost can go on with another asset', async () => {
  const page = await openWallet();
  await openDollars(page);
  await loseDollars(page);
  const asset = shown(page, 'currency-picker');
  await asset.getByText('Balance: 0').waitFor();
  await press(page, 'Next');
  await page.getByText(noDollars).waitFor();
  await press(page, 'OK');
  // `and` demands that the picker itself is the button. It therefore waits until the picker can be
  // pressed, and doesn't match some button inside it.
  await asset.and(page.getByRole('button')).click();
  await shown(page, 'asset-XRP').click();
  await asset.getByText('XRP').waitFor();
  await shown(page, 'amount-input').fill('5');
  await goToSummary(page);
});

test('nobody signs a payment in a token that the account has lost', async () => {
  const page = await openWallet();
  await openSummaryOfDollars(page);
  await loseDollars(page);
  await shown(page, 'send-summary').getByText('Balance: 0').waitFor();
  // Enter goes straight to the focused button, whereas a click would first wait until the button
  // is enabled and uncovered. The refusal has to come from the app.
  await shown(page, 'send-view').getByRole('button', { name: 'Send', exact: true }).press('Enter');
  await page.getByText(noDollars).waitFor();
});

test('a payment whose account has lost its key can go on from an account that has got one', async () => {
  const page = await openWallet();
  // Takes the key of the second account away from the app. Of two payers one is left, and
  // `loseKey` makes that none.
  await page.evaluate((address) => {
    const { AccountRepository } = window.inside;
    const account = AccountRepository.findOne({ address });
    return account && AccountRepository.downgrade(account);
  }, bob.address);
  await openSend(page);
  const payer = shown(page, 'account-picker');
  await payer.getByText('Alice').waitFor();
  loseKey();
  await expect.poll(() => countPayers(page)).toBe(0);
  // Adding the account again with its seed makes it a payer once more, while the payment is still
  // open.
  await addAccount(page, bob);
  await payer.and(page.getByRole('button')).click();
  await shown(page, `account-${bob.address}`).click();
  await payer.getByText('Bob').waitFor();
  // The amount typed before the change must survive the switch of the payer.
  expect(await shown(page, 'amount-input').inputValue()).toBe('5');
  await goToSummary(page);
});

test('the card of a token that the account has lost has no money to send', async () => {
  const page = await openWallet();
  await shown(page, dollars).tap();
  const card = shown(page, 'currency-settings-overlay');
  const send = card.getByRole('button', { name: 'Send' });
  await send.waitFor();
  await loseDollars(page);
  await send.waitFor({ state: 'detached' });
  expect(await card.getByTestId('token-balance').innerText()).toBe('0');
});

test('the details of an event have buttons as long as the app can sign for the account', async () => {
  const page = await openWallet();
  await openDetails(page);
  const again = details(page).getByRole('button', { name: 'New payment' });
  await again.waitFor();
  loseKey();
  await again.waitFor({ state: 'detached' });
  // Alice's regular key is the key of this account. With it in the app, her transactions can be
  // signed again, so the button returns.
  await addAccount(page, exchange);
  await again.waitFor();
});

test('a request says how much is available now', async () => {
  const page = await openWallet();
  const payment = { TransactionType: 'Payment', Account: alice.address, Destination: shop.address, Amount: '5000000' };
  await openRequest(app, page, { request_json: payment });
  const available = shown(page, 'review-transaction-modal').getByText('Available: ');
  const before = await available.innerText();
  pay();
  // The payment takes 2 XRP and a fee from the same account, so the text must change. Its exact
  // value isn't checked.
  await expect.poll(() => available.innerText()).not.toBe(before);
});
