/**
 * The pages of the sandbox in which people try the wallet: the demo shop and a Kiplet.
 */
import { expect, test } from 'vitest';
import { accounts } from '../sandbox/fixtures/accounts';
import { serveApp } from './support/app';
import { openBrowser } from './support/browser';

const app = serveApp();
const { open } = openBrowser();

test('the shop shows each step that the wallet takes with an order', async () => {
  const { requests } = app.backend.state;
  const page = await open(app.backend.url);
  await page.getByText('Open Kelvo').waitFor();
  const answered = page.waitForResponse('**/sandbox/requests');
  await page.getByText('Coffee').tap();
  const request = requests.get((await (await answered).json()).uuid);
  expect(request).toMatchObject({ force_network: 'MAINNET', request_json: { Amount: '1000000' } });
  await page.getByText('Waiting for your wallet').waitFor();
  await page.getByText('Show it in Kelvo').tap();
  await page.getByText('No wallet is listening').waitFor();

  request.origins.push('QR');
  await page.getByText('Slide to accept').waitFor();
  requests.report(request, { signed_blob: 'AB' });
  await page.getByText('Waiting for the ledger').waitFor();
  requests.report(request, { dispatched: { result: 'tesSUCCESS' } });
  await page.getByText('Enjoy your coffee').waitFor();
});

test('the shop offers to open the wallet only while it is closed, and an unfinished first run counts as open', async () => {
  const page = await open(app.backend.url);
  const offer = page.getByText('Open Kelvo');
  await offer.waitFor();
  const wallet = await page.context().newPage();
  await wallet.goto(app.url);
  await wallet.getByTestId('start-button').waitFor();
  const comeBack = () => page.evaluate(() => window.dispatchEvent(new Event('focus')));
  await comeBack();
  await offer.waitFor({ state: 'hidden' });
  await wallet.close();
  await expect.poll(async () => (await comeBack()) && offer.isVisible()).toBe(true);
});

test('the shop accepts a transaction that people write themselves, after mistakes, too', async () => {
  const page = await open(app.backend.url);
  await page.getByText('Anything else').tap();
  const own = page.getByLabel('Transaction');
  for (const text of [
    '{"TransactionType":',
    'null',
    '{"Transaction": "AccountSet"}',
    '{"TransactionType": "AccountSet"}',
  ]) {
    await own.fill(text);
    await page.getByText('Ask for it').tap();
  }
  await page.getByText('Waiting for your wallet').waitFor();
});

test('the shop sends test money to an account', async () => {
  const page = await open(app.backend.url);
  const { entries } = app.ledger.node.ledger('XAHAU');
  const balance = () =>
    [...entries.values()].find(
      (entry) => 'Balance' in entry && 'Account' in entry && entry.Account === accounts.shop.address,
    );
  const before = balance();
  await page.getByText('XAHAU').tap();
  await page.getByLabel('Address').fill(accounts.shop.address);
  await page.getByText('Get 100 XAH').tap();
  await page.getByText('100 XAH are there').waitFor();
  expect(balance()).not.toEqual(before);
});

test('a Kiplet asks the wallet to open the request that its form has made', async () => {
  const { launches, requests } = app.backend.state;
  const token = launches.add({ kiplet: 'kelvo.tokens', body: { account: accounts.alice.address } });
  const told: string[] = [];
  const page = await open(`${app.backend.url}/detect/kiplet:kelvo.tokens?kipletToken=${token}`, {
    // Collects the messages that the page sends to the wallet's web view.
    prepare: async (target) => {
      await target.exposeFunction('hear', (text: string) => told.push(text));
      await target.addInitScript(() => {
        window.addEventListener('message', ({ ports: [port] }) => {
          if (port) port.onmessage = ({ data }) => Object(window).hear(data);
        });
      });
    },
  });
  await page.getByText('Add it').tap();
  await expect.poll(() => told).toHaveLength(2);
  const [ready, opening] = told.map((text) => JSON.parse(text));
  expect(ready).toEqual({ command: 'ready' });
  expect(requests.get(opening.uuid)).toMatchObject({ request_json: { TransactionType: 'TrustSet' } });
});
