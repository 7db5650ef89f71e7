/**
 * Opens the exchange of XRP and the demo bank's dollars directly, instead of through the details of the token.
 */
import type { Page } from 'playwright-core';
import { expect } from 'vitest';
import { accounts } from '../../sandbox/fixtures/accounts';

/**
 * Waits until the default account has its tokens, and opens the exchange for it. The app must be served by
 * `serveInside`.
 */
export async function openExchange(page: Page): Promise<void> {
  const usd = `${accounts.bank.address}.USD`;
  await expect.poll(() => page.evaluate((id) => window.inside.findLine(id) !== undefined, usd)).toBe(true);
  await page.evaluate((id) => {
    const { CoreRepository, Navigator, findLine } = window.inside;
    const [account, token] = [CoreRepository.getDefaultAccount(), findLine(id)];
    if (account && token) void Navigator.push('app.Transaction.Exchange', { account, token });
  }, usd);
  await page.getByTestId('amount-input').filter({ visible: true }).waitFor();
}
