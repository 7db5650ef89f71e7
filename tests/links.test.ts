/**
 * Everything that reaches the wallet from outside: links, codes and push messages, even at the worst moment.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { AccountLib } from '#/ledger/account';
import { requestLink } from '#/screens/payments/request/request-link';
import { startBackend } from '../sandbox/backend';
import { accounts } from '../sandbox/fixtures/accounts';
import { serve } from '../sandbox/server';
import { addAccount } from './support/accounts';
import { openBrowser } from './support/browser';
import { serveInside } from './support/inside';
import { becomeUser, passcode } from './support/new-user';
import { setForTest } from './support/set-for-test';
import { acceptReview, awaitSuccess, signReview } from './support/sign-review';
import { emptyPage, storeText } from './support/storage';
import { wallets } from './support/wallet';

/**
 * Most tests here follow one path: create a request in the sandbox backend, bring it to the page,
 * wait for the review, answer it, and then read what the backend has recorded. A request's
 * `origins` tell how the wallet says that it was opened, and its `reports` tell how it was
 * answered. Both fill up while the page works, so tests poll for reports instead of reading them
 * once. The backend, its ledger and the browser are shared by the tests below.
 */
const app = serveInside();
const browser = openBrowser();
const open = wallets(app, browser);
const { alice, bank, bob } = accounts;
const dollars = { currency: 'USD', issuer: bank.address };

type Request = ReturnType<typeof app.backend.createRequest>;
/**
 * The amount is in drops, of which a million make one XRP, so 1250000 is what the review shows as
 * 1.25 XRP.
 */
const payment = { TransactionType: 'Payment', Destination: bob.address, Amount: '1250000' };
/**
 * The options are spread last, so they can replace `request_json` as well as add flags such as
 * `expired` or `badDigest`.
 */
const ask = (options = {}): Request => app.backend.createRequest({ request_json: payment, ...options });

const permissions = ['notifications', 'clipboard-read', 'clipboard-write'];
/**
 * The filter matters because a covered screen can stay in the page, where its test ids would still
 * match.
 */
const shown = (page: Page, id: string) => page.getByTestId(id).filter({ visible: true });
const review = (page: Page) => shown(page, 'review-transaction-modal');

/**
 * Tests that make calls fail on purpose pass a pattern that matches the errors they cause, such as
 * `ERR_` or a status code.
 */
async function openWallet(expected?: RegExp): Promise<Page> {
  const page = await open({ permissions, expected });
  await addAccount(page, alice);
  return page;
}

/**
 * This returns as soon as the event is dispatched, and doesn't wait for what the app does with the
 * link. Callers therefore wait for the review or a message next.
 */
const openLink = (page: Page, link: string) =>
  page.evaluate((detail) => window.dispatchEvent(new CustomEvent('kelvo:open-link', { detail })), link);

/**
 * The push is repeated until the backend returns true for it, so a test may call this while the
 * page is still connecting.
 */
const openPush = (request: Request) => expect.poll(() => app.backend.push(request, true)).toBe(true);

async function paste(page: Page, text: string): Promise<void> {
  await page.evaluate((code) => navigator.clipboard.writeText(code), text);
  // `void` drops the promise of the modal, so that the evaluation ends at once and the test goes
  // on to press the button in it.
  await page.evaluate(() => void window.inside.Navigator.showModal('modal.Scan'));
  await shown(page, 'clipboard-button').click();
}

async function decline(page: Page): Promise<void> {
  // Closing the review doesn't answer the request yet. The button that follows does, and the
  // review must then leave the page completely, so that a test can open the next request.
  await review(page).getByRole('button', { name: 'Close' }).click();
  await shown(page, 'decline-button').click();
  await review(page).waitFor({ state: 'detached' });
}

