/**
 * Interruptions while a request is signed and reported. The app may end at any moment, reports or their answers may get
 * lost, and somebody else may answer the same request.
 *
 * The environment variable CRASHES sets how often the app crashes.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { AccountLib } from '#/ledger/account';
import { Failure } from '../sandbox/backend/failure';
import { accounts } from '../sandbox/fixtures/accounts';
import { signFor } from '../sandbox/ledger/signer';
import { addAccount } from './support/accounts';
import { openBrowser } from './support/browser';
import { dieWithin, random, restart, startRandom } from './support/crash';
import { openLink } from './support/from-outside';
import { hide } from './support/hide';
import { serveInside } from './support/inside';
import { passcode } from './support/new-user';
import { setForTest } from './support/set-for-test';
import { acceptReview, awaitSuccess, slideToAccept } from './support/sign-review';
import { wallets } from './support/wallet';

const crashes = Number(process.env.CRASHES ?? 3);

/** The ledgers start with payments that have lower tags. */
const firstTag = 1000;

const app = serveInside();
const open = wallets(app, openBrowser());
const shown = (page: Page, id: string) => page.getByTestId(id).filter({ visible: true });

const payment = { TransactionType: 'Payment', Destination: accounts.bob.address, Amount: '1250000' };

/** Adds a new account with 1000 XRP to the wallet. */
async function becomeSomebody(page: Page) {
  const { address = '', secret } = AccountLib.generate.familySeed();
  const seed = secret.familySeed ?? '';
  app.ledger.node.fund(address, 1000);
  await addAccount(page, { address, seed, name: 'Everyday' });
  const paid = () => [...app.ledger.node.ledger().transactions.values()].filter(({ tx }) => tx.Account === address);
  return { seed, paid };
}

type Request = ReturnType<typeof app.backend.createRequest>;

/** Loses a quarter of the reports, and the answers to another quarter. */
function loseReports(): void {
  const { requests } = app.backend.state;
  const { report } = requests;
  setForTest(requests, {
    report(...told) {
      const fate = random(4);
      if (fate === 0) throw new Failure(500, 'The report is lost.');
      report.apply(requests, told);
      if (fate === 1) throw new Failure(500, 'The answer is lost.');
    },
  });
}

/** Resolves when the app sends this word to the backend. */
const says = (page: Page, word: string) =>
  page.waitForRequest((request) => request.postData()?.includes(word) ?? false, { timeout: 0 });

/**
 * The moments after which the app crashes. Each function is called before the passcode is typed, and resolves at its
 * moment.
 */
const moments = [
  async () => {},
  (page: Page) => says(page, 'signed_blob'),
  (page: Page) => says(page, 'nodeType'),
  (page: Page) => page.getByText('Verifying').waitFor(),
  async (page: Page) => {
    const report = says(page, 'dispatched');
    await page.getByText('Verifying').waitFor();
    app.ledger.node.closeLedger();
    await report;
  },
];

const refusal = (page: Page) => page.getByText('already been signed').filter({ visible: true }).first();

/** Opens the request again, and pays it if it wasn't signed before. */
async function payAgain(page: Page, { link }: Request): Promise<void> {
  await openLink(page, link);
  const review = shown(page, 'fee-picker');
  await review.or(refusal(page)).waitFor();
  if (!(await review.isVisible())) return;
  // The slide has no effect if the app knows that it has signed this request.
  await Promise.race([slideToAccept(page).catch(() => {}), refusal(page).waitFor()]);
  const question = shown(page, 'passcode-method');
  await question.or(refusal(page)).waitFor();
  if (!(await question.isVisible())) return;
  await page.keyboard.type(passcode);
  await awaitSuccess(page, app.ledger);
}

/** Returns the results of a request in the ledger, and those that the requester was told. */
function truthOf({ request_json, reports }: Request) {
  const payments = [...app.ledger.node.ledger().transactions.values()];
  const results = payments
    .filter(({ tx }) => tx.DestinationTag === request_json.DestinationTag)
    .map(({ meta }) => meta.TransactionResult);
  return { results, told: reports.flatMap(({ dispatched }) => (dispatched ? [Object(dispatched).result] : [])) };
}

test('a request is paid at most once, and the requester learns the true result', {
  timeout: 60_000 + crashes * 60_000,
}, async () => {
  startRandom();
  let page = await open({ permissions: ['notifications'], expected: /status of (500|409)|WebSocket/ });
  await becomeSomebody(page);
  loseReports();
  // Ledgers close only when the test closes them.
  setForTest(app.ledger.node, { isHalted: true });
  const requests: Request[] = [];
  const first = random(moments.length);
  for (let crash = 0; crash < crashes; crash++) {
    const request = app.backend.createRequest({ request_json: { ...payment, DestinationTag: firstTag + crash } });
    requests.push(request);
    await openLink(page, request.link);
    await acceptReview(page);
    const moment = moments[(first + crash) % moments.length]?.(page);
    await page.keyboard.type(passcode);
    await moment;
    await dieWithin(page, 300);
    app.ledger.node.closeLedger();
    page = await restart(page, app.url);
    await shown(page, 'tab-Home').waitFor();
    await payAgain(page, request);
    page = await restart(page, app.url);
    await shown(page, 'tab-Home').waitFor();
  }
  // Closes ledgers until the transactions that were never sent have expired.
  for (let ledger = 0; ledger < 21; ledger++) app.ledger.node.closeLedger();
  for (const request of requests) {
    // If its transaction was never sent, a request can still be paid.
    while (truthOf(request).told.length === 0) {
      await payAgain(page, request);
      page = await restart(page, app.url);
      await shown(page, 'tab-Home').waitFor();
    }
    const { results, told } = truthOf(request);
    // A result may be reported twice, because the answer to the first report may get lost.
    expect([...new Set(told)]).toEqual(results.length === 0 ? ['tefMAX_LEDGER'] : results);
  }
});

