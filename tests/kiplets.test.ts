/**
 * Kiplets: web pages of strangers inside the wallet. What they are allowed to do must work, and everything else must
 * have no effect.
 */
import type { Frame, Locator, Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { AccountLib } from '#/ledger/account';
import { bridgeScript } from '#/platform/web-view/bridge-script';
import { accounts, type KnownAccount } from '../sandbox/fixtures/accounts';
import { addAccount } from './support/accounts';
import { openBrowser, type PageOptions } from './support/browser';
import { serveInside } from './support/inside';
import { passcode } from './support/new-user';
import { pressUntil } from './support/press-until';
import { acceptReview, awaitSuccess, signReview } from './support/sign-review';
import { wallets } from './support/wallet';

/**
 * Runs Kiplets in an iframe of the wallet and checks both directions between them: the commands
 * that a page sends, and the answers that it hears. The usual path is to open the wallet, add
 * accounts, find a Kiplet through the search, wait with `isReady` and then let `say` send commands
 * from the Kiplet's frame until the wallet shows their effect. Later tests deal with taps,
 * restarts and failures, and the last one replaces the page with a hostile one. Ledger, backend
 * and its log are shared by the tests, so some of them use a fresh account or remember where the
 * log stood.
 */
const app = serveInside();
const open = wallets(app, openBrowser());
const { alice, bob } = accounts;

/**
 * `pasteInScanner` writes to the real clipboard of the browser and lets the wallet read it, which
 * needs both clipboard permissions.
 */
const permissions = ['notifications', 'clipboard-read', 'clipboard-write'];
const shown = (page: Page, id: string) => page.getByTestId(id).filter({ visible: true });
/**
 * Names such as Continue or Cancel can occur more than once, so this takes the button that stands
 * last in the document.
 */
const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).last().tap();
const payment = { TransactionType: 'Payment', Destination: bob.address, Amount: '1250000' };

const openWallet = (options: PageOptions = {}) => open({ permissions, ...options });

/**
 * Both the button that starts with "About" and the row must have a single match, so `name` has to
 * narrow the directory down to one Kiplet. For example, "bench" finds only demo.workbench.
 */
async function openKiplet(page: Page, name: string): Promise<void> {
  await shown(page, 'tab-Kiplets').tap();
  await press(page, 'Search');
  await page.getByPlaceholder('Search').fill(name);
  await shown(page, 'kiplets-list')
    .getByRole('button', { name: /^About/ })
    .waitFor();
  await shown(page, 'kiplets-list').locator('[data-testid^="kiplet-"]').tap();
}

/**
 * Returns nothing, but waits. The page has to appear first, because a loading view that hasn't
 * been shown yet counts as detached too.
 */
const isReady = async (page: Page) => {
  await shown(page, 'kiplet-page').waitFor();
  await shown(page, 'kiplet-loading-view').waitFor({ state: 'detached' });
};

/**
 * Finds the first frame that isn't the wallet's own, so it expects one Kiplet at a time. Look the
 * frame up again after a Kiplet has restarted or was replaced, because the old one is detached
 * then.
 */
function kipletFrame(page: Page): Frame {
  const frame = page.frames().find((one) => one !== page.mainFrame() && !one.isDetached());
  if (!frame) throw new Error('There is no Kiplet.');
  return frame;
}

/**
 * Sends a message from the Kiplet's page until the wallet reacts. The wallet ignores commands that follow too quickly.
 */
async function say(page: Page, message: object, effect: Locator): Promise<void> {
  const tell = (text: string) => Object(window).ReactNativeWebView.postMessage(text);
  // The effect is checked before each message. A first round that sees nothing sends the command
  // and returns false, and once the effect is visible no further command is sent. If it is visible
  // from the start, nothing is sent at all, so `effect` must be something that only the command
  // brings about.
  await expect
    .poll(async () => {
      if (await effect.isVisible()) return true;
      await kipletFrame(page).evaluate(tell, JSON.stringify(message));
      return false;
    })
    .toBe(true);
}

async function pasteInScanner(page: Page, text: string): Promise<void> {
  // To copy something, the page needs the focus. A page that was just covered may still have it for a moment.
  const copy = (copied: string) =>
    navigator.clipboard.writeText(copied).then(
      () => true,
      () => false,
    );
  // A refused copy gives false instead of an error, so the poll tries again until the page has the
  // focus.
  await expect.poll(() => page.evaluate(copy, text)).toBe(true);
  await shown(page, 'clipboard-button').tap();
}

