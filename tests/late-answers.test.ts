/**
 * Answers that arrive after people have moved on. A late answer may finish its own task, but must not close, open, fill
 * or block anything else.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { AccountLib } from '#/ledger/account';
import { accounts, type KnownAccount } from '../sandbox/fixtures/accounts';
import { type Draft, signFor } from '../sandbox/ledger/signer';
import { addAccount } from './support/accounts';
import { openBrowser } from './support/browser';
import { lockApp, openLink } from './support/from-outside';
import { holdAnswer } from './support/hold-answer';
import { serveInside } from './support/inside';
import { passcode } from './support/new-user';
import { pressUntil } from './support/press-until';
import { awaitToast } from './support/toast';
import { wallets } from './support/wallet';

const app = serveInside();
const open = wallets(app, openBrowser());
const { bank, bob, shop } = accounts;
/**
 * The test ids of tokens are built like this, from the address of the issuer and the currency.
 */
const [euro, dollar] = [`${bank.address}.EUR`, `${bank.address}.USD`];

/**
 * A covered screen can stay in the page with the same test ids, so only visible elements count. If
 * two are left, Playwright reports an error instead of choosing one.
 */
const shown = (page: Page, id: string) => page.getByTestId(id).filter({ visible: true });
/**
 * The last button of this name is the one furthest down in the page, such as the one in a dialog
 * opened above a screen.
 */
const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).last().click();
const next = (page: Page) => shown(page, 'next-button').click();
const goHome = (page: Page) => page.evaluate(() => window.inside.Navigator.popToRoot());

/**
 * The ledger is closed at once, so the transaction is already part of a closed ledger when the app
 * asks for it.
 */
const submit = ({ seed = '' }: KnownAccount, draft: Draft) => {
  const ledger = app.ledger.node.ledger();
  ledger.submit(signFor(ledger, seed, draft));
  app.ledger.node.closeLedger();
};

/** What people do next, and the check that it is still as they left it. */
interface Begun {
  /**
   * This runs while the answer is still held back, and the check below runs after it was let go.
   */
  begin(page: Page): Promise<unknown>;
  isUntouched(page: Page): Promise<unknown>;
}

/**
 * The check goes on to the next step and back again. This shows that the amount is still there and
 * also that the buttons still work, which a look at the field alone would not.
 */
const payment: Begun = {
  async begin(page) {
    // The "void" drops the promise, so the test doesn't wait for the navigation here but for the
    // field.
    await page.evaluate(() => void window.inside.Navigator.push('app.Transaction.Payment'));
    await shown(page, 'amount-input').fill('7');
  },
  async isUntouched(page) {
    await next(page);
    await shown(page, 'destination-input').waitFor();
    await shown(page, 'back-button').click();
    expect(await shown(page, 'amount-input').inputValue()).toBe('7');
  },
};

/**
 * The answer is held between lead and act. After leave and begin it is let go, and then come
 * isUntouched and outcome. A new case must therefore send its call in act, because the test waits
 * for the request before it goes on.
 */
interface Case {
  /** The call to the backend or the node whose answer is late. */
  call: string;
  /** Opens the screen. */
  lead(page: Page): Promise<unknown>;
  /** Starts the task that needs the answer. */
  act(page: Page): Promise<unknown>;
  /**
   * Moves on, or does something else on the same screen, while the answer is still on its way.
   */
  leave(page: Page): Promise<unknown>;
  /** What people do next, if it isn't a payment. */
  turnTo?: Begun;
  /** Checks that the task itself is finished. */
  outcome?(page: Page): Promise<unknown>;
}

/**
 * Both grants are set each time, because a case before may have revoked the one for Demo Shop.
 * Demo Bank has to stay, as the app that a late answer must not touch.
 */
async function openApp(page: Page): Promise<void> {
  for (const name of ['Demo Shop', 'Demo Bank']) app.backend.state.devices.latest?.grants.set(name, new Date());
  await page.evaluate(() => void window.inside.Navigator.push('app.Settings.ThirdPartyApps.List'));
  await shown(page, 'app-Demo Shop').click();
}

async function revoke(page: Page): Promise<void> {
  await shown(page, 'revoke-button').click();
  await press(page, "Yes, I'm sure");
}

/**
 * The button can be pressed only once it is enabled, so this waits for that and not just for the
 * screen.
 */
async function openCheck(page: Page): Promise<void> {
  await shown(page, 'tab-Events').click();
  await page.getByRole('tab', { name: 'Planned' }).click();
  await page.locator('[data-testid^="event-"]').filter({ hasText: 'Check' }).filter({ hasText: 'Bob' }).first().click();
  await page.getByRole('button', { name: 'Cash check', disabled: false }).waitFor();
}

