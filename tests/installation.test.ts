/**
 * Wallets that earlier builds have left in people's browsers. Each later build opens them, with every key and record.
 */
import { expect, test } from 'vitest';
import { accounts } from '../sandbox/fixtures/accounts';
import { openBrowser } from './support/browser';
import { serveInside } from './support/inside';
import { install } from './support/installation';
import { passcode } from './support/new-user';
import { emptyPage } from './support/storage';

const app = serveInside();
const { open } = openBrowser();
const { bank, departed, exchange, alice } = accounts;
/** Made by "Fast onboarding", so nobody else has its key. */
const everyday = 'rUR3r3W6zuCK4QkP6gcDXaBjPQBMYLBfqV';

test('an installation of the first release opens, with all that it has', async () => {
  // The ledger of today doesn't know the accounts, and would empty them.
  app.ledger.node.isPaused = true;
  const page = await open(emptyPage(app.url), { expected: /ERR_CONNECTION_REFUSED/ });
  await install(page, 'first-release');
  await page.goto(app.url);
  await page.getByText('Please enter your passcode').waitFor();
  await page.keyboard.type(passcode);
  await page.getByTestId('lock-overlay').waitFor({ state: 'detached' });
  await page.getByTestId(`${bank.address}.USD`).getByText('12.5').waitFor();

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
  expect(found).toEqual({
    accounts: [
      { address: everyday, label: 'My account', opens: everyday, backupOf: everyday, tokens: [dollars] },
      { address: departed.address, label: 'Savings', opens: departed.address, tokens: [] },
      { address: exchange.address, label: 'Watched', tokens: [dollars] },
    ],
    contacts: [['Maya', alice.address, '12']],
  });
});