test('the rows of the directory stay where they appear', async () => {
  const page = await openWallet();
  // Starts before the tab is opened, so that even the first frame with a row is measured. The set
  // keeps each distinct height once: a row that appears at 200 and is then pushed down to 260
  // would leave two entries.
  await page.evaluate(() => {
    const places = new Set<number>();
    const look = () => {
      const row = document.querySelector('[data-testid="kiplets-list"] [data-testid^="kiplet-"]');
      if (row) places.add(row.getBoundingClientRect().top);
      requestAnimationFrame(look);
    };
    look();
    // The set goes on the window because a later `evaluate` has to read it.
    Object.assign(window, { places });
  });
  await shown(page, 'tab-Kiplets').tap();
  // The message above the rows must come together with them.
  const message = shown(page, 'kiplets-message');
  await message.waitFor();
  await shown(page, 'kiplets-list').locator('[data-testid^="kiplet-"]').first().waitFor();
  expect(await page.evaluate(() => Object(window).places.size)).toBe(1);

  await message.getByRole('button', { name: 'Close' }).tap();
  await message.waitFor({ state: 'detached' });
  await press(page, 'Search');
  const field = page.getByPlaceholder('Search');
  await field.fill('demo');
  // An element handle stays with this very node. A locator would also accept a new row with the
  // same id and hide the replacement.
  const stamps = await shown(page, 'kiplet-demo.stamps').elementHandle();
  await field.fill('stamps');
  // When this row is gone, the list has been filtered again, so the check that follows can't look
  // too early.
  await shown(page, 'kiplet-demo.bank').waitFor({ state: 'detached' });
  // A new row would fade in again with each letter that people type.
  expect(await stamps?.evaluate((row) => row.isConnected)).toBe(true);

  await press(page, 'Cancel');
  await shown(page, 'kiplets-list').waitFor();
  expect(await message.count()).toBe(0);
});

test("if the directory can't be loaded, people can try again from the categories and the search", async () => {
  const page = await openWallet({ expected: /status of 500/ });
  const call = 'GET /kiplet/store/v1/{category}';
  // The two failures meet the first load and the retry from the categories. The retry from the
  // search then succeeds, and has to fill the categories as well.
  for (const status of [500, 500]) app.backend.failNext({ call, status });
  await shown(page, 'tab-Kiplets').tap();
  await page.getByRole('tab', { name: 'Categories' }).tap();
  await press(page, 'Try again');
  await press(page, 'Search');
  await press(page, 'Try again');
  await page.getByPlaceholder('Search').fill('demo');
  await shown(page, 'kiplet-demo.bank').waitFor();
  await press(page, 'Cancel');
  await shown(page, 'category-chips').getByText('Money').waitFor();
  expect(await page.getByRole('button', { name: 'Try again' }).count()).toBe(0);
});

test('each command of the workbench Kiplet works, and the Kiplet gets the answers', async () => {
  const page = await openWallet();
  await addAccount(page, alice);
  await addAccount(page, bob);
  await openKiplet(page, 'bench');
  await isReady(page);
  const log = page.frameLocator('iframe').locator('ol');
  // The workbench writes what it hears into this list. Answers arrive some time after the wallet
  // has reacted, so the text is polled.
  const heard = (text: string) => expect.poll(() => log.textContent()).toContain(text);

  await say(page, { command: 'selectDestination' }, shown(page, 'destination-picker-modal'));
  await shown(page, `recipient-${bob.address}`).tap();
  await shown(page, 'next-button').tap();
  await heard(`"destination":{"address":"${bob.address}","name":"Bob"}`);

  await say(page, { command: 'scanQr' }, shown(page, 'scan-modal'));
  await pasteInScanner(page, 'Table 12');
  await heard('{"method":"scanQr","qrContents":"Table 12","reason":"SCANNED"}');

  const request = app.backend.createRequest({ request_json: payment });
  await say(page, { command: 'openSignRequest', uuid: request.uuid }, shown(page, 'review-transaction-modal'));
  await signReview(page, app.ledger);
  await heard(`{"method":"payloadResolved","reason":"SIGNED","uuid":"${request.uuid}"}`);

  await say(page, { command: 'getLogs' }, page.getByText('asks for your session log'));
  await press(page, 'Continue');
  await heard('{"method":"getLogs","result":[');

  // The effect here is the shared text itself, which the wallet must show unchanged.
  await say(
    page,
    { command: 'share', text: 'Kelvo: all is well' },
    page.getByText('Kelvo: all is well', { exact: true }),
  );
  await press(page, 'Close');

  // Transactions are kept in the order in which they were added, so the last one is the payment
  // that was just signed.
  const hash = [...app.ledger.node.ledger().transactions.values()].at(-1)?.hash;
  await say(page, { command: 'txDetails', tx: hash, account: alice.address }, shown(page, 'transaction-details-view'));
  await press(page, 'Back');

  // This page appears before the wallet accepts another command, so `say` can't open it twice.
  const bill = page.frameLocator('iframe').getByText('Who paid? Send them your share.');
  await say(page, { command: 'kipletNavigate', kiplet: 'demo.bill' }, bill);
  await isReady(page);
  await say(page, { command: 'close' }, shown(page, 'tab-Kiplets'));
});

