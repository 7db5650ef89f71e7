/**
 * The home screen. All that it shows must belong to the same account and network at every moment.
 */
import type { Locator, Page } from 'playwright-core';
import { expect, onTestFinished, test } from 'vitest';
import { AccountLib } from '#/ledger/account';
import { accounts, type KnownAccount } from '../sandbox/fixtures/accounts';
import { uriTokenKey } from '../sandbox/ledger/keys';
import { signFor } from '../sandbox/ledger/signer';
import { addAccount } from './support/accounts';
import { openBrowser } from './support/browser';
import { holdAnswer } from './support/hold-answer';
import { serveInside } from './support/inside';
import { setForTest } from './support/set-for-test';
import { awaitToast } from './support/toast';
import { wallets } from './support/wallet';

/**
 * Every test in the file works on this one handle: `app.backend` answers or fails the wallet's
 * calls, and `app.ledger.node` takes transactions and closes ledgers. Where a test needs something
 * to hold from the first load, it must arrange it here before the account is added.
 */
const app = serveInside();
const open = wallets(app, openBrowser());
const { alice, bank, bob } = accounts;

/**
 * Playwright refuses to act on a locator that matches several elements, so elements with the same
 * id on hidden screens are filtered out. The locator is evaluated afresh at each use, and a count
 * of 0 may mean either hidden or absent.
 */
const shown = (page: Page, id: string) => page.getByTestId(id).filter({ visible: true });
const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).tap();

/**
 * The ids come back in document order, which is what the tests of ordering compare. It doesn't
 * wait for rows and gives an empty list if there are none, so callers poll or wait for a row
 * first.
 */
const idsOf = (rows: Locator) => rows.evaluateAll((all) => all.map((row) => row.getAttribute('data-testid')));

/**
 * Accounts are added one after another, because all of them work on the same page. Without
 * arguments the wallet has no account yet, which lets a test hold an answer before it adds one.
 */
async function openWallet(...known: KnownAccount[]): Promise<Page> {
  // The browser logs these when the app leaves a network before it has answered, and when the backend fails.
  const expected = /WebSocket is closed before|status of 500/;
  const page = await open({ permissions: ['notifications'], expected });
  for (const account of known) await addAccount(page, account);
  return page;
}

test('after a new account is funded, its balance appears by itself', async () => {
  // A new key pair at each run guarantees that the ledger doesn't know the account yet. The empty
  // default only satisfies the type of the address.
  const { address = '', secret } = AccountLib.generate.familySeed();
  const page = await openWallet();
  await shown(page, 'add-account-button').waitFor();
  await addAccount(page, { address, seed: secret.familySeed, name: 'Everyday' });
  await page.getByText('an initial deposit of at least 1 XRP').waitFor();
  await shown(page, 'show-account-qr-button').waitFor();

  await shown(page, 'activate-account-button').tap();
  const kiplet = page.frameLocator('iframe');
  await kiplet.getByRole('button', { name: 'Fund this account' }).tap();
  await kiplet.getByText('Your account is active').waitFor();
  await press(page, 'Back');
  // The exact match matters: a balance of 199 or 99.5 would also contain these digits.
  await shown(page, 'account-native-balance').getByText('99', { exact: true }).waitFor();
  await shown(page, 'send-button').waitFor();
  // `count` doesn't wait, so this must follow the wait for the send button, which shows that the
  // screen has changed to that of an active account.
  expect(await shown(page, 'show-account-qr-button').count()).toBe(0);

  // Without a price, the app must not show a value of 0.
  app.backend.failNext({ call: 'GET /rates/{currency}', raw: '{}' });
  // The tap asks for the price, so the failing answer has to be in place before it. The answer is
  // valid JSON without a rate, and after the toast the balance must still read 99.
  await shown(page, 'account-native-balance').tap();
  await awaitToast(page, 'Unable to fetch currency rate');
  await shown(page, 'account-native-balance').getByText('99', { exact: true }).waitFor();
});