test('a request opens from a link, a code and a push message, and the answer is reported', async () => {
  const page = await openWallet();
  for (const [origintype, bring] of [
    ['DEEP_LINK', ({ link }: Request) => openLink(page, link)],
    ['QR', ({ link }: Request) => paste(page, link)],
    ['PUSH_NOTIFICATION', openPush],
  ] as const) {
    const request = ask();
    await bring(request);
    await review(page).getByText('1.25 XRP').first().waitFor();
    // This is compared before the request is declined, so the wallet has to report the opening
    // when the review appears, and not together with the answer.
    expect(request.origins).toEqual([origintype]);
    await decline(page);
    // `toMatchObject` also compares the length of an array, so a second report of the same answer
    // would fail here.
    await expect.poll(() => request.reports).toMatchObject([{ reject: true, reject_initiator: 'USER', origintype }]);
  }
});

test("requests that this wallet can't sign are refused, each with its own message", async () => {
  const page = await openWallet(/ERR_|40[34]/);
  // This returns a function, because the failure must be set up just before its own link is
  // opened. If it were set up while the table is built, the rows before it would use it up. A
  // `times` of 1000 is there to outlast repeated calls.
  const fail = (failure: object) => () => app.backend.failNext({ call: 'GET /payload/{uuid}', ...failure });
  // The backend has created no request with this id, so the link is well-formed but leads nowhere.
  const unknown = { link: 'https://kelvo.example/sign/7d1d1ea1-54b9-4d1c-9c1b-0d7f7a1e2b3c' };
  for (const [message, { link }, prepare] of [
    ['Unable to verify the payload signature', ask({ badDigest: true })],
    ['This payload has expired', ask({ expired: true })],
    ['already been signed or rejected', ask({ resolved: true })],
    ['Payload not found', unknown],
    ['handled by another client', ask(), fail({ code: 403 })],
    ['Unexpected error occurred', ask(), fail({ raw: '<html>', times: 1000 })],
    ['Unexpected error occurred', ask(), fail({ drop: true, times: 1000 })],
  ] as [string, { link: string }, (() => void)?][]) {
    prepare?.();
    await openLink(page, link);
    await page.getByText(message).waitFor();
    await page.getByText('OK', { exact: true }).click();
    // The last two rows expect the same text. Without this wait, the message of one could pass for
    // that of the next.
    await page.getByText(message).waitFor({ state: 'detached' });
    // Failures with `times: 1000` are far from used up at this point, and would otherwise hit the
    // next request.
    app.backend.failures.forget();
  }

  const request = ask();
  // The backend's answer is changed on its way: the amount grows from 1.25 to 9.25 XRP, while the
  // rest, with the digest, stays as it was. The wallet must notice that they no longer belong
  // together.
  await page.route(`**/payload/${request.uuid}*`, async (route) => {
    const answer = await route.fetch();
    await route.fulfill({ response: answer, body: (await answer.text()).replace('1250000', '9250000') });
  });
  await openLink(page, request.link);
  await page.getByText('Unable to verify the payload signature').waitFor();
  expect(await review(page).count()).toBe(0);
});