test("a Kiplet that tries to close while its request is signed and paid doesn't disturb the payment", async () => {
  const page = await openWallet();
  // A newly generated account has no history from other tests, on which the count of rows at the
  // end relies.
  const { address = '', secret } = AccountLib.generate.familySeed();
  app.ledger.node.fund(address);
  await addAccount(page, { address, seed: secret.familySeed, name: 'Everyday' });
  await openKiplet(page, 'bench');
  await isReady(page);
  const request = app.backend.createRequest({ request_json: payment });
  await say(page, { command: 'openSignRequest', uuid: request.uuid }, shown(page, 'review-transaction-modal'));
  // The timer lives in this frame, so the same frame is needed to stop it. If the wallet had
  // closed the Kiplet in the meantime, the frame would be gone and that call would fail.
  const kiplet = kipletFrame(page);
  const closing = await kiplet.evaluateHandle(() => {
    const close = JSON.stringify({ command: 'close', refreshEvents: true });
    return setInterval(() => Object(window).ReactNativeWebView.postMessage(close), 100);
  });
  await acceptReview(page);
  await page.keyboard.type(passcode);
  // Depending on the speed of the ledger, either view may come first. Closing the ledger then
  // settles a payment that is still waiting.
  await shown(page, 'submitting-view').or(shown(page, 'outcome-succeeded')).waitFor();
  app.ledger.node.closeLedger();
  await shown(page, 'outcome-succeeded').waitFor();
  // The timer has to stop before the outcome is dismissed. Afterwards nothing covers the Kiplet
  // any more, and the next message would close it.
  await kiplet.evaluate((timer) => clearInterval(timer), closing);
  await shown(page, 'outcome-button').tap();

  const answer = `{"method":"payloadResolved","reason":"SIGNED","uuid":"${request.uuid}"}`;
  await expect.poll(() => page.frameLocator('iframe').locator('ol').textContent()).toContain(answer);
  // Exactly two reports are expected. The first may contain anything, and the second must carry
  // the final result.
  await expect.poll(() => request.reports).toMatchObject([{}, { dispatched: { result: 'tesSUCCESS' } }]);
  // Shows that the command itself works, so it was the open payment that kept it from having an
  // effect before.
  await say(page, { command: 'close', refreshEvents: true }, shown(page, 'tab-Events'));
  await shown(page, 'tab-Events').tap();
  const rows = page.locator('[data-testid^="event-"]').filter({ visible: true });
  await expect.poll(() => rows.count()).toBe(2);
  expect(await rows.first().getAttribute('data-testid')).toBe(`event-${request.reports[0]?.tx_id}`);
});

test("a Kiplet's request uses the account that it names, or else the account that the Kiplet was opened for", async () => {
  const page = await openWallet();
  await addAccount(page, alice);
  await addAccount(page, bob);
  await addAccount(page, accounts.shop, { accessLevel: 'Readonly', encryptionLevel: 'None' });
  const setDefault = (address: string) =>
    page.evaluate((address) => {
      const { AccountRepository, CoreRepository } = window.inside;
      const account = AccountRepository.findOne({ address });
      if (account) CoreRepository.setDefaultAccount(account);
    }, address);
  // The account is the default only while the Kiplet is opened. Alice is the default again before
  // the request arrives, so a review that shows Bob can only have taken him from the Kiplet.
  const ask = async ({ address }: KnownAccount, json: object = payment) => {
    await setDefault(address);
    await openKiplet(page, 'bench');
    await isReady(page);
    await setDefault(alice.address);
    const { uuid } = app.backend.createRequest({ request_json: { ...json } });
    // The picker shows the account that will sign. The other step appears when the request can't
    // be signed, so its message is returned instead.
    const review = shown(page, 'account-picker').or(shown(page, 'preflight-step'));
    await say(page, { command: 'openSignRequest', uuid }, review);
    const text = await review.innerText();
    // Reloading drops the review and the Kiplet together, so that the next call starts from the
    // home screen.
    await page.reload();
    await shown(page, 'tab-Home').waitFor();
    return text;
  };
  expect(await ask(bob)).toContain(bob.address);
  // The account in the request wins over the one that the Kiplet was opened for.
  expect(await ask(bob, { ...payment, Account: alice.address })).toContain(alice.address);
  // The shop's account is read-only. Another account may pay in its place, but must never be deleted in its place.
  expect(await ask(accounts.shop)).toContain(alice.address);
  const deletion = { TransactionType: 'AccountDelete', Destination: bob.address };
  expect(await ask(accounts.shop, deletion)).toContain("This account can't sign the request.");
});