/**
 * Each choice stands on a page of its own and is confirmed before the next one appears. Without a
 * page for the address or the seed among the choices, the caller goes on from there.
 */
async function openImport(page: Page, ...choices: string[]): Promise<void> {
  await page.evaluate(() => void window.inside.Navigator.push('app.Account.Import'));
  for (const choice of choices) {
    await page.getByText(choice, { exact: true }).click();
    await next(page);
  }
}

async function openNewToken(page: Page): Promise<void> {
  await shown(page, 'add-token-button').click();
  await shown(page, `currency-${dollar}`).click();
}

async function openToken(page: Page): Promise<void> {
  await shown(page, euro).click();
  await page.getByRole('button', { name: 'Remove token', disabled: false }).waitFor();
}

/**
 * The cases run one after another in the same app, with the same account. What one of them changes
 * for good, such as a removed grant, is there for the next one.
 */
const cases: Record<string, Case> = {
  'the access of an app is revoked': {
    call: 'DELETE /third-party-permissions/{appId}',
    lead: openApp,
    act: revoke,
    leave: goHome,
  },
  'the same, with a payment opened above the page of the app': {
    call: 'DELETE /third-party-permissions/{appId}',
    lead: openApp,
    act: revoke,
    // The link itself opens the payment, so begin only fills in the amount and doesn't open a
    // second one.
    leave: (page) => openLink(page, `xrpl:${bob.address}`),
    turnTo: { ...payment, begin: (page) => shown(page, 'amount-input').fill('7') },
    async outcome(page) {
      // Once the payment is closed, the list must be in order: the late answer still had to take
      // away Demo Shop, and nothing but that.
      await page.keyboard.press('Escape');
      await shown(page, 'app-Demo Bank').waitFor();
      await shown(page, 'app-Demo Shop').waitFor({ state: 'detached' });
    },
  },
  'the same, with the page of another app in its place': {
    call: 'DELETE /third-party-permissions/{appId}',
    lead: openApp,
    act: revoke,
    async leave(page) {
      // The wait begins before the press, so a quick answer can't be missed. With the list loaded
      // again, the next step presses an entry that is up to date.
      const list = page.waitForResponse((answer) => answer.url().includes('third-party'));
      await press(page, 'Back');
      await list;
    },
    turnTo: {
      begin: (page) => shown(page, 'app-Demo Bank').click(),
      isUntouched: (page) => shown(page, 'edit-third-party-app-view').getByText('Demo Bank').first().waitFor(),
    },
    async outcome(page) {
      // This also counts hidden elements, so the revoked app must be gone from a list that lies
      // under the page of the other app.
      await expect.poll(() => page.getByTestId('app-Demo Shop').count()).toBe(0);
    },
  },
  'a new token': {
    call: 'gateway_balances',
    lead: openNewToken,
    act: (page) => shown(page, 'add-and-sign-button').click(),
    leave: (page) => press(page, 'Cancel'),
    // The answer arrives while the sheet is still closing.
    turnTo: {
      begin: async () => {},
      // The sheet has to be gone first. Then a whole payment is begun and checked, to show that
      // nothing invisible is left above the screen.
      async isUntouched(page) {
        await page.getByTestId('add-asset-overlay').waitFor({ state: 'detached' });
        await payment.begin(page);
        await payment.isUntouched(page);
      },
    },
  },
  'the same, with a notice that appears in between': {
    call: 'gateway_balances',
    lead: openNewToken,
    act: (page) => shown(page, 'add-and-sign-button').click(),
    // The notice opens above the sheet and is closed again. To the task this may look as if people
    // had left, though they are back where they were.
    async leave(page) {
      await page.evaluate(() => window.inside.NetworkService.showConnectionProblem());
      await shown(page, 'connection-issue-overlay').waitFor();
      await press(page, 'Close');
      await shown(page, 'connection-issue-overlay').waitFor({ state: 'detached' });
    },
    // The user hasn't moved on, so the review opens.
    turnTo: {
      begin: async () => {},
      async isUntouched(page) {
        await shown(page, 'review-transaction-modal').getByText('USD').first().waitFor();
        await press(page, 'Close');
      },
    },
  },
  'the same, with another one chosen since': {
    call: 'gateway_balances',
    lead: openNewToken,
    act: (page) => shown(page, 'add-and-sign-button').click(),
    leave: (page) => shown(page, 'counterParty-Demo Mint').click(),
    turnTo: {
      begin: async () => {},
      async isUntouched(page) {
        const review = shown(page, 'review-transaction-modal');
        // The late answer was about USD. It may neither open its own review nor keep the button
        // blocked, so the review that opens now has to show GLD.
        await pressUntil(shown(page, 'add-and-sign-button'), review.getByText('GLD').first());
        await press(page, 'Close');
      },
    },
  },
  'the removal of a token': {
    call: 'ledger_entry',
    lead: openToken,
    async act(page) {
      await press(page, 'Remove token');
      await press(page, "Yes, I'm sure");
    },
    leave: (page) => press(page, 'Close'),
  },
  'a check is cashed': {
    call: 'ledger_entry',
    lead: openCheck,
    act: (page) => press(page, 'Cash check'),
    // This puts two more screens above the check. A late review would cover the name that is being
    // typed.
    async leave(page) {
      await press(page, 'More info');
      await press(page, 'Add to contacts');
    },
    turnTo: {
      begin: (page) => shown(page, 'name-input').fill('Robert'),
      isUntouched: (page) => expect.poll(() => shown(page, 'name-input').inputValue()).toBe('Robert'),
    },
  },
  'the same, with a lock in between': {
    call: 'ledger_entry',
    lead: openCheck,
    act: (page) => press(page, 'Cash check'),
    async leave(page) {
      await lockApp(page);
      await shown(page, 'lock-overlay').waitFor();
      await page.keyboard.type(passcode);
      await shown(page, 'lock-overlay').waitFor({ state: 'detached' });
    },
    // The lock has ended the task. People who still want it press again.
    turnTo: {
      begin: async () => {},
      async isUntouched(page) {
        // The button may need a moment before it works again, so it is pressed until the review
        // opens.
        await pressUntil(page.getByRole('button', { name: 'Cash check' }), shown(page, 'review-transaction-modal'));
        await press(page, 'Close');
        await shown(page, 'transaction-details-view').waitFor();
      },
    },
  },
  'a read-only account': {
    call: 'account_info',
    async lead(page) {
      await openImport(page, 'Read only');
      await shown(page, 'address-input').fill(bob.address);
    },
    act: next,
    leave: goHome,
  },
  'the same, with another address scanned since': {
    call: 'account_info',
    async lead(page) {
      await openImport(page, 'Read only');
      await shown(page, 'address-input').fill(bob.address);
    },
    act: next,
    // The clipboard stands in for the camera: the scanner takes the address of the shop from
    // there, while the request for Bob's address is still open.
    async leave(page) {
      await page.evaluate((text) => navigator.clipboard.writeText(text), shop.address);
      await press(page, 'Scan QR code');
      await shown(page, 'clipboard-button').click();
    },
    turnTo: {
      // This waits until the scanned address is in the field. Let go any earlier, the answer for
      // Bob would meet his own address, and the case would show nothing.
      begin: (page) => expect.poll(() => shown(page, 'address-input').inputValue()).toBe(shop.address),
      isUntouched: (page) => expect.poll(() => shown(page, 'address-input').inputValue()).toBe(shop.address),
    },
  },
  'the name of a scanned contact': {
    call: 'GET /account-info/{address}',
    async lead(page) {
      await page.evaluate(() => void window.inside.Navigator.push('app.Settings.AddressBook.Add'));
      await page.evaluate((text) => navigator.clipboard.writeText(text), shop.address);
    },
    async act(page) {
      await press(page, 'Scan QR code');
      await shown(page, 'clipboard-button').click();
    },
    // The scan starts a search for a name. People don't wait for it and type one themselves, which
    // the found name must not replace.
    leave: (page) => shown(page, 'name-input').click(),
    turnTo: {
      begin: (page) => page.keyboard.type('Baker'),
      isUntouched: (page) => expect.poll(() => shown(page, 'name-input').inputValue()).toBe('Baker'),
    },
  },
  'an account other than the expected one': {
    call: 'account_info',
    async lead(page) {
      await openImport(page, 'Full access', 'Family Seed / Private Key');
      await shown(page, 'seed-input').fill(shop.seed);
      await next(page);
      await shown(page, 'address-text').waitFor();
    },
    act: next,
    // Escape brings up the question whether to go back. The late answer must leave it in place,
    // and its button must still lead back to the seed.
    leave: (page) => page.keyboard.press('Escape'),
    turnTo: {
      begin: (page) => page.getByText('Are you sure you want to go back').waitFor(),
      async isUntouched(page) {
        await press(page, 'Go back');
        await shown(page, 'seed-input').waitFor();
      },
    },
  },
};

