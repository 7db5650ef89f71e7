/**
 * The app for people who see little or nothing: each main screen must pass an automatic accessibility check, and screen
 * readers must hear what happens.
 */
import { readFile } from 'node:fs/promises';
import type { AxeResults } from 'axe-core';
import type { Locator, Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { accounts } from '../sandbox/fixtures/accounts';
import { addAccount } from './support/accounts';
import { openBrowser } from './support/browser';
import { lockApp, openLink } from './support/from-outside';
import { holdAnswer } from './support/hold-answer';
import { serveInside } from './support/inside';
import { forgetPress } from './support/look-first';
import { passcode } from './support/new-user';
import { openExchange } from './support/open-exchange';
import { pressUntil } from './support/press-until';
import { acceptReview } from './support/sign-review';
import { drag } from './support/touch';
import { wallets } from './support/wallet';

/**
 * Drives the served app in a browser and checks what assistive technology would get from it. All
 * tests share this one app and browser, but each opens its own page. They move around by test ids,
 * roles and `window.inside`, and the functions of type `Go` are the reusable routes. Tests of
 * speech call `listen` before the action, then poll its growing list. Tests of the focus wait for
 * `:focus`, some with the page's clock stopped, and tests of low windows measure positions with
 * `isWithin`.
 */
const app = serveInside();
const browser = openBrowser();
const open = wallets(app, browser);
const { alice, bob, bank, shop, suspect } = accounts;

/**
 * The filter skips hidden elements with the same test id. The locator is looked up again at each
 * use, so it can be created before its element exists.
 */
const shown = (page: Page, id: string) => page.getByTestId(id).filter({ visible: true });

type Go = (page: Page) => Promise<unknown>;

const tap =
  (...ids: string[]): Go =>
  async (page) => {
    // The taps run one after the other, and each waits for its element. A later id may therefore
    // belong to a screen that the earlier tap opens. Without `first()`, Playwright would refuse to
    // tap when several elements match.
    for (const id of ids) await shown(page, id).first().tap();
  };
/**
 * The `void` drops the result of `push`, so this doesn't wait for the navigation, and callers must
 * wait for the new screen themselves. The id is passed as an argument because the inner function
 * runs in the page, where variables of the test don't exist. The cast only satisfies the type; any
 * screen id may be given.
 */
const push =
  (id: string): Go =>
  (page) =>
    page.evaluate((id) => void window.inside.Navigator.push(id as 'app.Account.List'), id);
/**
 * Creates a new request in the backend at each call, and opens it by its link as if it came from
 * outside. It returns when the fee picker is visible, so the caller can go on to accept the
 * request at once.
 */
const ask =
  (request_json: object): Go =>
  async (page) => {
    await openLink(page, app.backend.createRequest({ request_json: { ...request_json }, submit: true }).link);
    await shown(page, 'fee-picker').waitFor();
  };
/**
 * The XRP Ledger writes amounts of XRP as strings of drops, a millionth each, so this pays 18.4
 * XRP.
 */
const payment = { TransactionType: 'Payment', Destination: shop.address, Amount: '18400000' };
/**
 * `TakerGets` is what the account gives away: 250 XRP in drops, for 131.2 USD. A token amount is
 * an object with its issuer, and its value isn't in drops.
 */
const offer = {
  TransactionType: 'OfferCreate',
  TakerGets: '250000000',
  TakerPays: { currency: 'USD', issuer: bank.address, value: '131.2' },
};

/** The main screens: the name that screen readers say, and the way to get there from the home screen. */
const screens: [name: string, go?: Go][] = [
  ['Home'],
  ['Select', tap('category-title')],
  ['US dollar', (page) => page.getByText('US dollar').first().tap()],
  ['Accounts', tap('account-address-text')],
  ['Events', tap('tab-Events')],
  ['Kiplets', tap('tab-Kiplets')],
  ['Settings', tap('tab-Settings')],
  ['Actions', (page) => pressUntil(shown(page, 'tab-Actions'), inFront(page, 'Actions'))],
  ['Review transaction', ask(payment)],
  ['Review transaction', ask(offer)],
  ['Signing', async (page) => ask(payment)(page).then(() => acceptReview(page))],
  ['Send', tap('send-button')],
  ['Request', push('app.Transaction.Request')],
  ['Accounts', push('app.Account.List')],
  ['Account type', push('app.Account.Import')],
  ['Important', push('app.Account.Generate')],
  ['General', push('app.Settings.General')],
  ['Security', push('app.Settings.Security')],
  ['Change passcode', push('app.Settings.Security.ChangePasscode')],
];

/**
 * The routes in `screens` start at the home screen, so this must run after each of them. It waits
 * for `uncover` before it goes back to the root. The root may still show another tab, for example
 * after `tab-Settings`, so the Home tab is tapped, too. The last wait keeps the next route from
 * starting too early.
 */
async function goHome(page: Page): Promise<void> {
  await page.evaluate(async () => {
    const { Navigator } = window.inside;
    await Navigator.uncover();
    await Navigator.popToRoot();
  });
  await shown(page, 'tab-Home').tap();
  await shown(page, 'native-currency').waitFor();
}

/** Finds the topmost screen or dialog by its name. */
const inFront = (page: Page, name: string) =>
  page.getByRole('main', { name, exact: true }).or(page.getByRole('dialog', { name, exact: true }));

/**
 * Needs the source of axe in the page already. It returns one line for each faulty element, not
 * for each broken rule: a rule broken by two elements gives two lines, each with the id of the
 * rule and the HTML of the element. An empty list means that axe found no violation.
 */
async function judge(page: Page): Promise<string[]> {
  const { violations } = await page.evaluate((): Promise<AxeResults> => Object(window).axe.run());
  return violations.flatMap(({ id, nodes }) => nodes.map(({ html }) => `${id}: ${html}`));
}

test.each(['light', 'dark'] as const)('the main screens are accessible in the %s theme', async (colorScheme) => {
  const judgeSource = await readFile('node_modules/axe-core/axe.min.js', 'utf8');
  const page = await open({ permissions: ['notifications'], colorScheme });
  for (const account of [alice, bob]) await addAccount(page, account);
  await shown(page, 'native-currency').waitFor();
  // Playwright runs the string as a script, which creates the global `axe` that `judge` calls in
  // the page.
  await page.evaluate(judgeSource);
  const found: Record<string, string[]> = {};
  // Faults are collected instead of asserted here, so that one bad screen doesn't keep the later
  // ones from being checked. The failure message then shows them by screen.
  for (const [name, go] of screens) {
    // Home has no route, because the page is already there.
    await go?.(page);
    // This wait is also a check: a screen without the expected accessible name lets the test time
    // out. It also keeps `judge` from looking at the screen before.
    await inFront(page, name).waitFor();
    const faults = await judge(page);
    if (faults.length > 0) found[name] = faults;
    await goHome(page);
  }
  expect(found).toEqual({});
});

/**
 * Records what screen readers say from the region with this role. They only notice texts in a region that existed
 * before the text, so it must be in the page already.
 */
async function listen(page: Page, role: 'status' | 'alert'): Promise<() => Promise<string[]>> {
  // The list lives on the `window` of the page, so a second call on the same page would start a
  // new list. Only the first region with the role is observed. Without such a region nothing is
  // recorded, and the list stays empty.
  await page.evaluate((role) => {
    const said: string[] = Object.assign(window, { said: [] }).said;
    const region = document.querySelector(`[role="${role}"]`);
    // Keeps the whole text of the region at each change, not just the added part. An emptied
    // region adds nothing. The observer reports changes in batches, so several changes in one go
    // are recorded once, with the final text.
    const hear = () => region?.textContent && said.push(region.textContent);
    if (region) new MutationObserver(hear).observe(region, { childList: true, subtree: true });
  }, role);
  // Each call fetches a fresh copy of everything heard so far, which is why callers pass the
  // function itself to `expect.poll`.
  return () => page.evaluate(() => Object(window).said);
}

test('screen readers hear the result of a payment', async () => {
  const page = await open({ permissions: ['notifications'] });
  await addAccount(page, alice);
  await ask(payment)(page);
  await acceptReview(page);
  // Listening starts before the passcode is typed, because that sets off the signature and all
  // messages that follow it.
  const said = await listen(page, 'status');
  await page.keyboard.type(passcode);
  // The submission may be over before the test looks, so either of the two views will do. The
  // ledger is only closed after one of them shows.
  await shown(page, 'submitting-view').or(shown(page, 'outcome-succeeded')).waitFor();
  app.ledger.node.closeLedger();
  await page.locator(':focus', { hasText: 'Submitted successfully' }).waitFor();
  await expect.poll(said).toContain('Payment sent');
});

test('screen readers hear how much all of it is, and whether the search for a recipient has found anyone', async () => {
  const page = await open({ permissions: ['notifications'] });
  for (const account of [alice, bob]) await addAccount(page, account);
  const said = await listen(page, 'status');
  await tap('send-button', 'all-button')(page);
  // The pattern covers the whole message, so the amount must be said with its label and with
  // nothing after it, as in "Amount 1,234.5".
  await expect.poll(said).toContainEqual(expect.stringMatching(/^Amount [\d,.]+$/));
  await tap('next-button')(page);
  // The third value is how often the answer must have been heard by then. "zq" and "zqx" both find
  // nothing, and the same sentence has to be said again for the second. A check for the mere
  // presence of the text would pass on the first message alone.
  for (const [wanted, answer, times] of [
    ['zq', 'No search result', 1],
    ['zqx', 'No search result', 2],
    [bob.address, 'Search results (1)', 1],
  ] as const) {
    await shown(page, 'destination-input').fill(wanted);
    const heard = async () => (await said()).filter((text) => text.includes(answer)).length;
    await expect.poll(heard).toBeGreaterThanOrEqual(times);
  }
});

test('in the events, screen readers hear the chosen tab, the result of a search, and everything that a row shows', async () => {
  const page = await open({ permissions: ['notifications'] });
  await addAccount(page, alice);
  await tap('tab-Events')(page);
  const find = (name: string | RegExp) => page.getByRole('button', { name }).first().waitFor();
  // Waits for a row of the loaded list before listening and searching, so that the search has
  // something to filter.
  await find(/^Verified Demo Shop/);
  const said = await listen(page, 'status');
  for (const [wanted, answer] of [
    ['12.5', 'Search results (1)'],
    ['12.57', 'No information to show'],
  ] as const) {
    await page.getByPlaceholder('Search').fill(wanted);
    await expect.poll(said).toContain(answer);
  }
  // The last search found nothing. It is cleared so that it can't hide the rows that the other
  // tabs must show.
  await page.getByPlaceholder('Search').fill('');
  // Each row is found by its accessible name, so these strings check what a screen reader gets:
  // the person, the kind of event, the amount, the direction and, for the check, the reserve.
  for (const [tab, row] of [
    ['Planned', 'Bob Check 25 XRP Outgoing Reserve +0.2 XRP'],
    ['Requests', 'Bob NFT offered to you 5 XRP Outgoing'],
  ] as const) {
    await page.getByRole('tab', { name: tab }).tap();
    await expect.poll(said).toContain(tab);
    await find(row);
  }
});

test('screen readers hear how many tokens a filter leaves, how to sort them, and the new place of a token', async () => {
  const page = await open({ permissions: ['notifications'] });
  await addAccount(page, alice);
  await page.getByText('US dollar').waitFor();
  const said = await listen(page, 'status');
  for (const [wanted, answer] of [
    ['euro', 'Search results (1)'],
    ['zq', 'No results found'],
  ] as const) {
    await page.getByPlaceholder('Filter').fill(wanted);
    await expect.poll(said).toContain(answer);
  }
  await page.getByRole('button', { name: 'Change the order' }).tap();
  await expect.poll(said).toContain('The up and down arrow keys move an item');
  // The button is focused and then gets the key, so this moves the token without a pointer. The
  // message gives the new place and the number of tokens: "2 / 5" is the second of five.
  await page.getByRole('button', { name: 'Euro' }).press('ArrowDown');
  await expect.poll(said).toContain('2 / 5');
  await page.getByRole('button', { name: 'Move to the top' }).first().tap();
  await expect.poll(said).toContain('1 / 5');
});

test('screen readers hear what an exchange will bring, after each change of the amount', async () => {
  const page = await open({ permissions: ['notifications'] });
  await addAccount(page, alice);
  await openExchange(page);
  const said = await listen(page, 'status');
  // Counts different sentences, not messages. If the same outcome is said twice, the set still has
  // one entry. The count therefore reaches 2 only when the second amount has brought a sentence of
  // its own.
  const outcomes = async () =>
    new Set((await said()).filter((text) => /^In exchange for [\d,.]+ USD$/.test(text))).size;
  await shown(page, 'amount-input').fill('10');
  await expect.poll(outcomes).toBe(1);
  await shown(page, 'amount-input').fill('20');
  await expect.poll(outcomes).toBe(2);
});

test('screen readers hear the balance when people press it, but not when it changes or while something covers it', async () => {
  const page = await open({ permissions: ['notifications'] });
  await addAccount(page, alice);
  const balance = page.getByTestId('account-native-balance');
  await balance.waitFor();
  const said = await listen(page, 'status');
  const balances = async () => (await said()).filter((text) => text.startsWith('Balance'));
  /** Waits until the screen shows another balance, and the page has said what it has to say. */
  const awaitChange = async (change: () => Promise<unknown>) => {
    // The old text is read before the change is set off. Otherwise a quick change could be taken
    // for the starting point, and the poll would wait for another one.
    const before = await balance.textContent();
    await change();
    await expect.poll(() => balance.textContent()).not.toBe(before);
    // Resolves in the next animation frame. The checks that nothing was said look only once, so
    // without this pause they could pass just because a message was still on its way.
    await page.evaluate(() => new Promise(requestAnimationFrame));
  };

  // Holds back the exchange rate, so that the test decides when the new balance can appear. The
  // tap asks for the rate, `asked` confirms that the request is out, and `letGo` delivers the
  // answer after another screen has covered the balance.
  const price = holdAnswer(page, app, 'GET /rates/{currency}');
  await balance.tap();
  await price.asked;
  await push('app.Settings.General')(page);
  await inFront(page, 'General').waitFor();
  // The text of the balance can be read even while the General screen covers it. So the change is
  // known to have happened, and the empty list after it means silence, not that nothing took
  // place.
  await awaitChange(price.letGo);
  expect(await balances()).toEqual([]);
  await goHome(page);

  await awaitChange(() => balance.tap());
  // A list with one pattern: exactly one message about the balance is allowed. The same list is
  // compared again after the stored balance changes without a press, so a second message would
  // fail there.
  const heard = [expect.stringMatching(/^Balance XRP [\d,.]+$/)];
  await expect.poll(balances).toEqual(heard);
  await awaitChange(() =>
    page.evaluate((address) => {
      const { AccountRepository, CoreRepository } = window.inside;
      const { id } = CoreRepository.getDefaultAccount()?.getDetails() ?? {};
      return AccountRepository.updateDetails(address, { id, balance: 100 });
    }, alice.address),
  );
  expect(await balances()).toEqual(heard);
});

test.each([true, false])(
  'screen readers hear that there is no camera, unless something covers it: %s',
  async (covers) => {
    const page = await open({ permissions: ['notifications'] });
    const said = await listen(page, 'status');
    // The handle keeps `search` within reach after this call. Its `end` does nothing until the app
    // asks for the cameras. Then it becomes the `resolve` of the promise that the app waits for,
    // so the test can end the search whenever it likes. The replacement must be in place before
    // the scanner opens.
    const search = await page.evaluateHandle(() => {
      const search = { end: (_: MediaDeviceInfo[]) => {} };
      navigator.mediaDevices.enumerateDevices = () => new Promise((resolve) => Object.assign(search, { end: resolve }));
      void window.inside.Navigator.showModal('modal.Scan', {});
      return search;
    });
    await inFront(page, 'Scan').waitFor();
    // The alert must be in front before the search ends, because the test is about a message that
    // arrives while something covers its screen.
    if (covers) {
      await page.evaluate(() => void window.inside.Navigator.showAlertModal({ type: 'error', text: 'Wait' }));
      await inFront(page, 'Error').waitFor();
    }
    // An empty list of devices means that there is no camera.
    await search.evaluate((search) => search.end([]));
    const text = page.getByText('No camera was found.');
    // Waits for the text to be in the page, not to be visible, because the alert may cover it.
    await text.first().waitFor({ state: 'attached' });
    await page.evaluate(() => new Promise(requestAnimationFrame));
    // In the covered case, this poll is satisfied at its first look. The frame awaited before it
    // gives an unwanted message the time to show up.
    await expect.poll(async () => (await said()).includes('No camera was found.')).toBe(!covers);
  },
);

// The functions in this table run in the page. They can use their argument and `window.inside`,
// but no variables of this module. The texts are built in the test itself, so they can contain
// `suspect.address`. The tag 123 is expected as "1 2 3", to be read digit by digit.
test.each<[question: string, ask: (address: string) => unknown, name: string, text: string]>([
  [
    'a destination tag',
    () => window.inside.Navigator.showOverlay('overlay.ConfirmDestinationTag', { destinationTag: '123' }),
    'Double check destination tag',
    'With a wrong destination tag, your funds may end up with someone else. Is this the correct one? 1 2 3',
  ],
  [
    'a known scam',
    (destination) => window.inside.Navigator.showOverlay('overlay.FlaggedDestination', { destination }),
    'DANGER!',
    `LOSS OF FUNDS IS PROBABLE "${suspect.address}" This address is under investigation. Please cancel this transaction. If you want to continue (not recommended) provide a reason in your own words:`,
  ],
  [
    'an error',
    () => window.inside.Navigator.showAlertModal({ type: 'error', text: 'The amount is too high.' }),
    'Error',
    'The amount is too high.',
  ],
])('the question about %s is read as a whole, without its buttons', async (_, ask, name, description) => {
  const page = await browser.open(app.url, { hasTouch: false });
  await page.getByTestId('start-button').waitFor();
  await page.evaluate(ask, suspect.address);
  // With `exact`, a description that also contained the label of a button wouldn't match. The name
  // and the description must both be right on the same dialog, which must also have the focus
  // itself.
  const dialog = page.getByRole('dialog', { name, description, exact: true });
  await dialog.and(page.locator(':focus')).waitFor();
});

test.each([true, false])('the question for a missing tag is read at once (on a phone: %s)', async (hasTouch) => {
  const page = await browser.open(app.url, { hasTouch });
  await page.getByTestId('start-button').waitFor();
  await page.evaluate((address) => {
    const destination = { name: 'Shop', address };
    void window.inside.Navigator.showOverlay('overlay.EnterDestinationTag', { buttonType: 'next', destination });
  }, shop.address);
  const question = 'This address requires a Destination Tag';
  const dialog = page.getByRole('dialog', { name: 'Destination tag' });
  // On phones, a field only gets the focus when people press it.
  const start = hasTouch ? dialog : dialog.getByRole('textbox');
  await start.and(page.locator(':focus')).waitFor();
  // The question must be attached to whatever gets the focus. On a phone that is the dialog. With
  // a keyboard it is the field, and a description on the dialog would make people hear the
  // question twice. The field has it in both cases, for when people go there later.
  expect(await page.getByRole('dialog', { description: question }).count()).toBe(hasTouch ? 1 : 0);
  expect(await dialog.getByRole('textbox', { description: question }).count()).toBe(1);
});

test('a dialog leaves out what a screen reader says in its field', async () => {
  const page = await browser.open(app.url, { hasTouch: false });
  await page.getByTestId('start-button').waitFor();
  await page.evaluate(() => {
    void window.inside.Navigator.showOverlay('overlay.Auth', { purpose: 'Delete it', onSuccess() {} });
  });
  await page.getByLabel('Delete it. Please enter your passcode').and(page.locator('input:focus')).waitFor();
  // The purpose is already part of the label of the field, which has the focus by now, so the
  // dialog must not have it as well.
  expect(await page.getByRole('dialog', { description: 'Delete it' }).count()).toBe(0);
});

test('the lock screen shows how many digits are typed, and screen readers hear each wrong passcode', async () => {
  const page = await open({ permissions: ['notifications'] });
  await lockApp(page);
  await page.getByTestId('lock-overlay').waitFor();
  const said = await listen(page, 'alert');
  const failures: string[] = [];
  // The listener stays the same for both attempts, so the list must grow from one message to two.
  // The second message has the same words as the first, and must still be said.
  for (const wrong of ['111111', '222222']) {
    await page.keyboard.type(wrong.slice(0, 3));
    // Typing stops halfway to check the counter. It only has to be in the page, because it may be
    // there for screen readers alone.
    await page.getByText('3 / 6').waitFor({ state: 'attached' });
    await page.keyboard.type(wrong.slice(3));
    failures.push('Invalid passcode');
    await expect.poll(said).toEqual(failures);
  }
});

test.each<[place: string, go: Go]>([
  ['the first run', async (page) => push('app.Setup.Passcode')(page).then(() => tap('go-button')(page))],
  ['the lock', lockApp],
  ['a signature', async (page) => ask(payment)(page).then(() => acceptReview(page))],
  ['a new passcode', push('app.Settings.Security.ChangePasscode')],
  [
    'secret numbers',
    async (page) => {
      await push('app.Account.Import')(page);
      // Both steps have a button with the same test id. Without the wait for the name of the step,
      // the second tap could hit the button of the first.
      for (const step of ['Account type', 'Secret type']) {
        await page.getByRole('main', { name: step }).waitFor();
        await tap('next-button')(page);
      }
    },
  ],
])("screen readers don't say the digits that are typed for %s", async (_, go) => {
  const page = await open({ permissions: ['notifications'] });
  await addAccount(page, alice);
  await go(page);
  // In a password field, screen readers only say that a character was typed.
  const field = page.locator('input[type="password"]:focus');
  // Keys go to whatever has the focus, so typing must wait until the hidden field has it.
  await field.waitFor();
  await page.keyboard.type('27');
  // The counter proves that both digits have arrived. Only then does the empty field mean that the
  // app took them without leaving them there, and not that they were lost.
  await page.getByText('2 / 6').waitFor({ state: 'attached' });
  expect(await field.inputValue()).toBe('');
});

test('when people come back from another window, the lock screen gets the keys that they type', async () => {
  const page = await open({ permissions: ['notifications'] });
  // The page must believe that another window is in front before the lock appears.
  await page.evaluate(() => {
    document.hasFocus = () => false;
  });
  await lockApp(page);
  const field = shown(page, 'lock-overlay').locator('input');
  await field.waitFor();
  // Everything happens in one call inside the page: the window comes back, and one frame later the
  // field must have the focus. Separate calls from the test would give the app extra time, and a
  // late focus would go unnoticed.
  const hasKeys = await field.evaluate((field) => {
    document.hasFocus = () => true;
    window.dispatchEvent(new Event('focus'));
    return new Promise((resolve) => requestAnimationFrame(() => resolve(document.activeElement === field)));
  });
  expect(hasKeys).toBe(true);
});

test.each([
  ['Family Seed', 1, '[data-testid="seed-input"]'],
  ['Mnemonic', 2, '[aria-label$="#1"]'],
])('a secret that is typed as soon as the screen opens gets into its hidden field: %s', async (type, steps, input) => {
  const page = await browser.open(app.url, { hasTouch: false });
  await page.getByTestId('start-button').waitFor();
  await push('app.Account.Import')(page);
  await shown(page, 'next-button').click();
  await page.getByRole('radio', { name: type }).click();
  // The secret types need a different number of steps to reach their field: one for the seed, two
  // for the mnemonic.
  for (let step = 0; step < steps; step++) await shown(page, 'next-button').press('Enter');
  const field = page.locator(input);
  await field.waitFor();
  // Nothing clicks the field or waits for its focus. The characters only get there if the app has
  // already put the focus on it.
  await page.keyboard.type('sn2Z');
  expect([await field.inputValue(), await field.getAttribute('type')]).toEqual(['sn2Z', 'password']);
});

/** Records all elements that get the focus from now on: each by its label, or else by its role or kind. */
async function followFocus(page: Page): Promise<() => Promise<string[]>> {
  const places = await page.evaluateHandle(() => {
    const places: string[] = [];
    const keep = ({ target }: Event) =>
      target instanceof HTMLElement && places.push(target.ariaLabel ?? target.role ?? target.localName);
    // Listens in the capture phase, so the focus is recorded even if a handler further down stops
    // the event.
    document.addEventListener('focusin', keep, { capture: true });
    return places;
  });
  return () => places.evaluate((places) => places);
}

/**
 * The way the button is pressed matters to the callers, because the app moves the focus
 * differently after a key than after a click. On return, the password field has the focus.
 */
async function openPasscode(page: Page, press: 'press' | 'click'): Promise<void> {
  await page.getByTestId('start-button').waitFor();
  await push('app.Setup.Passcode')(page);
  const go = shown(page, 'go-button');
  await (press === 'press' ? go.press('Enter') : go.click());
  await page.locator('input[type="password"]:focus').waitFor();
}

test("a digit that is typed while an alert opens isn't spoken, and the alert is read before its button", async () => {
  const page = await browser.open(app.url, { hasTouch: false });
  await openPasscode(page, 'press');
  await page.getByLabel('Please set your passcode').and(page.locator('input:focus')).waitFor();
  // Types a seventh digit as soon as the alert gets the focus. Outside a hidden field, a screen reader would say the
  // digit.
  const heard = await page.evaluateHandle(() => {
    // Both start as `false`, and the test expects only `isAlertRead` to change. `isDigitSpoken`
    // becomes `true` for good if the focus is outside a password field when the digit is sent.
    const heard = { isDigitSpoken: false, isAlertRead: false };
    const typeOn = () => {
      const place = document.activeElement;
      const key = { key: '7', bubbles: true, cancelable: true };
      heard.isDigitSpoken ||= !place?.matches('[type="password"]');
      place?.dispatchEvent(new KeyboardEvent('keydown', key));
    };
    let last: Element | undefined;
    document.addEventListener('focusin', ({ target }) => {
      if (!(target instanceof Element && target.closest('[data-alert]'))) return;
      // Only the first focus inside the alert sends the digit. The timeout lets all handlers of
      // this focus event finish first, so `typeOn` sees where the focus has really ended up.
      if (!last) setTimeout(typeOn);
      // Screen readers read the alert when the alert itself gets the focus.
      if (target.matches('button')) heard.isAlertRead = last?.matches('[role="dialog"]') === true;
      // Remembers the place before the current one. If the button is the first to get the focus,
      // there is no such place, and the alert counts as not read.
      last = target;
    });
    return heard;
  });
  await page.keyboard.type('111111');
  await page.locator('[role="dialog"] button:focus').waitFor();
  await expect.poll(() => heard.jsonValue()).toEqual({ isDigitSpoken: false, isAlertRead: true });
});

/** Presses a button as screen readers make browsers do it: like the mouse, but without pressure. */
const pressByReader = (button: Locator) =>
  button.evaluate((element: HTMLElement) => {
    element.focus();
    // After this, `click()` sends a click without the mouse events that normally come before it.
    // The app can tell such a press from a real one only by these signs.
    element.dispatchEvent(new PointerEvent('pointerdown', { bubbles: true, pressure: 0 }));
    element.click();
  });

const hasFocus = (place: Locator) => place.and(place.page().locator(':focus')).waitFor();

async function stopClock(page: Page): Promise<void> {
  // From here on, timers in the page run only when a test calls `runFor`, so delays can be checked
  // to the millisecond however slow the computer is.
  await page.clock.install();
  // After a minute, the app could lock.
  await page.clock.pauseAt(Date.now() + 30_000);
}

/** Opens an alert while the clock stands still, in the moment in which it appears. */
async function openAlert(press: (button: Locator) => Promise<void>) {
  const page = await open({ permissions: ['notifications'], hasTouch: false });
  await addAccount(page, alice);
  await shown(page, 'send-button').click();
  await shown(page, 'amount-input').fill('9999999');
  // The clock stops only after the form is filled in, so everything up to there runs at normal
  // speed. The amount is more than the account can send, so the press opens the alert. None of the
  // timers that the alert starts has run when this returns.
  await stopClock(page);
  await press(shown(page, 'next-button'));
  const alert = page.getByRole('dialog', { name: 'The maximum amount you can send' });
  await alert.waitFor();
  return { page, alert };
}

/** Browsers often don't tell screen readers of the focus if a dialog has it from the start. */
async function awaitLateFocus(dialog: Locator): Promise<void> {
  // Together, these lines set both limits: the dialog has no focus when it appears, and has it
  // after 200 ms at the latest. As the clock stands still again, waiting longer in `hasFocus`
  // can't let a later timer help.
  expect(await dialog.and(dialog.page().locator(':focus')).count()).toBe(0);
  await dialog.page().clock.runFor(200);
  await hasFocus(dialog);
}

const pressByKey = (button: Locator) => button.press('Enter');

test.each([
  ['key', pressByKey],
  ['screen reader', pressByReader],
  ['double click', (button: Locator) => button.dblclick()],
])('an alert that a %s has opened is read, even if the screen reader is slow', async (_, press) => {
  const { page, alert } = await openAlert(press);
  await awaitLateFocus(alert);
  // A screen reader only reads what still has the focus when it gets there.
  await page.clock.runFor(700);
  // By now 900 ms have passed since the alert appeared, and the alert must still have the focus.
  // At 1600 ms its button must have it. The focus may move at any time in between.
  await hasFocus(alert);
  await page.clock.runFor(700);
  await hasFocus(alert.getByRole('button'));
});

test("the app's own alert is read after a click, too", async () => {
  const page = await open({ permissions: ['notifications'], hasTouch: false });
  await push('app.Account.Generate')(page);
  await shown(page, 'degen-radio-button').click();
  const next = page.getByRole('button', { name: 'Next', disabled: false });
  // The button is disabled until a choice is made. The clock may only stop once it can be pressed.
  await next.waitFor();
  await stopClock(page);
  await next.click();
  const alert = page.getByRole('dialog', { name: 'Warning' });
  await alert.waitFor({ state: 'attached' });
  await awaitLateFocus(alert);
});

test.each([
  ['Space', 'appears', 0],
  ['Enter', 'appears', 0],
  ['Escape', 'appears', 0],
  ['Space', 'is being read', 200],
])('the key "%s" answers an alert that %s', async (key, _, age) => {
  const { page, alert } = await openAlert(pressByKey);
  // At 0 the key comes before the alert has the focus. At 200 the alert has it, but its button
  // doesn't yet. The key must work in both cases.
  await page.clock.runFor(age);
  await page.evaluate(forgetPress);
  await page.keyboard.press(key);
  await alert.waitFor({ state: 'detached' });
  // The key must also do the right thing. Escape only closes the alert and leaves 9999999 in the
  // field, while Space and Enter press its button, which changes the amount.
  expect((await shown(page, 'amount-input').inputValue()) === '9999999').toBe(key === 'Escape');
});

/** The label of an empty element. It has the focus before a field does, so that screen readers notice the field. */
const emptyPlace = '…';

test.each([
  ['press', true],
  ['click', false],
] as const)('after a %s, an empty element has the focus before the field for a secret: %s', async (press, isLed) => {
  const page = await browser.open(app.url, { hasTouch: false });
  // Recording must start before the screen opens, or the places that had the focus before the
  // field would be missing.
  const places = await followFocus(page);
  await openPasscode(page, press);
  // Once the field is the last place, the way there is complete, so the next line can also tell
  // that the empty element was never visited.
  await expect.poll(async () => (await places()).at(-1)).toBe('Please set your passcode');
  expect((await places()).includes(emptyPlace)).toBe(isLed);
});

test('the focus moves to the beginning of a new dialog or step, so that screen readers continue there', async () => {
  const page = await open({ permissions: ['notifications'] });
  await addAccount(page, alice);
  // Asks whether the element itself has the focus, because having it somewhere inside the dialog
  // wouldn't be enough.
  const readFrom = (role: 'dialog' | 'heading', name: string) =>
    expect.poll(() => page.getByRole(role, { name }).evaluate((place) => place === document.activeElement)).toBe(true);
  await tap('account-address-text')(page);
  await readFrom('dialog', 'Accounts');
  await goHome(page);

  await push('app.Account.Generate')(page);
  await tap('next-button')(page);
  await readFrom('heading', 'Secret numbers of row A');
  // A screen reader reads only the digits of this row, and no letters of other rows.
  expect(await page.getByRole('main', { name: 'Secret numbers' }).ariaSnapshot()).toMatch(/numbers( \d){6}$/m);
  await goHome(page);

  await push('app.Account.Import')(page);
  await tap('next-button')(page);
  await page.getByRole('radio', { name: 'Mnemonic' }).tap();
  await tap('next-button')(page);
  await readFrom('heading', 'If you consider importing your mnemonic');
  await goHome(page);

  await push('app.Setup.Finish')(page);
  await page.getByRole('main', { name: 'Terms & Conditions' }).waitFor();
});

test('when a button disappears by its own press, the focus goes to what takes its place', async () => {
  // In a window of this height, the list of Kiplets scrolls.
  const viewport = { width: 390, height: 600 };
  const page = await open({ permissions: ['notifications'], hasTouch: false, viewport });
  await addAccount(page, alice);
  await page.getByText('US dollar').waitFor();
  // Without `exact`, "Search" would also match "Clear search".
  const button = (name: string) => page.getByRole('button', { name, exact: true }).filter({ visible: true });
  const hasFocus = (next: Locator) => next.and(page.locator(':focus')).waitFor();
  await button('Change the order').press('Enter');
  await hasFocus(page.getByRole('button', { name: 'Euro' }));
  await button('Save').press('Enter');
  await hasFocus(button('Add a token'));

  // A button in a dialog disappears with the dialog, so the focus returns to what has opened it.
  const token = page.getByRole('button', { name: 'US dollar' });
  await token.press('Enter');
  await button('Close').press('Enter');
  await hasFocus(token);

  await shown(page, 'tab-Kiplets').click();
  await button('Search').press('Enter');
  await button('Cancel').press('Enter');
  await hasFocus(button('Search'));
  // After a click, the focus goes nowhere, and the next key scrolls the list.
  for (const name of ['Search', 'Cancel', 'Search', 'Cancel']) await button(name).click();
  // The key only scrolls the list if no field or button has taken the focus, so the position of
  // the list shows where the focus is.
  await page.keyboard.press('PageDown');
  const list = shown(page, 'kiplets-list');
  await expect.poll(() => list.evaluate(({ scrollTop }) => scrollTop)).toBeGreaterThan(0);

  await shown(page, 'tab-Events').click();
  const search = page.getByPlaceholder('Search').filter({ visible: true });
  // The button that clears the search is needed next, so the field gets a text first.
  await search.fill('12');
  await button('Clear search').press('Enter');
  await hasFocus(search);
});

test.each([
  [{ width: 720, height: 390 }, 390],
  [{ width: 250, height: 560 }, 320],
])('in a zoomed window of %o the phone is zoomed, too, and people can scroll to all of it', async (viewport, width) => {
  // Zooming a browser to 200 % halves the size of the window in CSS pixels and doubles the pixel
  // ratio: 1440 by 780 becomes 720 by 390. In the narrower case the phone keeps a width of 320,
  // more than the 250 of its window.
  const page = await browser.open(app.url, { hasTouch: false, viewport, deviceScaleFactor: 2 });
  const start = page.frameLocator('iframe').getByTestId('start-button');
  await start.waitFor();
  const size = await page.locator('iframe').evaluate((phone) => phone.getBoundingClientRect().width);
  expect(size).toBe(width);
  // The wheel scrolls what is under the pointer, so the pointer must be over the phone first. Each
  // round of the poll then scrolls 100 further, until the button is in sight.
  await page.mouse.move(200, 200);
  await expect.poll(() => page.mouse.wheel(0, 100).then(() => isWithin(start, viewport.height))).toBe(true);
});

test('a row of tabs has no scroll bar', async () => {
  const page = await open({ permissions: ['notifications'] });
  await addAccount(page, alice);
  await tap('tab-Events')(page);
  const row = page.getByRole('tablist').filter({ has: page.getByRole('tab', { name: 'Planned' }) });
  // The test reads the style, because a browser without a window hides all scroll bars.
  expect(await row.evaluate((element) => getComputedStyle(element).scrollbarWidth)).toBe('none');
});

test("a card doesn't cut off the outline of the focus", async () => {
  const page = await open({ permissions: ['notifications'] });
  await page.evaluate(
    () => void window.inside.Navigator.showOverlay('overlay.SwitchAssetCategory', { selected: 'Tokens' }),
  );
  await shown(page, 'category-NFTs').waitFor();
  const last = page.locator('[data-testid=category-NFTs]:focus');
  // Each round presses Tab once more, however many elements come before the last choice. The focus
  // must come from the keyboard, because browsers may show no outline otherwise.
  await expect.poll(() => page.keyboard.press('Tab').then(() => last.count())).toBe(1);
  const room = () =>
    last.evaluate((choice) => {
      const { outlineOffset, outlineWidth } = getComputedStyle(choice);
      let frame = choice.parentElement;
      // Climbs to the nearest element around the choice that could cut off what sticks out of it.
      while (frame && getComputedStyle(frame).overflowX === 'visible') frame = frame.parentElement;
      const [inner, outer] = [choice.getBoundingClientRect(), frame?.getBoundingClientRect() ?? new DOMRect()];
      // The smallest gap at the left, right or bottom; the top isn't measured. With a gap of 4, an
      // outline 2 wide at an offset of 1 leaves 1, so it fits. A negative result means that a part
      // is cut off.
      const space = Math.min(inner.left - outer.left, outer.right - inner.right, outer.bottom - inner.bottom);
      return space - Number.parseFloat(outlineOffset) - Number.parseFloat(outlineWidth);
    });
  await expect.poll(room).toBeGreaterThanOrEqual(0);
});

/**
 * Each row has the size at the start and the size when the check is made. In the second row they
 * are equal, because that window is too low from the beginning.
 */
const lowWindows = [
  ['a window that was made lower', { width: 390, height: 844 }, { width: 390, height: 400 }],
  ['a window that is smaller than the phone in it', { width: 720, height: 390 }, { width: 720, height: 390 }],
] as const;

test.each(lowWindows)('a sheet opens with its title and field visible, in %s', async (_, before, now) => {
  const page = await browser.open(app.url, { hasTouch: false, viewport: before, reducedMotion: 'no-preference' });
  // Of the two starting widths, only 720 is above 500. There the app runs in a frame, and elements
  // have to be looked up inside it.
  const phone = before.width > 500 ? page.frameLocator('iframe') : page;
  await phone.getByTestId('start-button').waitFor();
  await page.setViewportSize(now);
  // Called on the body, this runs in the document of the phone. `page.evaluate` would run in the
  // outer page, whose `window` is another one when the phone is in a frame.
  await phone.locator('body').evaluate((_, { address, name }) => {
    const question = { destination: { address, name }, buttonType: 'next' } as const;
    void window.inside.Navigator.showOverlay('overlay.EnterDestinationTag', question);
  }, accounts.exchange);
  const parts = [phone.getByText('Destination tag', { exact: true }), phone.getByTestId('destination-tag-input')];
  // Playwright measures from the corner of the main window even for elements in a frame, so the
  // height of the window is the right limit in both cases.
  const areInSight = async () => Promise.all(parts.map((part) => isWithin(part, now.height)));
  await expect.poll(areInSight).toEqual([true, true]);
});

test.each([
  [
    'a long alert',
    'I have read it',
    () => {
      // About 3400 characters, far more than fit into a window 420 high. The alert has to scroll
      // its text to keep the button in sight.
      const text = 'Read this first. '.repeat(200);
      void window.inside.Navigator.showAlertModal({ type: 'warning', text, buttons: [{ text: 'I have read it' }] });
    },
  ],
  ['a sheet', 'Decline', () => void window.inside.Navigator.showOverlay('overlay.RequestDecline', {})],
])('the buttons of %s are in sight, also on a phone that shows another app beside this one', async (_, name, show) => {
  const page = await browser.open(app.url);
  await page.getByTestId('start-button').waitFor();
  // The window is low before the dialog opens. The next test covers the opposite order.
  await page.setViewportSize({ width: 390, height: 420 });
  await page.evaluate(show);
  await expect.poll(() => isWithin(page.getByRole('button', { name }), 420)).toBe(true);
});

test('if the window becomes too low for an open sheet, people can scroll to its last button', async () => {
  const page = await open({ permissions: ['notifications'] });
  await page.evaluate(() => void window.inside.Navigator.showOverlay('overlay.HomeActions', {}));
  const last = page.getByRole('button', { name: 'Scan QR code' });
  await last.waitFor();
  await page.setViewportSize({ width: 390, height: 420 });
  // The finger moves up by 150, which scrolls the sheet down. The poll repeats this until the last
  // button is in sight.
  const scroll = () => drag(page, { x: 195, y: 300 }, { x: 195, y: 150 });
  await expect.poll(() => scroll().then(() => isWithin(last, 420))).toBe(true);
});

test.each([
  ['the lock', () => void window.inside.Navigator.showOverlay('overlay.lock', {})],
  [
    'a question for the passcode',
    () => void window.inside.Navigator.showOverlay('overlay.Auth', { purpose: 'Test', onSuccess: () => {} }),
  ],
  ['a change of the passcode', () => void window.inside.Navigator.push('app.Settings.Security.ChangePasscode')],
])('people can reach the last keys of %s if the window has become low', async (_, show) => {
  const page = await open({ permissions: ['notifications'] });
  await page.evaluate(show);
  // The zero is in the last row of the keys, so if it is in sight at the bottom, the keys above it
  // have had their room, too.
  const zero = page.getByTestId('0-key').filter({ visible: true });
  await zero.waitFor();
  await page.setViewportSize({ width: 390, height: 420 });
  // Nothing scrolls here, so the keys have to adapt to the lower window by themselves.
  await expect.poll(() => isWithin(zero, 420)).toBe(true);
  // People would miss a lower key, and press the one beside it.
  expect((await zero.boundingBox())?.height).toBeGreaterThan(30);
});

test.each(lowWindows)('the Tab key scrolls to the button that gets the focus, in %s', async (_, before, now) => {
  const page = await browser.open(app.url, { hasTouch: false, viewport: before });
  const phone = before.width > 500 ? page.frameLocator('iframe') : page;
  const start = phone.getByTestId('start-button');
  await start.waitFor();
  await page.setViewportSize(now);
  // Presses Tab once and tells whether the button has the focus now. The poll repeats it, so the
  // number of elements before the button doesn't matter.
  const goOn = () => page.keyboard.press('Tab').then(() => start.evaluate((key) => key === document.activeElement));
  await expect.poll(goOn).toBe(true);
  await expect.poll(() => isWithin(start, now.height)).toBe(true);
});

/**
 * Checks only the vertical position, and the edges count as inside: in a height of 420, a button
 * 40 high fits at 380 but not at 381. An element that isn't visible has no box, which gives
 * `false`, so polls simply go on until it appears.
 */
async function isWithin(element: Locator, height: number): Promise<boolean> {
  const box = await element.boundingBox();
  return box !== null && box.y >= 0 && box.y + box.height <= height;
}