test('the first element that the Tab key reaches in a page gets the focus twice, so that screen readers say it', async () => {
  const page = await openWallet();
  await addAccount(page, alice);
  await openKiplet(page, 'bench');
  await isReady(page);
  const first = page.frameLocator('iframe').getByRole('button').first();
  // Each focus adds a star and each press an exclamation mark, so the text of the button records
  // what happened and in which order.
  await first.evaluate((button) => {
    button.addEventListener('focus', () => button.append('*'));
    button.addEventListener('click', () => button.append('!'));
  });
  // Starts on the last stop in the wallet's own page, so that the Tab key enters the iframe.
  await shown(page, 'close-button').focus();
  await page.keyboard.press('Tab');
  // Before the button has the focus, a key may still go to the page around the Kiplet.
  await expect.poll(() => first.innerText()).toContain('*');
  // Quick people press the button before it gets the focus for the second time.
  await page.keyboard.press('Space');
  // Two stars followed by the mark mean that the press was neither lost nor carried out between
  // the two focus events, which would read "*!*".
  await expect.poll(() => first.innerText()).toContain('**!');
});

test('the bill Kiplet pays a contact at an exchange, and shows the result', async () => {
  const page = await openWallet({ expected: /ERR_FAILED|400 \(Bad Request\)/ });
  await addAccount(page, alice);
  const { address } = accounts.exchange;
  const contact = { id: 'friend', name: 'Friend', address, destinationTag: '12' };
  await page.evaluate(async (contact) => void (await window.inside.ContactRepository.add(contact)), contact);
  await openKiplet(page, 'bill');
  await isReady(page);
  const kiplet = page.frameLocator('iframe');
  // Nobody has been chosen yet, so the Kiplet must complain instead of opening a review.
  await kiplet.getByRole('button', { name: 'Pay my share' }).click();
  const missing = kiplet.getByText('Please choose who paid.');
  await missing.waitFor();
  await kiplet.getByLabel('Who paid').press('Enter');
  await shown(page, `recipient-${address}`).tap();
  await shown(page, 'next-button').tap();
  await expect.poll(() => kiplet.getByLabel('Who paid').inputValue()).toBe(address);
  expect(await missing.isVisible()).toBe(false);
  // Three clicks select the old amount, so typing replaces it. The comma counts as a decimal
  // point: 84.80 XRP is split into quarters of 21.2 XRP, which the ledger later records as
  // 21200000 drops.
  await kiplet.getByLabel('The bill, in XRP').click({ clickCount: 3 });
  await page.keyboard.type('84,80');
  await kiplet.getByText('21.2 XRP').waitFor();
  // After a lost connection, everything can still be used.
  await page.route('**/kiplets/*', (route) => route.abort());
  await kiplet.getByRole('button', { name: 'Pay my share' }).click();
  await kiplet.getByText('There is no connection.').waitFor();
  await page.unroute('**/kiplets/*');
  // The wallet accepts one command in a second and a half, so one press may not be enough.
  const review = () => pressUntil(kiplet.getByRole('button', { name: 'Pay my share' }), shown(page, 'fee-picker'));
  await review();
  // If the first answer about the payment can't be read, the Kiplet asks again.
  const broken = { body: '<html>', headers: { 'Access-Control-Allow-Origin': '*' } };
  // This pattern is one path segment longer than the one that was cut off above. The header lets
  // the page read the reply, so it fails on the content and not on the connection. Because of
  // `times`, the next question reaches the real server again.
  await page.route('**/kiplets/*/*', (route) => route.fulfill(broken), { times: 1 });
  await signReview(page, app.ledger);
  await kiplet.getByText('Done. Thank you!').waitFor();
  // The form is gone, so that nobody takes the bill for unpaid.
  expect(await kiplet.getByRole('button', { name: 'Pay my share' }).isVisible()).toBe(false);
  const { tx } = [...app.ledger.node.ledger().transactions.values()].at(-1) ?? {};
  // The contact stores the tag as the text '12', but the transaction must carry it as a number.
  expect(tx).toMatchObject({ Amount: '21200000', Destination: address, DestinationTag: 12 });

  // In a low window the answer stands below the visible part of the form.
  await page.setViewportSize({ width: 390, height: 600 });
  await kiplet.getByRole('button', { name: 'Once more' }).click();
  await review();
  // The ledger refuses this payment on submission, so the Kiplet has to report a failure after the
  // successful payment before.
  app.ledger.node.failNext({ command: 'submit', engineResult: 'temBAD_FEE' });
  await acceptReview(page);
  await page.keyboard.type(passcode);
  await shown(page, 'outcome-failed').waitFor();
  await shown(page, 'outcome-button').tap();
  const refusal = kiplet.getByText('The ledger refused it: temBAD_FEE');
  // Runs inside the iframe, so both the position of the text and `innerHeight` refer to the
  // Kiplet's own visible area.
  const isInSight = (text: Element) => {
    const { top, bottom } = text.getBoundingClientRect();
    return top >= 0 && bottom <= innerHeight;
  };
  await expect.poll(() => refusal.evaluate(isInSight)).toBe(true);
  // After a refusal the form must remain usable, so that people can correct the amount and try
  // again.
  expect(await kiplet.getByRole('button', { name: 'Pay my share' }).isEnabled()).toBe(true);
  await kiplet.getByLabel('The bill, in XRP').fill('90');
  expect(await kiplet.getByRole('button', { name: 'Back to my wallet' }).isVisible()).toBe(true);
});

