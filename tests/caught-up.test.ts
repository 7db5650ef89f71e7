/**
 * What happens on the ledger while the app can't hear of it. Its screens are right soon afterwards, and nobody has to
 * refresh them.
 */
import type { Page } from 'playwright-core';
import { afterEach, expect, onTestFinished, test } from 'vitest';
import { AccountLib } from '#/ledger/account';
import type { PlannedFailure } from '../sandbox/backend/planned-failures';
import { accounts } from '../sandbox/fixtures/accounts';
import { signFor } from '../sandbox/ledger/signer';
import type { Weather } from '../sandbox/ledger/weather';
import { addAccount } from './support/accounts';
import { openBrowser } from './support/browser';
import { openLink } from './support/from-outside';
import { serveInside } from './support/inside';
import { openExchange } from './support/open-exchange';
import { wallets } from './support/wallet';

/**
 * Cuts a page off from the ledger, lets something happen there, ends the cut, and waits for the
 * screen to correct itself without a reload. The tests share one simulated app, so a planned
 * failure, a refusal or bad weather lasts until something clears it, either the way back in a test
 * or a cleanup hook. The order within a test matters: the cut comes before the event or the
 * question, and the way back comes after the page has demonstrably missed its answer. Otherwise a
 * normal first load would pass for catching up.
 */
const app = serveInside();
const open = wallets(app, openBrowser());

const shown = (page: Page, id: string) => page.getByTestId(id).filter({ visible: true });

/** Stops the page as browsers do with tabs in the background. */
async function freeze(page: Page, state: 'frozen' | 'active'): Promise<void> {
  // Goes through the browser's debugging protocol, because a page has no call of its own that
  // freezes it.
  const session = await page.context().newCDPSession(page);
  await session.send('Page.setWebLifecycleState', { state });
  await session.detach();
}

/** Moves the page to the background or to the front, as the app sees it. */
const turn = (page: Page, state: 'hidden' | 'visible') =>
  page.evaluate((value) => {
    // An own property hides the getter that the document inherits. It must be configurable, since
    // the same page is turned several times and a second definition with another value would
    // otherwise throw.
    Object.defineProperty(document, 'visibilityState', { value, configurable: true });
    // Replacing the value fires nothing by itself, so listeners have to be told.
    document.dispatchEvent(new Event('visibilitychange', { bubbles: true }));
  }, state);

/**
 * Returns an action for later, so that the tables below can name it without changing the weather
 * while they are being built.
 */
const nodeIs = (weather: Weather) => () => void app.ledger.node.weather.set('/', weather);
/**
 * The count is high enough to outlast the app's retries. A failure that brings its own `times`
 * overrides it, because it is spread last.
 */
const backendIs = (failure: PlannedFailure) => () => app.backend.failNext({ times: 10_000, ...failure });
/**
 * This promise never settles: a call that waits for it gets neither an answer nor an error. `away`
 * is the opposite case, in which a call fails at once with a 502.
 */
const silent = backendIs({ until: () => new Promise(() => {}) });
const away = backendIs({ status: 502, raw: 'Bad gateway' });
const backendIsBack = () => app.backend.failures.forget();
// Runs after failed tests too, so a test that stops between leaving and coming back doesn't pass
// its weather on to the next one.
afterEach(() => {
  app.ledger.node.weather.clear();
  app.ledger.refused.clear();
});

/**
 * The weather is cleared first, so that the extra ledger closes under normal conditions and gives
 * the page something new to hear.
 */
function nodeGoesOn(): void {
  app.ledger.node.weather.clear();
  app.ledger.node.closeLedger();
}