test('a request that is paid on another phone during the review is not paid again', async () => {
  const page = await open({ permissions: ['notifications'] });
  const { seed, paid } = await becomeSomebody(page);
  const gift = { ...payment, Destination: accounts.suspect.address };
  const request = app.backend.createRequest({ request_json: gift });
  await openLink(page, request.link);
  await shown(page, 'fee-picker').waitFor();
  await slideToAccept(page);
  await page.getByText('flagged as high risk').waitFor();
  // The other phone has paid, but hasn't told the backend yet.
  const { node } = app.ledger;
  node.ledger().submit(signFor(node.ledger(), seed, gift));
  node.closeLedger();
  await page.getByRole('button', { name: 'Continue' }).click();
  await shown(page, 'passcode-method').waitFor();
  await page.keyboard.type(passcode);
  await page.getByText('Another transaction of this account came first').waitFor();
  await shown(page, 'passcode-method').waitFor({ state: 'detached' });
  expect([paid().length, request.reports]).toEqual([1, []]);
});

test('a late answer of the backend signs nothing, and the request can still be paid', async () => {
  const page = await open({ permissions: ['notifications'] });
  const { paid } = await becomeSomebody(page);
  const request = app.backend.createRequest({ request_json: payment });
  await openLink(page, request.link);
  await acceptReview(page);
  const late: (() => Promise<void>)[] = [];
  let isSilent = true;
  await page.route(`**/payload/${request.uuid}*`, (route) =>
    isSilent ? void late.push(() => route.continue()) : route.continue(),
  );
  await page.clock.install();
  await page.keyboard.type(passcode);
  await expect.poll(() => late).toHaveLength(1);
  // The user can cancel instead of waiting.
  await shown(page, 'cancel-button').click();
  await shown(page, 'passcode-method').waitFor({ state: 'detached' });

  isSilent = false;
  await acceptReview(page);
  isSilent = true;
  await page.keyboard.type(passcode);
  await expect.poll(() => late).toHaveLength(2);
  await page.clock.fastForward(20_000);
  await page.getByText('nothing was signed').waitFor();
  await shown(page, 'passcode-method').waitFor({ state: 'detached' });
  isSilent = false;
  for (const answer of late) await answer();
  await page.getByText('OK', { exact: true }).click();

  await acceptReview(page);
  expect([paid(), request.reports]).toEqual([[], []]);
  await page.keyboard.type(passcode);
  await awaitSuccess(page, app.ledger);
  expect(paid()).toHaveLength(1);
});

test('a request is paid even if people leave for the shop right after the passcode', async () => {
  const page = await open({ permissions: ['notifications'] });
  const { paid } = await becomeSomebody(page);
  await openLink(page, app.backend.createRequest({ request_json: payment }).link);
  await acceptReview(page);
  await page.keyboard.type(passcode.slice(0, -1));
  const reveal = await hide(page);
  await page.evaluate((key) => document.dispatchEvent(new KeyboardEvent('keydown', { key })), passcode.slice(-1));
  await expect.poll(() => paid().length).toBe(1);
  await reveal();
  await shown(page, 'outcome-succeeded').waitFor();
});

test('a fee that rises while the passcode is typed is paid only after people have seen it', async () => {
  const page = await open({ permissions: ['notifications'] });
  const { paid } = await becomeSomebody(page);
  await openLink(page, app.backend.createRequest({ request_json: payment }).link);
  await acceptReview(page);
  setForTest(app.ledger.node.ledger().network, { baseFee: 50 });
  await page.keyboard.type(passcode);
  await page.getByText('higher transaction fee').waitFor();
  await page.getByText('OK', { exact: true }).click();
  await shown(page, 'fee-picker').getByText('0.00005 XRP').waitFor();
  expect(paid()).toEqual([]);
  await acceptReview(page);
  await page.keyboard.type(passcode);
  await awaitSuccess(page, app.ledger);
  expect(paid().map(({ tx }) => tx.Fee)).toEqual(['50']);
});

test('a signature is remembered until it is reported, even if the clock was a month behind', async () => {
  let page = await open({ permissions: ['notifications'], expected: /status of 500/ });
  await becomeSomebody(page);
  const startAt = async (time: number) => {
    await page.clock.setSystemTime(time);
    page = await restart(page, app.url);
    // The clock shows a time long before or after the last unlock, so the app is locked.
    await shown(page, 'lock-overlay').waitFor();
    await page.keyboard.type(passcode);
    await shown(page, 'lock-overlay').waitFor({ state: 'detached' });
  };
  await startAt(Date.now() - 31 * 24 * 60 * 60 * 1000);
  const request = app.backend.createRequest({ request_json: payment });
  app.backend.failNext({ call: 'PATCH /payload/{uuid}', status: 500, times: 100 });
  await openLink(page, request.link);
  await acceptReview(page);
  await page.keyboard.type(passcode);
  await awaitSuccess(page, app.ledger);
  await startAt(Date.now());
  await openLink(page, request.link);
  await refusal(page).waitFor();
  expect(request.reports).toEqual([]);
});