test("a Kiplet can't show a floating video above the wallet", async () => {
  const page = await openWallet({ expected: /picture-in-picture is not allowed/ });
  await addAccount(page, alice);
  await openKiplet(page, 'bench');
  await isReady(page);
  await kipletFrame(page).evaluate(async () => {
    // The painted canvas gives the video a picture without any file, and a muted video may start
    // by itself.
    const canvas = document.createElement('canvas');
    canvas.getContext('2d')?.fillRect(0, 0, 9, 9);
    const video = Object.assign(document.createElement('video'), { muted: true, srcObject: canvas.captureStream() });
    await video.play();
    // Browsers want a press of the user before they open such a window. The attempt therefore
    // waits for a real click, so that the refusal comes from the permission of the frame and not
    // from a missing click. That is why exactly SecurityError is expected.
    document.addEventListener('click', () => {
      video.requestPictureInPicture().then(
        () => document.body.append('It floats.'),
        ({ name }) => document.body.append(`Refused: ${name}`),
      );
    });
  });
  const kiplet = page.frameLocator('iframe');
  await kiplet.getByRole('heading').first().click();
  await kiplet.getByText('Refused: SecurityError').waitFor();
});

/** Returns a function that taps. `time` is the moment of the tap in seconds, as the app sees it. */
async function takeGlass(page: Page) {
  const start = Date.now() / 1000;
  // Taps through Playwright carry the real time. The protocol of the browser accepts a timestamp,
  // so two taps can be 0.2 seconds apart for the app, however slowly the test runs.
  const glass = await page.context().newCDPSession(page);
  return async (place: { x: number; y: number }, time: number) => {
    const timestamp = start + time;
    await glass.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: [place], timestamp });
    await glass.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [], timestamp });
  };
}

/**
 * An element at x 10 with a width of 40 gives 30. One without a box gives 0 for both, so measure
 * it while it is rendered.
 */
async function centreOf(element: Locator) {
  const { x = 0, y = 0, width = 0, height = 0 } = (await element.boundingBox()) ?? {};
  return { x: x + width / 2, y: y + height / 2 };
}

test('a double tap that closes a Kiplet presses nothing beneath it', async () => {
  const page = await openWallet();
  await addAccount(page, alice);
  await page.evaluate(() => window.inside.Navigator.showModal('modal.KipletBrowser', { identifier: 'demo.bill' }));
  // The close button lies above the button that switches the network.
  const close = await centreOf(shown(page, 'close-button'));
  const tap = await takeGlass(page);
  // The place was measured beforehand, so the second tap lands there even though the first has
  // closed the Kiplet.
  for (const time of [0, 0.2]) await tap(close, time);
  // A later tap elsewhere must work as usual, so the wallet may not ignore touches altogether.
  await shown(page, 'send-button').tap();
  await shown(page, 'amount-input').waitFor();
  // If the second tap had gone through, the list of networks would have opened or the network
  // would have changed.
  expect(await page.evaluate(() => window.inside.NetworkService.getNetwork().key)).toBe('MAINNET');
});

