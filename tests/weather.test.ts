/**
 * What people see when no node can be reached, and when the backend is slow.
 */
import type { Page } from 'playwright-core';
import { expect, onTestFinished, test } from 'vitest';
import { accounts } from '../sandbox/fixtures/accounts';
import { addAccount } from './support/accounts';
import { openBrowser } from './support/browser';
import { holdAnswer } from './support/hold-answer';
import { serveInside } from './support/inside';
import { awaitToast } from './support/toast';
import { wallets } from './support/wallet';

const app = serveInside();
const open = wallets(app, openBrowser());
const { alice } = accounts;

/**
 * Playwright refuses to tap or fill when several elements match, so hidden ones with the same id
 * are left out.
 */
const shown = (page: Page, id: string) => page.getByTestId(id).filter({ visible: true });

test('a card says that there is no node, offers another attempt, and disappears when there is a node', async () => {
  const page = await open({ expected: /WebSocket connection/ });
  onTestFinished(() => app.ledger.node.refused.clear());
  // Refusing comes before hanging up. In the other order, the app could connect again in between,
  // and the card might not appear.
  app.ledger.refused.add('/');
  app.ledger.hangUp();
  const card = shown(page, 'connection-issue-overlay');
  await card.waitFor();
  await page.getByRole('button', { name: 'Try again' }).tap();
  // The attempt hides the card for a moment. As the node still refuses, the card must come back,
  // which the next line awaits.
  await card.waitFor({ state: 'detached' });
  await card.waitFor();
  // Nobody taps the button this time: the app has to find the node by itself.
  app.ledger.refused.clear();
  await card.waitFor({ state: 'detached' });
});

test('the card also appears when nodes accept connections but never answer', async () => {
  const page = await open({ expected: /WebSocket connection/ });
  const { node, hangUp } = app.ledger;
  // The tests of this file share one `app`. This is registered before the weather changes, so that
  // a failure halfway doesn't spoil the tests after it.
  onTestFinished(() => node.weather.clear());
  node.weather.set('/', { mostRequests: 2 });
  hangUp();
  const card = shown(page, 'connection-issue-overlay');
  await card.waitFor();
  // The app tries all three nodes right away, and the first one again after a pause.
  let connections = 0;
  // Counts from here on, so the connections made while the page was opened don't matter.
  page.on('websocket', () => {
    connections += 1;
  });
  await page.evaluate(() => window.inside.NetworkService.reconnect());
  // Three connections could be one attempt at each node. A fourth proves that the app has begun
  // again.
  await expect.poll(() => connections).toBeGreaterThan(3);
  await card.waitFor();
  node.weather.clear();
  await card.waitFor({ state: 'detached' });
});

test('a lost answer to the renewal of the tokens delays other answers by 10 seconds', async () => {
  await open();
  const renewals = () => app.backend.log.filter(({ call }) => call === 'POST /refresh-token').length;
  // The log also contains the requests of earlier pages, so the test compares with this number
  // instead of expecting exactly one.
  const before = renewals();
  // The promise never settles, so the backend gets the request but its answer doesn't arrive.
  app.backend.failNext({ call: 'POST /refresh-token', until: () => new Promise(() => {}) });
  // The clock is installed while the page is being prepared, so that it also governs the timers
  // that the app sets as it starts.
  const page = await open({ prepare: (page) => page.clock.install() });
  await expect.poll(renewals).toBe(before + 1);
  await shown(page, 'tab-Kiplets').tap();
  // The screen's code must have arrived before the clock moves. Otherwise the app would lose its patience with it.
  await shown(page, 'kiplets-tab-view').waitFor();
  await page.clock.fastForward(10_000);
  await shown(page, 'kiplets-list').waitFor();
});

/**
 * One round of the test below: it holds back the answer to `call`, opens the screen with `show`,
 * expects the text `complaint`, and after the answer an element with the test id `content`.
 */
interface NeedyScreen {
  call: string;
  /** A part of the call's address. */
  address: string;
  show(page: Page): Promise<unknown>;
  complaint: string;
  content: string;
}

