/**
 * What happens on the ledger while the app can't hear of it. Its screens are right soon afterwards, and nobody has to
 * refresh them.
 */
import type { Page } from 'playwright-core';
import { afterEach, expect, test } from 'vitest';
import { AccountLib } from '#/ledger/account';
import { accounts } from '../sandbox/fixtures/accounts';
import { signFor } from '../sandbox/ledger/signer';
import type { Weather } from '../sandbox/ledger/weather';
import { addAccount } from './support/accounts';
import { openBrowser } from './support/browser';
import { serveInside } from './support/inside';
import { wallets } from './support/wallet';

const app = serveInside();
const open = wallets(app, openBrowser());

const shown = (page: Page, id: string) => page.getByTestId(id).filter({ visible: true });

/** Stops the page as browsers do with tabs in the background. */
async function freeze(page: Page, state: 'frozen' | 'active'): Promise<void> {
  const session = await page.context().newCDPSession(page);
  await session.send('Page.setWebLifecycleState', { state });
  await session.detach();
}

const begin = (weather: Weather) => () => void app.ledger.node.weather.set('/', weather);
afterEach(() => app.ledger.node.weather.clear());

function goOn(): void {
  app.ledger.node.weather.clear();
  app.ledger.node.closeLedger();
}

test.each<[string, leave: (page: Page) => unknown, comeBack: (page: Page) => unknown]>([
  ['the node stands still', begin({ isStuck: true }), goOn],
  ['the node tells of them before it has their ledger', begin({ ledgersLate: 1 }), () => {}],
  ['the tab is frozen', (page) => freeze(page, 'frozen'), (page) => freeze(page, 'active')],
])('payments appear on each screen by themselves if %s meanwhile', async (_, leave, comeBack) => {
  const { node } = app.ledger;
  const page = await open();
  const { address = '', secret } = AccountLib.generate.familySeed();
  node.fund(address);
  await addAccount(page, { address, seed: secret.familySeed, name: 'Everyday' });
  const spendable = (amount: string) => shown(page, 'account-native-balance').getByText(amount, { exact: true });
  await spendable('99').waitFor();

  const missPayment = async () => {
    await leave(page);
    const payment = { TransactionType: 'Payment', Destination: address, Amount: '7000000' } as const;
    const { hash } = node.ledger().submit(signFor(node.ledger(), accounts.alice.seed, payment));
    node.closeLedger();
    await comeBack(page);
    return `event-${hash}`;
  };
  await missPayment();
  await spendable('106').waitFor();
  await shown(page, 'tab-Events').tap();
  await page.locator('[data-testid^="event-"]').filter({ visible: true }).first().waitFor();
  await shown(page, await missPayment()).waitFor();
  expect(await page.locator('[data-testid^="event-"]').filter({ visible: true }).count()).toBe(3);
});