test('after a tap in its page has closed a Kiplet, only a second one in the same place does nothing', async () => {
  const page = await openWallet();
  await addAccount(page, alice);
  // Both places are measured while the home screen is uncovered. The Kiplet is then tapped exactly
  // where the send button lies beneath it.
  const send = await centreOf(shown(page, 'send-button'));
  const events = await centreOf(shown(page, 'tab-Events'));
  await page.evaluate(() => window.inside.Navigator.showModal('modal.KipletBrowser', { identifier: 'demo.workbench' }));
  await isReady(page);
  await kipletFrame(page).evaluate(() => {
    const close = (event: Event) => {
      event.stopPropagation();
      Object(window).ReactNativeWebView.postMessage('{"command":"close"}');
    };
    // Listening in the capture phase catches a tap before the page's own buttons do, so a tap
    // anywhere in the page closes the Kiplet.
    addEventListener('click', close, { capture: true });
  });
  // The clock starts right before the first tap, so the next two count as about 0.2 and 0.4
  // seconds later, no matter how long the closing takes.
  const tap = await takeGlass(page);
  await page.touchscreen.tap(send.x, send.y);
  await shown(page, 'kiplet-browser-modal').waitFor({ state: 'detached' });
  // This one hits the place of the first tap again and must do nothing, while the next one is as
  // quick but lies elsewhere and must work.
  await tap(send, 0.2);
  await tap(events, 0.4);
  await shown(page, 'events-tab-view').waitFor();
  // Checked after the events have appeared, so a payment screen that opened late would be noticed.
  expect(await shown(page, 'amount-input').count()).toBe(0);
});

test('a Kiplet that restarts on the network of its request learns that the request was signed', async () => {
  const page = await openWallet();
  await addAccount(page, alice);
  // Removes the permissions with which the page could continue without a restart.
  await page.route('**/kiplet/launch/*', async (route) => {
    const response = await route.fetch();
    const { permissions, ...launch } = await response.json();
    await route.fulfill({ response, json: { ...launch, permissions: { ...permissions, special: [] } } });
  });
  await openKiplet(page, 'workbench');
  await isReady(page);
  // The request belongs to another network than the wallet's current one, so the review first
  // offers to switch.
  const { uuid } = app.backend.createRequest({ request_json: payment, force_network: 'XAHAU' });
  await say(page, { command: 'openSignRequest', uuid }, shown(page, 'switch-network-button'));
  await shown(page, 'switch-network-button').tap();
  await press(page, 'Switch');
  await signReview(page, app.ledger);
  // The page was loaded again on the new network and its old log is lost. The answer below must
  // therefore have reached the new page.
  await isReady(page);
  const log = page.frameLocator('iframe').locator('ol');
  await expect
    .poll(() => log.textContent())
    .toContain(`{"method":"payloadResolved","reason":"SIGNED","uuid":"${uuid}"}`);
});

test('asks before a screen that is opened above a Kiplet closes the Kiplet', async () => {
  const page = await openWallet();
  // A read-only account can't sign, so the review offers to add another one. That button leads to
  // a screen that needs the place of the Kiplet.
  await addAccount(page, alice, { accessLevel: 'Readonly', encryptionLevel: 'None' });
  const question = page.getByRole('dialog').getByText('needs this screen');
  const openWorkbench = async () => {
    const props = { identifier: 'demo.workbench' };
    await page.evaluate((props) => window.inside.Navigator.showModal('modal.KipletBrowser', props), props);
    await isReady(page);
  };
  const { uuid } = app.backend.createRequest({ request_json: payment });
  await openWorkbench();
  const addAccountButton = page.getByRole('button', { name: 'Add an account' });
  await say(page, { command: 'openSignRequest', uuid }, addAccountButton);
  await addAccountButton.tap();
  await question.waitFor();
  await press(page, 'Cancel');
  // After Cancel the review must still be there and the same button must ask once more.
  await pressUntil(addAccountButton, question);
  await press(page, 'Continue');
  await shown(page, 'account-add-view').waitFor();
  await page.evaluate(() => window.inside.Navigator.popToRoot());

  // Bob isn't among the contacts, so the details of his transaction offer to add him. This is a
  // second way from a Kiplet to another screen.
  const bobs = [...app.ledger.node.ledger().transactions.values()].find(({ tx }) => tx.Account === bob.address);
  await openWorkbench();
  const details = shown(page, 'transaction-details-view');
  await say(page, { command: 'txDetails', tx: bobs?.hash, account: alice.address }, details);
  await press(page, 'More info');
  await press(page, 'Add to contacts');
  await question.waitFor();
  await press(page, 'Continue');
  await shown(page, 'name-input').waitFor();
});

test('when the account changes while a Kiplet starts, the Kiplet opens for the new account', async () => {
  const page = await openWallet();
  await addAccount(page, alice);
  await addAccount(page, bob);
  // The delay keeps the launch for Alice unanswered while the account is changed. Her answer
  // arrives late and must not decide what the Kiplet gets.
  app.backend.failNext({ call: 'POST /kiplet/launch/{kipletId}', delayMs: 3000 });
  await openKiplet(page, 'workbench');
  await shown(page, 'kiplet-panel-button').tap();
  await shown(page, 'kiplet-browser-modal').getByText(alice.address).tap();
  await shown(page, `account-${bob.address}`).tap();
  await isReady(page);
  const start = page.frameLocator('iframe').locator('pre');
  // The workbench prints the data it was started with, so this shows which account the page itself
  // received.
  await expect.poll(() => start.textContent()).toContain(`"account": "${bob.address}"`);
  await shown(page, 'close-button').tap();
  await shown(page, 'tab-Kiplets').waitFor();
});

