/**
 * A wallet that stays open while its backend loses all data, for instance because it now runs on another machine.
 */
import { test, vi } from 'vitest';
import { accounts } from '../sandbox/fixtures/accounts';
import { addAccount } from './support/accounts';
import { openBrowser } from './support/browser';
import { serveInside } from './support/inside';
import { signReview } from './support/sign-review';
import { holdPasscode, wallets } from './support/wallet';

const app = serveInside();
const browser = openBrowser();
const open = wallets(app, browser);

test('a wallet that the backend has forgotten can still pay, and the shop learns of it', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  const { devices } = app.backend.state;
  const wallet = await open({ permissions: ['notifications'], expected: /401 \(Unauthorized\)/ });
  await addAccount(wallet, accounts.alice);
  const shop = await browser.open(app.backend.url);
  const order = async (product: string) => {
    await shop.getByText(product).tap();
    await shop.getByText('Show it in Kelvo').tap();
  };
  const pay = async () => {
    await signReview(wallet, app.ledger);
    await shop.getByText('Paid. Enjoy your coffee!').waitFor();
  };

  devices.forgetAll();
  await order('Coffee');
  await pay();

  // Now the backend forgets the wallet while people read a request.
  await shop.reload();
  await order('Coffee');
  await wallet.getByTestId('fee-picker').waitFor();
  devices.forgetAll();
  await pay();

  // Now the backend forgets the wallet while it is closed.
  devices.forgetAll();
  await wallet.reload();
  await wallet.getByTestId('tab-Home').waitFor();
  await holdPasscode(wallet);
  await shop.reload();
  await order('Coffee');
  await pay();
});