test('a late answer changes nothing that people have begun since', { timeout: 300_000 }, async () => {
  const page = await open({ permissions: ['notifications', 'clipboard-read', 'clipboard-write'] });
  const { address = '', secret } = AccountLib.generate.familySeed();
  const { familySeed: seed = '' } = secret;
  // The account must exist on the ledger before it can send a transaction, so this comes before
  // the trust line and the check.
  app.ledger.node.fund(address);
  const limit = { currency: 'EUR', issuer: bank.address, value: '1000' };
  submit({ address, seed }, { TransactionType: 'TrustSet', LimitAmount: limit });
  // This is the check that openCheck looks for. The amount is in drops, a million to one XRP, so
  // it is worth 7 XRP.
  submit(bob, { TransactionType: 'CheckCreate', Destination: address, SendMax: '7000000' });
  await addAccount(page, { address, seed, name: 'Everyday' });

  for (const [place, { call, lead, act, leave, turnTo = payment, outcome }] of Object.entries(cases)) {
    await lead(page);
    // This comes after lead, so calls of the same name that only load the screen get their
    // answers. It comes before act, so the call that matters can't slip through.
    const answer = holdAnswer(page, app, call);
    await act(page);
    // Leaving earlier could stop the task before it has asked, and then no answer would be late.
    await answer.asked;
    await leave(page);
    await turnTo.begin(page);
    await answer.letGo();
    await turnTo.isUntouched(page);
    expect(await page.getByRole('dialog').count(), place).toBe(0);
    await outcome?.(page);
    // Whatever the case has left open is closed, and the app returns to the first tab, where the
    // next lead begins. The steps are awaited in turn, so that the tab doesn't change while
    // screens are still closing.
    await page.evaluate(async () => {
      await window.inside.Navigator.uncover();
      await window.inside.Navigator.popToRoot();
      window.inside.Navigator.navigateToTab('Home');
    });
  }
});