test('nobody reads that an account has nothing before the ledger has told', async () => {
  const page = await openWallet();
  // The hold must exist before the account is added, or the answer could slip through and the
  // check for the empty view would prove nothing.
  const tokens = holdAnswer(page, app, 'account_objects');
  await addAccount(page, bob);
  await tokens.asked;
  await shown(page, 'account-native-balance').waitFor();
  // At this moment the balance is visible while the tokens are still unanswered. That is exactly
  // when a list without data could be mistaken for an empty one.
  expect(await shown(page, 'tokens-list-empty-view').count()).toBe(0);
  await tokens.letGo();
  await page.getByText('USD').first().waitFor();

  const account = holdAnswer(page, app, 'account_info');
  // The page's clock is replaced before the switch, so that the timers started by the switch
  // belong to the fake clock and can be skipped forward.
  await page.clock.install();
  await page.evaluate(async () => {
    const { NetworkRepository, NetworkService } = window.inside;
    const network = NetworkRepository.findOne({ key: 'TESTNET' });
    // The check satisfies the type. Without such a network nothing would switch, and the wait for
    // `account.asked` below would run into the time limit of the test.
    if (network) await NetworkService.switchNetwork(network);
  });
  await account.asked;
  await shown(page, 'home-tab-view').getByRole('progressbar').waitFor();
  // Twenty seconds pass for the page at once, so its own time limit for the request expires while
  // the answer is still held.
  await page.clock.fastForward(20_000);
  await shown(page, 'home-tab-view').getByText('Unable to fetch account info').waitFor();
  await press(page, 'Try again');
  // The answer is still held after the second try, so the progress bar must come back. Only then
  // is the answer let go, and the balance has to replace the bar.
  await shown(page, 'home-tab-view').getByRole('progressbar').waitFor();
  await account.letGo();
  await shown(page, 'account-native-balance').waitFor();
});

test('an account that is only a regular key leads to its owners, except to those that are hidden', async () => {
  const { address = '', secret } = AccountLib.generate.familySeed();
  const page = await openWallet({ address, seed: secret.familySeed, name: 'Key' }, alice, bob);
  const ledger = app.ledger.node.ledger();
  // This is registered before the first transaction, so the ledgers are replaced even if a later
  // step of the test fails. Otherwise Alice and Bob would keep their regular keys for the tests
  // that follow.
  onTestFinished(() => app.ledger.node.replaceLedgers());
  for (const { seed } of [alice, bob]) {
    // Each owner signs for itself with its own seed. The new account is merely named as the key
    // and signs nothing.
    ledger.submit(signFor(ledger, seed, { TransactionType: 'SetRegularKey', RegularKey: address }));
  }
  // The wallet is already open when the ledger closes, so it has to learn of its owners while it
  // runs.
  app.ledger.node.closeLedger();
  // Inside this callback `address` is Bob's, passed as the argument, and not the address of the
  // key account from the top of the test.
  await page.evaluate((address) => window.inside.AccountRepository.update({ address, hidden: true }), bob.address);
  const hidden = shown(page, `regular-key-${bob.address}`);
  await hidden.getByText('Hidden').waitFor();
  // The row of a hidden owner is shown but has no role, so it isn't offered as a button. Alice's
  // row, in contrast, is tapped and leads to her account.
  expect(await hidden.getAttribute('role')).toBeNull();
  await shown(page, `regular-key-${alice.address}`).tap();
  await shown(page, 'account-address-text').getByText(alice.address).waitFor();
});

/** Returns the space between the edge of a button and its content in pixels, on the narrower side. */
const room = (button: Locator) =>
  button.evaluate((element) => {
    const box = element.getBoundingClientRect();
    const content = document.createRange();
    // A range measures the text and icons themselves, while the box of the child element could be
    // wider than what it contains. A button without child elements is measured by its own
    // contents.
    content.selectNodeContents(element.lastElementChild ?? element);
    const { left, right } = content.getBoundingClientRect();
    // With a button from 100 to 200 and content from 112 to 185, the sides leave 12 and 15, so the
    // result is 12. Content that sticks out gives a negative number: a left edge at 95 gives -5.
    return Math.min(left - box.left, box.right - right);
  });