test('requests that arrive during the first run or the lock wait, and are opened once', async () => {
  // The backend must not take a device from an earlier test for the latest one, because the push
  // below is meant for the page that is opened next.
  setForTest(app.backend.state.devices, { latest: undefined });
  // `openWallet` would add an account, but this test begins before there is even a user.
  const page = await browser.open(app.url, { permissions });
  await shown(page, 'start-button').waitFor();
  const early = ask();
  await openPush(early);
  await becomeUser(page);
  // The early request has waited for the end of the first run. It opens now, although there is no
  // account that could sign it, and can still be declined.
  await page.getByRole('heading', { name: 'No account configured' }).waitFor();
  await page.getByRole('button', { name: 'Close' }).click();
  await shown(page, 'decline-button').click();
  await expect.poll(() => early.reports).toHaveLength(1);
  await addAccount(page, alice);

  // The three are opened in this order: the first only brings up a message, the second gets a
  // review, and the third arrives while that review is open.
  const [gone, late, last] = [ask({ expired: true }), ask(), ask()];
  await page.evaluate(
    (links) => {
      // With a last unlock at time zero, the app has been unlocked for too long, and locks when it
      // becomes visible again. The property must be configurable, or the second round of the loop
      // couldn't define it again.
      window.inside.CoreRepository.saveSettings({ lastUnlockedTimestamp: 0 });
      for (const value of ['hidden', 'visible']) {
        Object.defineProperty(document, 'visibilityState', { value, configurable: true });
        document.dispatchEvent(new Event('visibilitychange', { bubbles: true }));
      }
      // The links arrive in the same moment, as on a phone, where a link brings the app to the front.
      for (const detail of links) window.dispatchEvent(new CustomEvent('kelvo:open-link', { detail }));
    },
    // Some people tap a link twice, and want to open it once.
    [gone.link, late.link, late.link, last.link],
  );
  await shown(page, 'lock-overlay').waitFor();
  expect([...gone.origins, ...late.origins]).toEqual([]);
  await page.keyboard.type(passcode);
  await page.getByText('This payload has expired').waitFor();
  // Requests are handled one at a time. As long as the message about the expired one is open, the
  // next isn't reported as opened.
  expect(late.origins).toEqual([]);
  await page.getByText('OK', { exact: true }).click();
  await review(page).waitFor();
  // The link of this request was sent twice, but there is one entry.
  expect(late.origins).toHaveLength(1);
  // The last request isn't open yet, so the backend must not be told that it is.
  await page.getByText('needs this screen').waitFor();
  expect(last.origins).toEqual([]);
  // Escape closes the message about the last request and leaves the review beneath it, which
  // `decline` still needs.
  await page.keyboard.press('Escape');
  await decline(page);
  await expect.poll(() => late.reports).toHaveLength(1);
  expect(last.origins).toEqual([]);
});

test('a question that a link closes counts as answered with no', async () => {
  const page = await openWallet();
  // The handle refers to an array that lives in the page. The buttons' functions can't be passed
  // from the test to the browser, so they are made there and write to this array, which is read at
  // the end.
  const answers = await page.evaluateHandle((): string[] => []);
  await page.evaluate(async (given) => {
    const buttons = (['continue', 'dismiss'] as const).map((type) => ({
      text: type,
      type,
      onPress: () => given.push(type),
    }));
    await window.inside.Navigator.showAlertModal({ type: 'warning', text: 'Sure?', buttons });
  }, answers);
  await openLink(page, ask().link);
  await review(page).waitFor();
  // The link closes the question through its `dismiss` button, exactly once, so code that waits
  // for an answer gets one.
  expect(await answers.jsonValue()).toEqual(['dismiss']);
});

test('a request that arrives during a signature is shown after it', async () => {
  const page = await openWallet();
  // The instruction tells the second review from the first, as both ask for the same payment.
  const [first, second] = [ask(), ask({ custom_instruction: 'And a cake' })];
  await openLink(page, first.link);
  await review(page).waitFor();
  await acceptReview(page);
  await page.keyboard.type(passcode);
  // The passcode has just started the signature, and the test doesn't wait for its end before it
  // sends the second link.
  await openLink(page, second.link);
  await awaitSuccess(page, app.ledger);
  await expect.poll(() => first.reports).toHaveLength(2);
  await review(page).getByText('And a cake').first().waitFor();
});

