/**
 * The storage fails while people use the wallet: the disk is full, or the browser deletes everything. No key is lost
 * that a word would have saved, and people learn the true result of a payment.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { accounts } from '../sandbox/fixtures/accounts';
import { addAccount } from './support/accounts';
import { openBrowser } from './support/browser';
import { openLink } from './support/from-outside';
import { fillDisk, makeRoom } from './support/full-disk';
import { serveInside } from './support/inside';
import { passcode } from './support/new-user';
import { setForTest } from './support/set-for-test';
import { acceptReview, awaitSuccess, signReview } from './support/sign-review';
import { wallets } from './support/wallet';

const app = serveInside();
const open = wallets(app, openBrowser());
const shown = (page: Page, id: string) => page.getByTestId(id).filter({ visible: true });
const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true });

async function openWallet(expected?: RegExp): Promise<Page> {
  const page = await open({ permissions: ['notifications'], expected });
  await addAccount(page, accounts.alice);
  return page;
}

/** Opens a request for a payment. Returns a function that counts the payments in the ledger. */
async function openRequest(page: Page) {
  const paid = () =>
    [...app.ledger.node.ledger().transactions.values()].filter(({ tx }) => tx.Account === accounts.alice.address)
      .length;
  const before = paid();
  const request_json = { TransactionType: 'Payment', Destination: accounts.bob.address, Amount: '1250000' };
  await openLink(page, app.backend.createRequest({ request_json }).link);
  return () => paid() - before;
}

/** From now on, nothing more fits onto the disk. A change shows that to the app, if none of its own has done so. */
async function fillDiskNow(page: Page): Promise<void> {
  await fillDisk(page);
  const change = async () => {
    window.inside.disk.put('preferences', 'change', '');
    await window.inside.disk.settled();
  };
  await page.evaluate(change).catch(() => undefined);
}

const notice = (page: Page) => page.getByText('Kelvo could not save your last changes');

test('a full disk stops a payment before its signature, also behind the notice', async () => {
  const page = await openWallet(/could not save/);
  const paid = await openRequest(page);
  await acceptReview(page);
  await fillDiskNow(page);
  await notice(page).waitFor();
  await page.keyboard.type(passcode);
  await button(page, 'Start again').tap();
  await page.getByText('The storage of this device does not open.').waitFor();
  await makeRoom(page);
  await button(page, 'Try again').tap();
  await shown(page, 'tab-Home').waitFor();
  const again = await openRequest(page);
  await signReview(page, app.ledger);
  expect([paid(), again()]).toEqual([1, 1]);
});

test('if the disk gets full after the signature, people read the result of the payment first', async () => {
  const page = await openWallet(/could not save/);
  const paid = await openRequest(page);
  await acceptReview(page);
  setForTest(app.ledger.node, { isHalted: true });
  await page.keyboard.type(passcode);
  await page.getByText('Verifying').waitFor();
  await fillDiskNow(page);
  await awaitSuccess(page, app.ledger);
  await notice(page).waitFor();
  expect(paid()).toBe(1);
});

// The last test, because this also deletes the copy of the wallet with which the others begin.
test('if the browser deletes everything, people can keep their accounts, and go on', async () => {
  // The page may be loaded again while the backend gets a report. It then gets that twice.
  const page = await openWallet(/409 \(Conflict\)/);
  const paid = await openRequest(page);
  const browser = await page.context().newCDPSession(page);
  await browser.send('Storage.clearDataForOrigin', { origin: new URL(app.url).origin, storageTypes: 'all' });
  await button(page, 'Delete them').waitFor();
  // A second wallet, begun meanwhile, would write over these accounts.
  const second = await page.context().newPage();
  await second.goto(app.url);
  await second.getByText('Kelvo is already running elsewhere').waitFor();
  await second.close();
  await button(page, 'Delete them').tap();
  // The keys are for the question, and not for the app below it.
  await button(page, 'Keep them').waitFor();
  await page.keyboard.press('Escape');
  await button(page, 'Keep them').tap();
  await signReview(page, app.ledger);
  expect(paid()).toBe(1);
  await page.reload();
  await shown(page, 'tab-Home').waitFor();
  await openRequest(page);
  await signReview(page, app.ledger);
});