test('the swap button appears as soon as the backend allows swaps, and long labels still have room', async () => {
  const page = await openWallet(alice);
  await shown(page, 'send-button').waitFor();
  // This is the state before the backend allows swaps. It is read after the send button is
  // visible, because `count` would also be 0 on a screen that isn't drawn yet.
  expect(await shown(page, 'swap-button').count()).toBe(0);
  setForTest(app.backend.state, { swapNetworks: 'MAINNET' });
  // News from the ledger would also redraw the screen, so the ledger is paused.
  setForTest(app.ledger.node, { isPaused: true });
  // The delay lets the page draw itself before the backend has answered. The button must then
  // appear because of the answer, not because the answer happened to come first.
  app.backend.failNext({ call: 'POST /ping', delayMs: 1000 });
  await page.evaluate(async () => {
    window.inside.CoreRepository.saveSettings({ language: 'bg' });
    // The reload below reads the settings from the disk, so the language must have been written
    // completely by then.
    await window.inside.disk.settled();
  });
  await page.reload();
  await shown(page, 'swap-button').waitFor();
  // Bulgarian labels are the long ones here. Polling gives the layout time to settle, and more
  // than 3 pixels must remain on the narrower side of both buttons.
  for (const id of ['send-button', 'request-button']) await expect.poll(() => room(shown(page, id))).toBeGreaterThan(3);
});

test('on a narrow phone, the button beside the heading of the tokens leaves it enough room', async () => {
  // `openWallet` has no option for the size of the screen, so this test opens the page directly.
  const page = await open({ viewport: { width: 320, height: 568 } });
  await addAccount(page, alice);
  // Both texts are long in Italian.
  await page.evaluate(async () => {
    window.inside.CoreRepository.saveSettings({ language: 'it' });
    await window.inside.disk.settled();
  });
  await page.reload();
  const heading = shown(page, 'category-title').getByText('Risorse digitali');
  await shown(page, 'add-token-button').getByText('Aggiungi una risorsa digitale').waitFor();
  // The computed size is a text such as "12px", from which `parseFloat` takes 12. A heading that
  // had shrunk to 10.5px to make room for the button would fail the check below.
  const sizeOf = () => heading.evaluate((element) => Number.parseFloat(getComputedStyle(element).fontSize));
  await expect.poll(sizeOf).toBeGreaterThan(11);
});

/** Returns where the pictures before the tokens' names end. A pool has two pictures side by side. */
const picturesEnd = (rows: Locator) =>
  rows.evaluateAll((all) =>
    all.map((row) => {
      const pictures = [...row.querySelectorAll('img')].map((picture) => picture.getBoundingClientRect());
      // Only pictures that start in the left quarter count, so others further right in the row
      // don't matter. On a screen 400 pixels wide, pictures that start at 16 and 40 count and one
      // at 350 doesn't. If those two end at 48 and 72, the result is 72. A row without such
      // pictures gives -Infinity.
      return Math.max(...pictures.filter(({ left }) => left < innerWidth / 4).map(({ right }) => right));
    }),
  );

test('a network with an invalid colour has a visible dot', async () => {
  const page = await openWallet(alice);
  await page.evaluate(async () => {
    const { disk, NetworkRepository, NetworkService } = window.inside;
    await NetworkRepository.update({ id: NetworkService.getNetwork().id, color: 'bluish' });
    // The changed colour must be on the disk before the reload, since the reload makes the app
    // start from what is stored.
    await disk.settled();
  });
  await page.reload();
  const dot = shown(page, 'network-dot').first();
  const color = await dot.evaluate((element) => getComputedStyle(element).backgroundColor);
  // Browsers drop a colour that they can't parse, and an element without a background computes to
  // this fully transparent value. Any other colour passes.
  expect(color).not.toBe('rgba(0, 0, 0, 0)');
});

