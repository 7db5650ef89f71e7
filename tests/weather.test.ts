/**
 * What people see when no node can be reached, and when the backend is slow.
 */
import type { Page } from 'playwright-core';
import { expect, onTestFinished, test } from 'vitest';
import { accounts } from '../sandbox/fixtures/accounts';
import { addAccount } from './support/accounts';
import { openBrowser } from './support/browser';
import { serveInside } from './support/inside';
import { wallets } from './support/wallet';

const app = serveInside();
const open = wallets(app, openBrowser());
const { alice } = accounts;

const shown = (page: Page, id: string) => page.getByTestId(id).filter({ visible: true });

test('a card says that there is no node, offers another attempt, and disappears when there is a node', async () => {
  const page = await open({ expected: /WebSocket connection/ });
  onTestFinished(() => app.ledger.node.refused.clear());
  app.ledger.refused.add('/');
  app.ledger.hangUp();
  const card = shown(page, 'connection-issue-overlay');
  await card.waitFor();
  await page.getByRole('button', { name: 'Try again' }).tap();
  await card.waitFor({ state: 'detached' });
  await card.waitFor();
  app.ledger.refused.clear();
  await card.waitFor({ state: 'detached' });
});

test('the card also appears when nodes accept connections but never answer', async () => {
  const page = await open({ expected: /WebSocket connection/ });
  const { node, hangUp } = app.ledger;
  onTestFinished(() => node.weather.clear());
  node.weather.set('/', { mostRequests: 2 });
  hangUp();
  const card = shown(page, 'connection-issue-overlay');
  await card.waitFor();
  // The app tries all three nodes right away, and the first one again after a pause.
  let connections = 0;
  page.on('websocket', () => {
    connections += 1;
  });
  await page.evaluate(() => window.inside.NetworkService.reconnect());
  await expect.poll(() => connections).toBeGreaterThan(3);
  await card.waitFor();
  node.weather.clear();
  await card.waitFor({ state: 'detached' });
});

test('the events appear before the backend has sent any name', async () => {
  const page = await open();
  await addAccount(page, alice);
  app.backend.failNext({ call: 'GET /account-info/{address}', delayMs: 600_000, times: 1000 });
  await shown(page, 'tab-Events').tap();
  await page.locator('[data-testid^="event-"]').filter({ visible: true }).first().waitFor();
});

test('if no node can list the planned events, people can try again instead of seeing an empty list', async () => {
  const page = await open();
  await addAccount(page, alice);
  app.ledger.node.failNext({ command: 'account_objects', error: 'invalidParams', times: 1000 });
  await shown(page, 'tab-Events').tap();
  await page.getByText('Planned', { exact: true }).tap();
  const tryAgain = page.getByRole('button', { name: 'Try again' });
  await tryAgain.waitFor();
  app.ledger.node.failures.forget();
  await tryAgain.tap();
  await page.locator('[data-testid^="event-"]').filter({ visible: true }).first().waitFor();
});

/** The app has loaded, but its server can't be reached any more. */
const loseServer = (page: Page) =>
  page.route(`${app.url}/`, (route) => (route.request().isNavigationRequest() ? route.continue() : route.abort()));

test("a tab whose code didn't load says so, and opens at the next attempt", async () => {
  const page = await open({ prepare: loseServer, expected: /ERR_FAILED/ });
  await shown(page, 'tab-Events').tap();
  const tryAgain = page.getByRole('button', { name: 'Try again' });
  await tryAgain.waitFor();
  await page.unrouteAll();
  await tryAgain.tap();
  await shown(page, 'events-tab-empty-view').waitFor();
});

test('a scanner that is opened offline says so, and works when the connection is back', async () => {
  const prepare = (page: Page) => page.route('**/jsQR*', (route) => route.abort());
  const page = await open({ prepare, expected: /ERR_FAILED/ });
  await shown(page, 'tab-Actions').tap();
  const scan = page.getByText('Scan QR code');
  await scan.waitFor();
  await loseServer(page);
  await scan.tap();
  const reason = page.getByText('could not be loaded');
  await reason.waitFor();
  await page.unrouteAll();
  await page.getByText('Choose a picture of a QR code').waitFor();
  await reason.waitFor({ state: 'detached' });
});