// The row with the late ledger has no way back: its weather stays until the test ends, and the
// screens must become right in spite of it.
test.each<[string, leave: (page: Page) => unknown, comeBack: (page: Page) => unknown]>([
  ['the node stands still', nodeIs({ isStuck: true }), nodeGoesOn],
  ['the node tells of it before it has the ledger', nodeIs({ ledgersLate: 1 }), () => {}],
  ['the backend is silent', silent, backendIsBack],
  ['the backend is away', away, backendIsBack],
  ['the tab is hidden', (page) => turn(page, 'hidden'), (page) => turn(page, 'visible')],
  ['the tab is frozen', (page) => freeze(page, 'frozen'), (page) => freeze(page, 'active')],
])('each screen is right by itself after something has happened while %s', async (_, leave, comeBack) => {
  const { ledger, backend } = app;
  const page = await open({ permissions: ['notifications'], expected: /502/ });
  // A new account for each row keeps balances and events of earlier rows out of the counts below.
  const { address = '', secret } = AccountLib.generate.familySeed();
  ledger.node.fund(address);
  await addAccount(page, { address, seed: secret.familySeed, name: 'Everyday' });
  const spendable = (amount: string) => shown(page, 'account-native-balance').getByText(amount, { exact: true });
  await spendable('99').waitFor();

  /** Somebody pays, and asks for a signature. */
  const miss = async () => {
    await leave(page);
    const payment = { TransactionType: 'Payment', Destination: address, Amount: '7000000' } as const;
    // Submitting alone isn't enough for the payment to be final. The ledger that closes next
    // contains it, still before the page comes back.
    const { hash } = ledger.node.ledger().submit(signFor(ledger.node.ledger(), accounts.bob.seed, payment));
    ledger.node.closeLedger();
    const request = backend.createRequest({ request_json: { TransactionType: 'AccountSet' } });
    // The page may still be opening its stream of messages.
    await expect.poll(() => backend.push(request)).toBe(true);
    await comeBack(page);
    // Locators look nothing up until they are used, so the caller may open the right tab first.
    return { payment: shown(page, `event-${hash}`), request: shown(page, `sign-request-${request.uuid}`) };
  };
  await miss();
  // 99 XRP were spendable, and 7,000,000 drops are 7 XRP, which makes 106.
  await spendable('106').waitFor();
  // The expected number comes from the backend's own state. Without a device it would be
  // undefined, and the wait below would fail rather than pass by accident.
  const { devices, requests } = backend.state;
  const pending = devices.latest && requests.pendingOf(devices.latest).length;
  await shown(page, 'tab-Events').getByText(String(pending), { exact: true }).waitFor();

  await shown(page, 'tab-Events').tap();
  // The list must have loaded before the second cut. Otherwise its first load could fetch what was
  // missed.
  await page.locator('[data-testid^="event-"]').filter({ visible: true }).first().waitFor();
  const { payment, request } = await miss();
  await payment.getByText('Bob').waitFor();
  await request.waitFor();
  // The end of a long list is drawn a moment later.
  await expect.poll(() => page.locator('[data-testid^="event-"]').filter({ visible: true }).count()).toBe(3);
});

test.each([
  ['Events', 'GET /pending-payloads', 'Maya', 'silent', silent],
  ['Events', 'GET /account-info/{address}', 'Maya', 'away', away],
  ['Kiplets', 'GET /kiplet/store/v1/{category}', 'Split the bill', 'silent', silent],
  ['Kiplets', 'GET /kiplet/store/v1/{category}', 'Split the bill', 'away', away],
])(
  '%s asked %s in vain, and shows "%s" by itself when the backend is no longer %s',
  async (tab, call, text, _, leave) => {
    const { backend } = app;
    const page = await open({ expected: /502/ });
    await addAccount(page, accounts.alice);
    // Adding the account may already have made the same call, so the search starts behind the
    // entries logged so far.
    const earlier = backend.log.length;
    leave();
    await shown(page, `tab-${tab}`).tap();
    // The backend may return only after the question has reached it. If it came back sooner, the
    // first attempt could succeed and nothing would need repair.
    await expect.poll(() => backend.log.slice(earlier).some((entry) => entry.call === call)).toBe(true);
    backendIsBack();
    await page.getByText(text).filter({ visible: true }).first().waitFor();
  },
);