test('while amounts are hidden, icons have no colours, and a button explains the balance', async () => {
  const page = await openWallet(alice);
  await page.evaluate(() => window.inside.CoreRepository.saveSettings({ discreetMode: true }));
  // `nth` counts from 0, so this is the second picture in the row.
  const icon = shown(page, 'native-currency').locator('img').nth(1);
  // A picture without a filter computes to "none". The setting was changed without a reload, so
  // the test polls until the screen has followed.
  await expect.poll(() => icon.evaluate((picture) => getComputedStyle(picture).filter)).not.toBe('none');
  await shown(page, 'explain-balance-button').tap();
  await page.getByText('Total Reserved').waitFor();
});

test('the pictures of a token appear as soon as their server answers again', async () => {
  const page = await open({ permissions: ['notifications'], expected: /ERR_FAILED/ });
  const pictures = /\/(avatar|pictures)\//;
  // The route is set before the account is added, so the first attempt at each picture fails.
  await page.route(pictures, (route) => route.abort());
  await addAccount(page, alice);
  const token = page.getByTestId(`${bank.address}.USD`);
  const loaded = () =>
    token.locator('img').evaluateAll((all) => all.filter((each) => (each as HTMLImageElement).naturalWidth > 0).length);
  await token.waitFor();
  // A picture that hasn't loaded has a natural width of 0. This confirms that the blockade works,
  // without which the last line would prove nothing.
  expect(await loaded()).toBe(0);
  await page.unroute(pictures);
  // Nothing reloads the page here, so both pictures can only load if the app asks for them again
  // by itself.
  await expect.poll(loaded).toBe(2);
});

test('tokens keep the order that the user has chosen, and can be found by name', async () => {
  const page = await openWallet(alice);
  const list = shown(page, 'token-list-container');
  // Addresses on the ledger begin with "r", and the id of a token joins issuer and currency with a
  // dot. This selects the rows of tokens and leaves out the native asset.
  const rows = list.locator('[data-testid^="r"][data-testid*="."]');
  const tokens = () => idsOf(rows);
  await expect.poll(() => rows.count()).toBeGreaterThan(2);
  // The row of the pool must have its second picture before the ends are measured, because that
  // picture lies furthest right.
  await rows.filter({ hasText: 'LP' }).locator('img').nth(1).waitFor({ state: 'attached' });
  // All ends fall into one value of the set if the names of the tokens start in line, whether a
  // row has one picture or two.
  await expect.poll(async () => new Set(await picturesEnd(rows)).size).toBe(1);
  const [first, second, third, ...others] = await tokens();

  await press(page, 'Change the order');
  // The first row has no such button, so this one belongs to the third row.
  await list.getByRole('button', { name: 'Move to the top' }).nth(1).tap();
  // A button inside another button is invalid for assistive technology. It is checked here because
  // each row shows its extra buttons while the order is being changed.
  expect(await list.locator('[role=button] [role=button], button button').count()).toBe(0);
  // Moving the third row to the top turns a, b, c, d into c, a, b, d. The others keep their order.
  const order = [third, first, second, ...others];
  await expect.poll(tokens).toEqual(order);
  await shown(page, 'reorder-save-button').tap();
  await shown(page, 'reorder-save-button').waitFor({ state: 'detached' });
  // Without this wait the reload could come before the new order is stored, and the check after it
  // would depend on timing.
  await page.evaluate(() => window.inside.disk.settled());
  await page.reload();
  await expect.poll(tokens).toEqual(order);

  await page.getByPlaceholder('Filter').fill('euro');
  await expect.poll(() => rows.count()).toBe(1);
  // The favourites replace the search: the field becomes empty, and no row remains because no
  // token is a favourite. Typing again leaves the favourites, so clearing the field afterwards
  // brings back all tokens in the chosen order.
  await press(page, 'Favorite');
  await expect.poll(() => rows.count()).toBe(0);
  expect(await page.getByPlaceholder('Filter').inputValue()).toBe('');
  await page.getByPlaceholder('Filter').fill('u');
  await page.getByPlaceholder('Filter').fill('');
  await expect.poll(tokens).toEqual(order);
});