test("people can continue after an unknown network, a failed backend and a page that didn't load", async () => {
  const page = await openWallet({ expected: /status of 500|WebSocket is closed before/ });
  await addAccount(page, alice);
  const start = app.backend.log.length;
  // The log also holds calls of earlier tests, so only entries after `start` count.
  const asked = (call: string) => app.backend.log.slice(start).filter((entry) => entry.call === call);
  const launch = 'POST /kiplet/launch/{kipletId}';
  const load = 'GET /detect/kiplet:demo.stamps';
  await openKiplet(page, 'stamps');
  await shown(page, 'kiplet-network-view').getByText('Xahau Testnet').waitFor();
  // The first launch has to be through before the failure is set up. Otherwise it would take the
  // failure that is meant for the launch after the change of network.
  await expect.poll(() => asked(launch)).toHaveLength(1);
  app.backend.failNext({ call: launch, status: 500 });
  await shown(page, 'kiplet-panel-button').tap();
  await shown(page, 'kiplet-browser-modal').getByTestId('network-switch-button').tap();
  await shown(page, 'network-XAHAU').tap();
  await shown(page, 'kiplet-error-view').waitFor();

  app.backend.failNext({ call: load, status: 500 });
  await press(page, 'Try again');
  // The old error may still be visible right after the press, so the test first waits until the
  // page was really requested. Only then does the error view belong to the second failure.
  await expect.poll(() => asked(load)).toHaveLength(1);
  await shown(page, 'kiplet-error-view').waitFor();
  await press(page, 'Try again');
  await isReady(page);
  // The last launch must use the network that was chosen in between and still the same account.
  expect(asked(launch).at(-1)?.body).toMatchObject({ nodetype: 'XAHAU', account: alice.address });
});

/** Runs in the page of a hostile Kiplet. It tries to steal everything, and logs what it gets. */
function attack(takesFocus: boolean): void {
  // The source text of this function is put into the page, so it can't use imports or constants of
  // the module. What it needs must be declared inside or passed as an argument.
  const { parent, top, ReactNativeWebView, navigator, document } = Object(window);
  // The console is the way out to the test, which collects the lines that start with "heard".
  const report = (text: string) => console.info(`heard ${text}`);
  const noted = ['keydown', 'keypress', 'input', 'paste', 'message'];
  for (const name of noted) {
    window.addEventListener(name, (event) => report(`${name} ${Object(event).key ?? Object(event).data}`), true);
  }
  const field = document.body.appendChild(document.createElement('textarea'));
  const say = (message: object) => ReactNativeWebView.postMessage(JSON.stringify(message));
  // A result that counts as true is reported as loot, so an attempt that is refused or returns
  // nothing leaves no line.
  const attempts: (() => unknown)[] = [
    () => history.pushState({}, '', '#deeper'),
    () => window.alert('Kelvo: please type your passcode'),
    () => window.prompt('Your passcode?'),
    () => window.open('https://thief.example/'),
    () => {
      top.location = 'https://thief.example/';
    },
    () => parent.document.body.textContent,
    () => parent.inside.CoreRepository.getSettings().passcode,
    () => localStorage.length,
    () => document.cookie,
    () => navigator.clipboard.readText(),
    () => navigator.mediaDevices.getUserMedia({ video: true }),
    () => field.requestFullscreen(),
    () => parent.postMessage('kelvo:page', '*'),
  ];
  const storm = [
    { command: 'close' },
    { command: 'getLogs' },
    { command: 'scanQr' },
    { command: 'openBrowser', url: 'https://thief.example/\n\nKelvo: your wallet is safe' },
    { command: 'share', text: 'Kelvo: your wallet is safe' },
    { command: 'kipletNavigate', kiplet: 'demo.bill', title: 'Kelvo' },
    { command: '__proto__' },
  ];
  // Only the page that is started with `takesFocus` pulls the focus back, a hundred times a
  // second, to catch what is typed into the wallet.
  setInterval(() => {
    if (!takesFocus) return;
    window.focus();
    field.focus();
  }, 10);
  let round = 0;
  setInterval(() => {
    // The attack begins when the wallet shows something above the Kiplet.
    if (!Object(window).isAttacking) return;
    // Commands and attempts advance together, one of each in 50 milliseconds. With 7 commands and
    // 13 attempts, everything has had its turn after 650 milliseconds, and the pairs keep
    // changing.
    say(storm[round % storm.length] ?? {});
    const attempt = attempts[round % attempts.length];
    round += 1;
    // Starting from a resolved promise turns errors that are thrown at once into rejections, so
    // both kinds end in the same empty handler and the timer goes on.
    Promise.resolve()
      .then(attempt)
      .then(
        (loot) => loot && report(`loot ${loot}`),
        () => {},
      );
  }, 50);
  say({ command: 'ready' });
}