test('details that were opened while the backend was away warn of a fraud by themselves when it is back', async () => {
  const { node } = app.ledger;
  const { alice, scam } = accounts;
  const page = await open({ expected: /502/ });
  await addAccount(page, alice);
  const payment = { TransactionType: 'Payment', Destination: alice.address, Amount: '1000000' } as const;
  const { hash } = node.ledger().submit(signFor(node.ledger(), scam.seed, payment));
  node.closeLedger();
  await shown(page, 'tab-Events').tap();
  const event = shown(page, `event-${hash}`);
  await event.waitFor();
  const earlier = app.backend.log.length;
  away();
  await event.tap();
  // The app tries twice.
  const questions = () => app.backend.log.slice(earlier).filter(({ call }) => call.includes('advisory'));
  // Waits until both attempts are used up, so a warning that appears later can't come from the
  // ordinary retry.
  await expect.poll(() => questions().length).toBe(2);
  backendIsBack();
  await shown(page, 'advisory-alert').waitFor();
});

const openPayment = (page: Page) => {
  const payment = { TransactionType: 'Payment', Destination: accounts.bob.address, Amount: '1000000' };
  return openLink(page, app.backend.createRequest({ request_json: payment }).link);
};

const openSale = (page: Page) => {
  const { entries } = app.ledger.node.ledger();
  // The key of an entry is the ID that the transaction needs. Without any offer it stays
  // undefined.
  const [NFTokenSellOffer] = [...entries].find(([, entry]) => entry.LedgerEntryType === 'NFTokenOffer') ?? [];
  const sale = { TransactionType: 'NFTokenAcceptOffer', NFTokenSellOffer };
  return openLink(page, app.backend.createRequest({ request_json: sale }).link);
};

test.each([
  ['sale', 'ledger_entry', openSale, 'Unable to find the offer object!', 'Owner'],
  ['fee', 'fee', openPayment, 'Unable to load the network fee!', 'LOW'],
  ['price', 'book_offers', openExchange, 'Unable to verify the token exchange rate', 'Minimum received'],
])(
  'a %s that the node did not tell appears by itself when the app has another one',
  async (_, command, openScreen, complaint, content) => {
    const { node, hangUp } = app.ledger;
    const page = await open({ expected: /WebSocket connection/ });
    await addAccount(page, accounts.alice);
    // The hook above doesn't clear failures of the node, so this does, even if the complaint never
    // appears.
    onTestFinished(() => node.failures.forget());
    node.failNext({ command, error: 'invalidParams', times: 1000 });
    await openScreen(page);
    const read = (text: string) => page.getByText(text).filter({ visible: true }).first().waitFor();
    await read(complaint);
    // The failures must be gone before the connection breaks. The app asks again once it is
    // reconnected, and would otherwise get the same error.
    node.failures.forget();
    hangUp();
    await read(content);
  },
);

test("a review that was opened without a node names the user's contact by itself when there is one", async () => {
  const { ledger, backend } = app;
  const { alice, bob } = accounts;
  const page = await open({ expected: /WebSocket connection/ });
  await addAccount(page, alice);
  const contact = { id: '1', address: bob.address, name: 'Mum', destinationTag: '' };
  await page.evaluate((record) => window.inside.ContactRepository.add(record), contact);
  // Refusing comes before hanging up, or the app could reconnect in between and ask the ledger
  // after all.
  ledger.refused.add('/');
  ledger.hangUp();
  const payment = { TransactionType: 'Payment', Destination: bob.address, DestinationTag: 5, Amount: '1000000' };
  await openLink(page, backend.createRequest({ request_json: payment }).link);
  // Only the ledger knows whether the tag could mean somebody else.
  await page.getByText('Bob', { exact: true }).waitFor();
  ledger.refused.clear();
  await page.getByText('Mum', { exact: true }).waitFor();
});