/**
 * Records what the page shows of the account and its native asset, at each change. Returns a function that reads the
 * record.
 */
async function watch(page: Page): Promise<() => Promise<string[]>> {
  // The handle points to the set that lives in the page, so the returned function sees what was
  // added since. A reload of the page would end the record.
  const seen = await page.evaluateHandle(() => {
    const texts = new Set<string>();
    const look = () => {
      const parts = ['account-address-text', 'native-currency'].map((id) => `[data-testid="${id}"]`);
      // The set keeps each text once. An element that is missing contributes an empty text, so a
      // moment without a balance is also recorded.
      texts.add(parts.map((part) => document.querySelector(part)?.textContent).join(' '));
    };
    // The observer runs after each batch of changes and before the browser paints, so no state
    // that people could see escapes it. Polling from the test could miss a short one.
    new MutationObserver(look).observe(document, { subtree: true, childList: true, characterData: true });
    return texts;
  });
  return () => seen.evaluate((texts) => [...texts]);
}

/**
 * Both values are looked up in the wallet's own storage, and `network` is compared with the key of
 * a network, such as XAHAU.
 */
interface Place {
  address: string;
  network: string;
}

/**
 * All places are visited within a single call into the page, so the switches follow each other
 * without a pause for the test. Nothing waits for a balance: callers do that themselves. An
 * address or network that the wallet doesn't know is skipped silently.
 */
const goTo = (page: Page, places: Place[]) =>
  page.evaluate(async (all) => {
    const { AccountRepository, CoreRepository, NetworkRepository, NetworkService } = window.inside;
    for (const { address, network } of all) {
      const [account, chosen] = [AccountRepository.findOne({ address }), NetworkRepository.findOne({ key: network })];
      // The account changes first, so for a moment the new account is on the old network. The test
      // of quick switches can accept this, because its places include each pair of the two
      // accounts and networks.
      if (account) CoreRepository.setDefaultAccount(account);
      if (chosen) await NetworkService.switchNetwork(chosen);
    }
  }, places);

test('after quick switches of account and network, the balance always belongs to the account and network shown', async () => {
  const page = await openWallet(alice, bob);
  // The order is Alice on XAHAU, Alice on MAINNET, Bob on XAHAU, Bob on MAINNET. Neighbours differ
  // in their network, so waiting for the name of the asset can't be satisfied by the balance of
  // the place before.
  const places = [alice, bob].flatMap(({ address }) => ['XAHAU', 'MAINNET'].map((network) => ({ address, network })));
  const native = shown(page, 'native-currency');
  const right: string[] = [];
  for (const place of places) {
    await goTo(page, [place]);
    await native.getByText(place.network === 'XAHAU' ? 'XAH' : 'XRP', { exact: true }).waitFor();
    // The text has the same form as those that `watch` records, address, space, native asset, so
    // that the two can be compared directly.
    right.push(`${place.address} ${await native.textContent()}`);
  }
  // If two places showed the same text, a balance from the wrong place could go unnoticed.
  expect(new Set(right).size).toBe(places.length);

  const seen = await watch(page);
  // The delayed answers arrive when the app has already moved on, which is the moment when a late
  // balance could land on the wrong account.
  app.ledger.node.failNext({ command: 'account_info', delayMs: 300, times: 4 });
  // The way there and back visits eight places and ends where it began, at Alice on XAHAU. That is
  // the account funded next, and the first entry of `right`.
  await goTo(page, [...places, ...places.toReversed()]);
  // The app must also show news of the account and network that are selected in the end.
  app.ledger.node.fund(alice.address, 1000, 'XAHAU');
  // Another 1000 turns 1,9xx into 2,9xx. The address before the amount can't match, because
  // addresses contain no comma.
  const funded = right[0]?.replace('1,9', '2,9') ?? '';
  await expect.poll(seen).toContain(funded);
  // Each recorded text must be one of the known right ones. Comparing with an empty list makes a
  // failure print the wrong texts.
  expect((await seen()).filter((text) => ![...right, funded].includes(text))).toEqual([]);
});