test('a payment link can be paid again when it is opened again', async () => {
  const page = await openWallet();
  // Unlike the links of the backend, this one has no id. Opening it again after it has been paid
  // therefore has to mean a new payment, and not a request that is already done.
  const link = `xrpl:${bob.address}?amount=2`;
  await openLink(page, link);
  await shown(page, 'payment-option-native').click();
  // People see what it asks for already.
  await openLink(page, link);
  await acceptReview(page);
  await page.keyboard.type(passcode);
  // The view of the submission may be gone before the test looks, so the success is accepted as
  // well. Closing the ledger then settles a payment that still waits.
  await shown(page, 'submitting-view').or(shown(page, 'outcome-succeeded')).waitFor();
  app.ledger.node.closeLedger();
  await shown(page, 'outcome-succeeded').waitFor();
  await openLink(page, link);
  await shown(page, 'accept-button').waitFor();
  // The review shows how much there is of the token that is spent.
  await shown(page, 'payment-option-USD').click();
  // The pattern wants a first digit from 1 to 9, so a balance of `0` or one that isn't loaded yet
  // doesn't match.
  await page.getByText(/Available: [1-9][\d,.]* USD/).waitFor();
});

test('somebody who has only XRP can pay a request for a token, and chooses the amount', async () => {
  const { address = '', secret } = AccountLib.generate.familySeed();
  // The new account gets XRP and nothing else, so the native option is what it can pay with.
  app.ledger.node.fund(address, 1000);
  const page = await open({ permissions });
  await addAccount(page, { address, seed: secret.familySeed });
  await openLink(page, requestLink({ address: bob.address, network: 'MAINNET', token: dollars }));
  await shown(page, 'amount-input').fill('25');
  await shown(page, 'payment-option-native').waitFor();
  await signReview(page, app.ledger);
  // The ledger also holds transactions of other accounts, so these are filtered by sender.
  const paid = [...app.ledger.node.ledger().transactions.values()].filter(({ tx }) => tx.Account === address);
  // The `Amount` of a payment is what the receiver gets. It is 25 dollars here, although the
  // sender spends XRP.
  expect(paid.map(({ tx }) => [tx.Destination, tx.Amount])).toEqual([[bob.address, { ...dollars, value: '25' }]]);
});

test('a request that takes long to open says so, and can be cancelled', async () => {
  const page = await openWallet(/ERR_/);
  const request = ask();
  // The function that creates a promise runs at once, so `answer` is already the real `resolve`
  // when the route is set up.
  let answer = () => {};
  const patience = new Promise<void>((resolve) => {
    answer = resolve;
  });
  // Calls for this request are held until `answer` is called, both the one that is cancelled and
  // the one after it.
  await page.route(`**/payload/${request.uuid}*`, async (route) => {
    await patience;
    await route.continue();
  });
  const waiting = page.getByRole('dialog').getByText('Please wait');
  await openLink(page, request.link);
  await waiting.waitFor();
  await page.getByRole('button', { name: 'Cancel', exact: true }).click();
  await waiting.waitFor({ state: 'detached' });

  // Cancelling must not mark the link as handled: the same link opens again, and this time gets
  // its review.
  await openLink(page, request.link);
  await waiting.waitFor();
  answer();
  await review(page).waitFor();
  await waiting.waitFor({ state: 'detached' });
});

test('the news of a release appear after the request that has started the app is closed', async () => {
  const page = await openWallet();
  const address = new URL(page.url());
  // The app must not run meanwhile, because it may be about to store its own version.
  await page.goto(emptyPage(app.url));
  // An older version in the storage makes the next start look like the first one after an update.
  await storeText(page, 'preferences/LATEST_VERSION_CODE', '0.9.0');
  address.searchParams.set('link', ask().link);
  await page.goto(address.href);
  await review(page).getByText('1.25 XRP').first().waitFor();
  await decline(page);
  await shown(page, 'change-log-overlay').waitFor();
  await shown(page, 'close-change-log-button').click();

  // The next start doesn't show them again.
  const seen = await page.evaluate(() => window.inside.disk.get('preferences', 'LATEST_VERSION_CODE'));
  expect(seen).not.toBe('0.9.0');
});