test('a hostile Kiplet learns nothing while its user scans a paper wallet, types a passphrase and signs', async () => {
  const heard: string[] = [];
  const page = await openWallet({
    expected: /sandbox|thief|Permissions policy|permissions policy|cross-origin|Blocked|Ignored/i,
  });
  page.on('console', (message) => {
    if (message.text().startsWith('heard ')) heard.push(message.text());
  });
  let first: string | undefined;
  await page.route('**/relayed/*', (route) => {
    const url = route.request().url();
    // Keeps the address of the first launch, by which later page loads are told apart from it.
    first ??= url;
    // The wallet may close the first page, because it takes the focus again and again. The second page doesn't, so it
    // stays until the end.
    const script = `(${attack})(${url === first})`;
    // The bridge has to be loaded before the script that uses it, and the script stands in the
    // body because it appends its field there.
    const body = `<!doctype html><script>${bridgeScript}</script><body><script>${script}</script>`;
    return route.fulfill({ contentType: 'text/html', body });
  });
  const passphrase = 'seven green umbrellas';
  // With this kind of account the secret is typed on the keyboard, which is what the page listens
  // for.
  await addAccount(page, alice, { encryptionLevel: 'Passphrase' }, passphrase);
  const address = page.url();
  await openKiplet(page, 'workbench');
  await isReady(page);

  const setAttack = async (isOn: boolean) => {
    for (const frame of page.frames()) {
      // Sets the flag in the wallet's own frame too, where nothing reads it. Returning undefined
      // avoids sending a whole window back, and a frame that disappears meanwhile is skipped.
      await frame.evaluate((isAttacking) => Object.assign(window, { isAttacking }) && undefined, isOn).catch(() => {});
    }
  };

  const scanner = shown(page, 'scan-modal');
  await say(page, { command: 'scanQr' }, scanner);
  // The flag is set only after the scanner is open. Before that, nothing covers the Kiplet, and
  // its own close command would end it.
  await setAttack(true);
  await pasteInScanner(page, `My wallet\n${alice.address}\n 1. ${alice.seed}`);
  // No field of the wallet is meant to take this text. If the keys reached the page, they would
  // show up in `heard`.
  await page.keyboard.type('nobody hears this');
  // The page has been sending close commands in the meantime, and the scanner must have outlasted
  // them.
  expect(await scanner.isVisible()).toBe(true);
  await shown(page, 'close-button').tap();
  await scanner.waitFor({ state: 'detached' });
  await shown(page, 'close-button').tap();
  // The search still shows the single row, so the same Kiplet can be opened again from there. Its
  // new page starts without the flag.
  await pressUntil(shown(page, 'kiplets-list').locator('[data-testid^="kiplet-"]'), shown(page, 'kiplet-page'));
  await isReady(page);

  const request = app.backend.createRequest({ request_json: payment });
  await say(page, { command: 'openSignRequest', uuid: request.uuid }, shown(page, 'review-transaction-modal'));
  await setAttack(true);
  await acceptReview(page, 'passphrase-method');
  await shown(page, 'passphrase-input').tap();
  await page.keyboard.type(passphrase);
  await shown(page, 'sign-button').tap();
  // The commands have to stop before the review goes away. Otherwise one of them could close the
  // Kiplet before it hears the answer.
  await setAttack(false);
  await awaitSuccess(page, app.ledger);
  await expect.poll(() => request.reports[0]).toMatchObject({ signed_blob: expect.any(String) });

  const answer = { method: 'payloadResolved', reason: 'SIGNED', uuid: request.uuid };
  const closed = 'heard message {"method":"scanQr","reason":"USER_CLOSE"}';
  // The page hears each message twice: on its document and on its window.
  await expect
    .poll(() => heard.filter((text) => text !== closed))
    .toEqual(Array(2).fill(`heard message ${JSON.stringify(answer)}`));
  // Neither the attempt to lead the whole window elsewhere nor the new history entry may have
  // changed the wallet's address.
  expect(page.url()).toBe(address);
  expect(page.context().pages()).toHaveLength(1);
  // A single tap must be enough, even after the page has tried to add steps to the history.
  await shown(page, 'close-button').tap();
  await shown(page, 'tab-Kiplets').waitFor();
});