test('after a switch of accounts the amounts are still in the currency, and the search is empty', async () => {
  const page = await openWallet(alice, bob);
  const balance = shown(page, 'account-native-balance');
  const inXRP = await balance.textContent();
  const price = holdAnswer(page, app, 'GET /rates/{currency}');
  await balance.tap();
  await price.asked;
  // People can still read their balance while the price loads.
  expect(await balance.textContent()).toBe(inXRP);
  await price.letGo();
  await balance.getByText('$').waitFor();
  const ofAlice = await balance.textContent();
  await page.getByPlaceholder('Filter').fill('euro');
  await goTo(page, [{ address: bob.address, network: 'MAINNET' }]);
  // Waiting for a different text makes sure that Alice's amount is gone before the currency and
  // the search field are checked.
  await expect.poll(() => balance.textContent()).not.toBe(ofAlice);
  expect(await balance.textContent()).toContain('$');
  expect(await page.getByPlaceholder('Filter').inputValue()).toBe('');
});

test("each network's balance of a token is right at once, even without a node and after a restart", async () => {
  const ledger = app.ledger.node.ledger('XAHAU');
  const Amount = { currency: 'USD', issuer: bank.address, value: '7' };
  // The extra 7 dollars exist on XAHAU alone, so the two networks differ in this balance. They are
  // sent before the wallet opens, so it is loaded with them.
  ledger.submit(signFor(ledger, bank.seed, { TransactionType: 'Payment', Destination: alice.address, Amount }));
  app.ledger.node.closeLedger('XAHAU');
  const page = await openWallet(alice);
  const read = async (network: string) => {
    await goTo(page, [{ address: alice.address, network }]);
    const asset = network === 'XAHAU' ? 'XAH' : 'XRP';
    await shown(page, 'native-currency').getByText(asset, { exact: true }).waitFor();
    // The filter waits until the row has its full name, so that texts read at different times are
    // comparable.
    return shown(page, `${bank.address}.USD`).filter({ hasText: 'US dollar' }).textContent();
  };
  const networks = ['XAHAU', 'MAINNET', 'XAHAU'];
  const right = [await read('XAHAU'), await read('MAINNET')];
  expect(right[0]).not.toBe(right[1]);

  setForTest(app.ledger.node, { isPaused: true });
  // `indexOf` finds the first match, so the second XAHAU is also compared with `right[0]`. There
  // is no polling on purpose: the first text read after the switch must be right already.
  for (const network of networks) expect(await read(network)).toBe(right[networks.indexOf(network)]);
  // The node is still paused, so after the reload the balances can only come from what the browser
  // has kept.
  await page.reload();
  await shown(page, 'native-currency').waitFor();
  for (const network of networks) expect(await read(network)).toBe(right[networks.indexOf(network)]);
});

async function openNFTs(page: Page): Promise<void> {
  await shown(page, 'category-title').tap();
  await shown(page, 'category-NFTs').tap();
  // Keys have no effect on the list until the overlay has closed.
  await shown(page, 'category-NFTs').waitFor({ state: 'detached' });
}