const needyScreens: NeedyScreen[] = [
  {
    call: 'GET /currencies/{locale}',
    address: 'currencies',
    // With `void`, `evaluate` returns at once instead of waiting for the promise of `push`.
    show: (page) => page.evaluate(() => void window.inside.Navigator.push('modal.CurrencyPickerModal')),
    complaint: 'Unable to load the list of currencies!',
    content: 'currency-USD',
  },
  {
    call: 'GET /third-party-permissions',
    address: 'third-party',
    show: (page) => page.evaluate(() => void window.inside.Navigator.push('app.Settings.ThirdPartyApps.List')),
    complaint: 'could not be loaded',
    content: 'app-Demo Shop',
  },
  {
    call: 'GET /curated-ious',
    address: 'promoted',
    show: (page) => shown(page, 'add-token-button').tap(),
    complaint: 'Unable to load the list of tokens!',
    content: 'counterParty-Demo Bank',
  },
  {
    call: 'GET /kiplet/store/v1/{category}',
    address: 'store',
    show: (page) => shown(page, 'tab-Kiplets').tap(),
    complaint: 'Try again',
    content: 'kiplets-list',
  },
];

test('a list without an answer says so after 20 seconds, and appears when the answer comes', async () => {
  const page = await open();
  await addAccount(page, alice);
  // Without this permission, the list of third-party apps would have no `app-Demo Shop` to show.
  app.backend.state.devices.latest?.grants.set('Demo Shop', new Date());
  await page.clock.install();
  for (const { call, address, show, complaint, content } of needyScreens) {
    const answer = holdAnswer(page, app, call);
    // Starts to listen before the screen opens, because a request that was sent earlier would be
    // missed. It is awaited afterwards.
    const asked = page.waitForRequest((request) => request.url().includes(address));
    await show(page);
    // The clock may jump only after the request. Otherwise the 20 seconds could pass before the
    // app begins to wait, and no complaint would appear.
    await asked;
    await page.clock.fastForward(20_000);
    await page.getByText(complaint).filter({ visible: true }).first().waitFor();
    await answer.letGo();
    await shown(page, content).waitFor();
    // Clears away the modal or screen of this round, so that the next one starts from the root
    // again.
    await page.evaluate(async () => {
      await window.inside.Navigator.uncover();
      await window.inside.Navigator.popToRoot();
    });
  }
});

test('the message about a missing list of currencies stays until there is an answer', async () => {
  const page = await open();
  await page.clock.install();
  const answer = holdAnswer(page, app, 'GET /currencies/{locale}');
  await page.evaluate(() => void window.inside.Navigator.push('modal.CurrencyPickerModal'));
  await answer.asked;
  await page.clock.fastForward(20_000);
  const again = page.getByRole('button', { name: 'Try again' });
  // The answer is still held back here. The button must therefore turn busy while the message
  // stays in view, rather than give way to an empty list.
  await again.tap();
  await again.and(page.locator('[aria-busy=true]')).waitFor();
  await page.getByText('Unable to load the list of currencies!').waitFor();
  await answer.letGo();
  await shown(page, 'currency-USD').first().waitFor();
});

test('after 20 seconds without an answer, people can press a button again', async () => {
  const page = await open();
  app.backend.state.devices.latest?.grants.set('Demo Shop', new Date());
  await page.evaluate(() => window.inside.Navigator.push('app.Settings.ThirdPartyApps.List'));
  await shown(page, 'app-Demo Shop').tap();
  // The screen has been opened in real time. From here on, the test can skip the wait for the
  // answer.
  await page.clock.install();
  const revoke = async () => {
    await shown(page, 'revoke-button').tap();
    await page.getByText("Yes, I'm sure").tap();
  };
  const revocation = holdAnswer(page, app, 'DELETE /third-party-permissions/{appId}');
  await revoke();
  await revocation.asked;
  await page.clock.fastForward(20_000);
  await page.getByText('Unable to revoke app access').waitFor();
  await page.getByText('OK', { exact: true }).tap();
  // Ends the silence, so that the same steps succeed the second time.
  app.backend.failures.forget();
  await revoke();
  await shown(page, 'revoke-button').waitFor({ state: 'detached' });

  // Functions can't be passed to `evaluate`, so the callbacks are made inside the page. The
  // address is plain text and can be handed over.
  await page.evaluate((destination) => {
    const nothing = () => {};
    const props = { destination, onContinue: nothing, onDismissed: nothing };
    void window.inside.Navigator.showOverlay('overlay.FlaggedDestination', props);
  }, accounts.scam.address);
  await shown(page, 'reason-input').fill('He is my brother');
  const reason = holdAnswer(page, app, 'POST /audit-trail/{destination}');
  await shown(page, 'continue-button').tap();
  await reason.asked;
  await page.clock.fastForward(20_000);
  await awaitToast(page, 'took too long to answer');
  app.backend.failures.forget();
  await shown(page, 'continue-button').tap();
  await shown(page, 'flagged-destination-overlay').waitFor({ state: 'detached' });
});