test("a contact that is stored late doesn't close the screen that people have opened since", async () => {
  const page = await open({ permissions: ['notifications'] });
  await page.evaluate(async () => {
    const { ContactRepository, Navigator } = window.inside;
    const { add } = ContactRepository;
    const stored = new Promise((resolve) => Object.assign(window, { finish: resolve }));
    // The real function runs only after the promise is fulfilled, and with the repository as its
    // "this", which it would lose when taken out of the object.
    ContactRepository.add = async (contact) => {
      await stored;
      return add.call(ContactRepository, contact);
    };
    Navigator.navigateToTab('Settings');
  });
  await page.getByRole('button', { name: 'Address book' }).click();
  await press(page, 'Add contact');
  await shown(page, 'name-input').fill('Robert');
  await shown(page, 'address-input').fill(bob.address);
  await shown(page, 'save-button').click();
  await press(page, 'Back');
  await shown(page, 'address-book-view').waitFor();
  // This calls the function that was put on the window above. Object() gives back the same window,
  // but with a type that lets the test call it.
  await page.evaluate(() => Object(window).finish());
  await page.getByRole('button', { name: 'Robert' }).click();
  await shown(page, 'edit-contact-view').waitFor();
});

test.each([
  ['in a dialog while people wait for it', false],
  ['in a toast when people have moved on', true],
])("a price that can't be loaded is reported %s", async (_, isBusy) => {
  const page = await open({ permissions: ['notifications'], expected: /status of 500/ });
  await addAccount(page, accounts.alice);
  // The function is replaced as soon as the promise below is created, so the real one is in place
  // long before the test calls it.
  let fail = () => {};
  const held = new Promise<void>((resolve) => {
    fail = resolve;
  });
  // The backend calls "until" when the request arrives. This tells the test that the app has
  // asked, and the returned promise holds the error back until fail() is called.
  const asked = new Promise<void>((resolve) => {
    const until = () => {
      resolve();
      return held;
    };
    app.backend.failNext({ call: 'GET /rates/{currency}', status: 500, until });
  });
  await shown(page, 'send-button').click();
  await asked;
  // The sheet for switching accounts opens while the price is still awaited. A dialog about the
  // price would now cover something that people have begun.
  if (isBusy) {
    await page.evaluate(() => void window.inside.Navigator.showOverlay('overlay.SwitchAccount'));
    await shown(page, 'switch-account-overlay').waitFor();
  }
  fail();
  const notice = page.getByRole('dialog').getByText('Unable to fetch currency rate');
  if (isBusy) await awaitToast(page, 'Unable to fetch currency rate');
  else await notice.waitFor();
  // A toast isn't part of a dialog, so the same text must be found in no dialog if people are
  // busy, and in exactly one if they wait.
  expect(await notice.count()).toBe(isBusy ? 0 : 1);
});