test('shows only the NFTs of the selected network, and if the backend fails, only their names are missing', async () => {
  const page = await openWallet(alice);
  const rows = shown(page, 'nft-list-container').locator('[data-testid^="nft-"]');
  const ids = () => idsOf(rows);
  app.backend.failNext({ call: 'POST /nft-details', status: 500 });
  // The wait begins before the list is opened, because a response that came earlier would be
  // missed.
  const failure = page.waitForResponse((response) => response.status() === 500);
  await openNFTs(page);
  await failure;
  // Without details from the backend, the shortened id stands in for the name. The NFT itself
  // stays in the list.
  await rows.getByText('000803E865...').waitFor();
  const name = rows.getByText('Harbour at dawn');
  expect(await name.count()).toBe(0);
  const refresh = page.getByRole('button', { name: 'Refresh' });
  await refresh.press('Enter');
  await name.waitFor();
  // People who use a keyboard must not lose their place: the focus has to be on the button after
  // the refresh too.
  await refresh.and(page.locator(':focus')).waitFor();
  await name.tap();
  await shown(page, 'kiplet-browser-modal').getByRole('heading', { name: 'Harbour at dawn' }).waitFor();
  await shown(page, 'close-button').tap();

  const idsOnMainNetwork = await ids();

  // Redraws all screens, as after a change of the language or theme.
  const drawn = await shown(page, 'nft-list-container').elementHandle();
  await page.evaluate(() => window.inside.Navigator.reRender());
  // An element that has left the document counts as hidden. This proves that the old list is gone,
  // so the ids read next come from the new one.
  await drawn?.waitForElementState('hidden');
  await expect.poll(ids).toEqual(idsOnMainNetwork);

  await goTo(page, [{ address: alice.address, network: 'XAHAU' }]);
  await openNFTs(page);
  await rows.first().waitFor();
  // A row is awaited first, because an empty list would have nothing in common with the other
  // network either.
  expect((await ids()).filter((id) => idsOnMainNetwork.includes(id))).toEqual([]);
  await goTo(page, [{ address: alice.address, network: 'MAINNET' }]);
  await expect.poll(ids).toEqual(idsOnMainNetwork);
});

test('a token that somebody sends together with money appears by itself among the NFTs', async () => {
  const page = await openWallet(alice);
  await goTo(page, [{ address: alice.address, network: 'XAHAU' }]);
  await openNFTs(page);
  const rows = shown(page, 'nft-list-container').locator('[data-testid^="nft-"]');
  // The list is open and filled before the token is sent, so its arrival must change a list that
  // is already on the screen.
  await rows.first().waitFor();
  const ledger = app.ledger.node.ledger('XAHAU');
  const remittance = { TransactionType: 'Remit', Destination: alice.address, MintURIToken: { URI: 'ABCD' } } as const;
  expect(ledger.submit(signFor(ledger, bob.seed, remittance)).result).toBe('tesSUCCESS');
  app.ledger.node.closeLedger('XAHAU');
  // The id is computed from the issuer and the URI, the same values as in the remittance, so no
  // other NFT can satisfy the wait.
  await shown(page, `nft-${uriTokenKey(bob.address, 'ABCD')}`).waitFor();
});

test('a balance follows the ledger after the browser has translated the page', async () => {
  const page = await openWallet(alice);
  const balance = shown(page, 'account-native-balance');
  await balance.getByText(/^1,9/).waitFor();
  await page.evaluate(() => {
    const texts = document.createTreeWalker(document.body, NodeFilter.SHOW_TEXT);
    const all: Text[] = [];
    // All text nodes are collected before the first is replaced, because a walker loses its way
    // when its current node leaves the document.
    while (texts.nextNode()) all.push(texts.currentNode as Text);
    for (const text of all) {
      const translation = document.createElement('font');
      translation.textContent = text.data;
      // Translation in the browser takes the original text node out of the page, in the same way
      // as here. An app that goes on writing into that node would leave the old balance on the
      // screen.
      text.replaceWith(translation);
    }
  });
  app.ledger.node.fund(alice.address, 1000);
  await balance.getByText(/^2,9/).waitFor();
});
