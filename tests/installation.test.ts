/**
 * Wallets that earlier versions have left in people's browsers. Each later version must open them with all keys and
 * records.
 */
import { expect, test } from 'vitest';
import { accounts } from '../sandbox/fixtures/accounts';
import { signFor } from '../sandbox/ledger/signer';
import { openBrowser } from './support/browser';
import { serveInside } from './support/inside';
import { install } from './support/installation';
import { passcode } from './support/new-user';
import { emptyPage } from './support/storage';

/**
 * Opens the stored data of an old installation in a browser, unlocks it with the passcode and
 * reads accounts, keys, backups and contacts back through `window.inside`. The second half takes
 * the seed out of that same installation, pays its account on two networks and checks the balances
 * there. The ledger node stays paused until these payments are closed, so the order of the steps
 * matters.
 */
const app = serveInside();
const { open } = openBrowser();
const { bank, departed, exchange, alice } = accounts;
/** An account that was made with "Fast onboarding" and has no backup, so its key is only in this installation. */
const everyday = 'rUR3r3W6zuCK4QkP6gcDXaBjPQBMYLBfqV';

test('opens an installation of the first release with all its data', async () => {
  // The ledger of the test doesn't know these accounts, so the app would set their balances to 0.
  app.ledger.node.isPaused = true;
  const page = await open(emptyPage(app.url), { expected: /ERR_CONNECTION_REFUSED|WebSocket is closed before/ });
  await install(page, 'first-release');
  await page.goto(app.url);
  await page.getByText('Please enter your passcode').waitFor();
  await page.keyboard.type(passcode);
  await page.getByTestId('lock-overlay').waitFor({ state: 'detached' });
  // The node is still paused, so this balance has to come from the installation itself.
  await page.getByTestId(`${bank.address}.USD`).getByText('12.5').waitFor();

  // The function runs in the page and can't see the variables of the test, so the password comes
  // in as an argument. Only addresses derived from the keys and secret numbers come back, which is
  // enough to prove that the right ones were opened.
  const found = await page.evaluate(async (ownPassword) => {
    const { AccountLib, AccountRepository, ContactRepository, CoreRepository, Vault } = window.inside;
    const { passcode = '' } = CoreRepository.getSettings();
    const accounts = AccountRepository.findAll().map(async (account) => {
      const { address, label, publicKey, encryptionLevel, lines } = account;
      const key = encryptionLevel === 'Passphrase' ? ownPassword : passcode;
      const privateKey = publicKey && (await Vault.open(publicKey, key));
      const numbers = await AccountRepository.getPendingBackup(account, key);
      return {
        address,
        label,
        opens: privateKey && AccountLib.derive.privatekey(privateKey).address,
        backupOf: numbers && AccountLib.derive.secretNumbers(numbers).address,
        tokens: lines?.map(({ currency, favorite }) => [currency?.id, favorite]),
      };
    });
    const contacts = ContactRepository.findAll().map(({ name, address, destinationTag }) => [
      name,
      address,
      destinationTag,
    ]);
    return { accounts: await Promise.all(accounts), contacts };
  }, 'my own long password');

  const dollars = [`${bank.address}.USD`, true];
  // `toEqual` treats a property that is undefined like one that is missing. So "Watched", which
  // has no key to open, is listed without `opens`, and the accounts without a pending backup are
  // listed without `backupOf`.
  expect(found).toEqual({
    accounts: [
      { address: everyday, label: 'My account', opens: everyday, backupOf: everyday, tokens: [dollars] },
      { address: departed.address, label: 'Savings', opens: departed.address, tokens: [] },
      { address: exchange.address, label: 'Watched', tokens: [dollars] },
    ],
    contacts: [['Maya', alice.address, '12']],
  });

  // The first release had one record of the token for both networks. Now each network loads its own balance, and the
  // token stays a favorite on both.
  const seed = await page.evaluate(async (address) => {
    const { AccountLib, AccountRepository, CoreRepository } = window.inside;
    const account = AccountRepository.findOne({ address });
    const numbers =
      account && (await AccountRepository.getPendingBackup(account, CoreRepository.getSettings().passcode ?? ''));
    return AccountLib.derive.secretNumbers(numbers ?? []).secret.familySeed ?? '';
  }, everyday);
  const balances = { TESTNET: '700', MAINNET: '13' };
  for (const [network, value] of Object.entries(balances)) {
    const ledger = app.ledger.node.ledger(network);
    const token = { currency: 'USD', issuer: bank.address };
    app.ledger.node.fund(everyday, 100, network);
    // The trust line must exist before the bank can pay in its token, and its limit of 9000 leaves
    // room for both 700 and 13. The two amounts differ, so a balance from the wrong network would
    // be noticed.
    ledger.submit(signFor(ledger, seed, { TransactionType: 'TrustSet', LimitAmount: { ...token, value: '9000' } }));
    ledger.submit(
      signFor(ledger, bank.seed, { TransactionType: 'Payment', Destination: everyday, Amount: { ...token, value } }),
    );
    app.ledger.node.closeLedger(network);
  }
  // Both networks are complete by now, so the app can't load a state between the funding and the
  // payment.
  app.ledger.node.isPaused = false;
  for (const [network, value] of Object.entries(balances)) {
    await page.evaluate(async (key) => {
      const { NetworkRepository, NetworkService } = window.inside;
      const chosen = NetworkRepository.findOne({ key });
      if (chosen) await NetworkService.switchNetwork(chosen);
    }, network);
    // Without `exact`, 13 would also be found inside a longer number such as 130.
    await page.getByTestId(`${bank.address}.USD`).getByText(value, { exact: true }).waitFor();
  }
  const lines = await page.evaluate((address) => {
    const account = window.inside.AccountRepository.findOne({ address });
    return account?.details.flatMap((state) => state.lines.map(({ balance, favorite }) => [balance, favorite]));
  }, everyday);
  // The order of the networks in `details` doesn't matter here. Sorting compares the pairs as
  // text, so "13,true" comes before "700,true".
  expect(lines?.toSorted()).toEqual([
    ['13', true],
    ['700', true],
  ]);
});