test('a tapped push message shows its transaction, and selects the account unless it is hidden', async () => {
  const page = await openWallet();
  await addAccount(page, bob, { hidden: true });
  // `accounts` gets another name here, because it would otherwise hide the imported fixtures.
  const [transaction] = [...app.ledger.node.ledger().transactions.values()].filter(({ accounts: touched }) =>
    touched.has(bob.address),
  );
  const data = { category: 'TXPUSH', tx: transaction?.hash, account: bob.address };
  // This replaces the stream of push messages with a single message that counts as tapped. The
  // empty line at its end completes the event, and the header lets a page from another origin read
  // it. The route stays in place, so every reload gets the message again.
  await page.route('**/sandbox/push/*', (route) =>
    route.fulfill({
      contentType: 'text/event-stream',
      headers: { 'access-control-allow-origin': '*' },
      body: `data: ${JSON.stringify({ opened: true, messageId: 'one', data })}\n\n`,
    }),
  );
  const open = async () => {
    await page.reload();
    await shown(page, 'transaction-details-view').waitFor();
    return page.evaluate(() => window.inside.CoreRepository.getDefaultAccount()?.address);
  };
  // The account of the transaction is hidden, so the selection stays where it was. After the
  // update below, the same message selects it.
  expect(await open()).toBe(alice.address);
  await page.evaluate((address) => window.inside.AccountRepository.update({ address, hidden: false }), bob.address);
  expect(await open()).toBe(bob.address);
});

test("a pushed transaction isn't shown before its ledger is validated, but can be tried again", async () => {
  const page = await openWallet();
  const [hash = ''] = app.ledger.node.ledger().transactions.keys();
  await page.evaluate(() => {
    const { NetworkService } = window.inside;
    const { ask } = NetworkService;
    NetworkService.ask = async (request, ...more) => {
      const reply = await ask.call(NetworkService, request, ...more);
      if (request.command !== 'tx') return reply;
      // The original function is put back after the first `tx` answer. Only that answer claims not
      // to be validated, and the second attempt gets the real one.
      NetworkService.ask = ask;
      return { ...reply, validated: false };
    };
  });
  const data = { category: 'TXPUSH', tx: hash, account: alice.address };
  await expect.poll(() => app.backend.sendPush({ title: 'Paid', data, opened: true })).toBe(true);
  await page.getByRole('button', { name: 'Try again' }).click();
  await shown(page, 'transaction-details-view').waitFor();
});

test('the app connects again to a backend that has restarted, and gets its push messages', async () => {
  const page = await openWallet(/ERR_|40[04]|502|CORS/);
  const before = ask();
  await openLink(page, before.link);
  await review(page).waitFor();
  await decline(page);

  // The page keeps the address of its backend, so the gateway and the new backend must use the
  // same port.
  const port = Number(new URL(app.backend.url).port);
  await app.backend.close();
  // Meanwhile a gateway refuses all requests, as in front of a real backend.
  const refused: (string | undefined)[] = [];
  const gateway = await serve(port, async ({ url }, response) => {
    refused.push(url);
    response.writeHead(502).end();
  });
  // The app has to try its push stream against the gateway at least once. This way, the test
  // covers a connection that was refused, and not merely one that was cut.
  await expect.poll(() => refused.join(), { timeout: 30_000 }).toContain('/sandbox/push/');
  await gateway.close();
  // The ledger goes on as it was, while the requests of the closed backend are not handed over.
  const backend = await startBackend({ port, ledger: app.ledger });
  backend.state.appOrigin = app.url;
  try {
    const request = backend.createRequest({ request_json: payment });
    await openLink(page, request.link);
    await review(page).waitFor();
    await decline(page);
    await expect.poll(() => request.reports).toHaveLength(1);

    // A push must also arrive when the app's tokens have become invalid in the meantime. The long
    // timeout leaves time to connect again.
    backend.expireTokens();
    const pushed = backend.createRequest({ request_json: payment });
    await expect.poll(() => backend.push(pushed, true), { timeout: 30_000 }).toBe(true);
    await review(page).waitFor();
  } finally {
    // The port is given back even if an expectation above fails.
    await backend.close();
  }
});