test('without an answer for any name, the events appear, and people can pay', async () => {
  const page = await open();
  await addAccount(page, alice);
  const call = 'GET /account-info/{address}';
  // So many repetitions that no lookup of a name gets an answer during this test, even if the app
  // asks again.
  app.backend.failNext({ call, until: () => new Promise(() => {}), times: 1000 });
  await shown(page, 'tab-Events').tap();
  await page.locator('[data-testid^="event-"]').filter({ visible: true }).first().waitFor();
  // Browsers have only six connections to one server, and the silent requests must not take them all.
  const addresses = Object.values(accounts).map(({ address }) => address);
  await page.evaluate(async (addresses) => {
    const { ResolverService } = window.inside;
    for (const address of addresses) void ResolverService.getAccountName(address);
    // Unlike the names, this is awaited: if the silent requests held all connections, it would not
    // return and the test would fail.
    await ResolverService.getAccountAdvisoryInfo(addresses[0] ?? '');
  }, addresses);
});

test('after a short silence of the backend, people can pay within seconds', async () => {
  const page = await open();
  await addAccount(page, alice);
  await page.clock.install();
  // Without a `call`, this applies to whatever the app asks the backend.
  app.backend.failNext({ until: () => new Promise(() => {}), times: 1000 });
  const earlier = app.backend.log.length;
  // Bob is left out because he receives the payment below. His details must be asked for after the
  // silence.
  const { bob, ...others } = accounts;
  const strangers = Object.values(others).slice(0, 8);
  await page.evaluate(
    (addresses) => {
      const { ResolverService } = window.inside;
      // `allSettled` also takes care of requests that fail, so none of them ends as an unhandled
      // rejection.
      void Promise.allSettled(addresses.map((address) => ResolverService.getAccountAdvisoryInfo(address)));
    },
    strangers.map(({ address }) => address),
  );
  // Browsers have only six connections to one server. All of them are lost.
  await expect.poll(() => app.backend.log.length - earlier).toBeGreaterThanOrEqual(6);
  // `runFor` fires timers in their order, including those that are set on the way, whereas
  // `fastForward` fires each due timer at most once.
  await page.clock.runFor(10_000);
  app.backend.failures.forget();

  await shown(page, 'send-button').tap();
  await shown(page, 'amount-input').fill('5');
  await shown(page, 'next-button').tap();
  await shown(page, 'destination-input').fill(bob.address);
  await shown(page, `recipient-${bob.address}`).waitFor();
  await shown(page, 'next-button').tap();
  // This is the limit that the test's name promises: the fees have five seconds on the page's
  // clock to get going.
  await page.clock.runFor(5000);
  await shown(page, 'fee-picker').waitFor();
});

test('if no node can list the planned events, people can try again instead of seeing an empty list', async () => {
  const page = await open();
  await addAccount(page, alice);
  // The error is repeated so often that trying other nodes doesn't help the app either.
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
  // Blocks only the code that reads QR codes, so the rest of the app starts normally.
  const prepare = (page: Page) => page.route('**/jsQR*', (route) => route.abort());
  const page = await open({ prepare, expected: /ERR_FAILED/ });
  await shown(page, 'tab-Actions').tap();
  const scan = page.getByText('Scan QR code');
  await scan.waitFor();
  // The menu must be on the screen before the server is lost, as its own code might not arrive
  // afterwards.
  await loseServer(page);
  await scan.tap();
  const reason = page.getByText('could not be loaded');
  await reason.waitFor();
  // Lifts both blocks. No tap follows, so the scanner has to notice by itself that its code can be
  // loaded now.
  await page.unrouteAll();
  await page.getByText('Choose a picture of a QR code').waitFor();
  await reason.waitFor({ state: 'detached' });
});
