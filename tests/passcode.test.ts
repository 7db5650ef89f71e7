/**
 * Changes of the app's passcode. Whatever happens meanwhile, one passcode opens everything.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { AccountLib } from '#/ledger/account';
import { accounts, type KnownAccount } from '../sandbox/fixtures/accounts';
import { addAccount } from './support/accounts';
import { openBrowser } from './support/browser';
import { serveInside } from './support/inside';
import { passcode } from './support/new-user';
import { acceptReview } from './support/sign-review';
import { wallets } from './support/wallet';

const app = serveInside();
const open = wallets(app, openBrowser());
const { alice, bob } = accounts;
const newPasscode = '918273';

/**
 * Playwright refuses to act when a locator matches several elements. The filter leaves out hidden
 * ones that have the same id.
 */
const shown = (page: Page, id: string) => page.getByTestId(id).filter({ visible: true });

/**
 * Presses a button of a question, and waits until the question is gone. Only then do keys reach the screen beneath it.
 */
async function press(page: Page, name: string): Promise<void> {
  // Without `exact`, a name also matches as part of a longer one. The wait below ends only when no
  // button with this name is left.
  const button = page.getByRole('button', { name, exact: true });
  await button.tap();
  await button.waitFor({ state: 'detached' });
}

/**
 * The accounts are added one after the other, as they share one page. Without arguments, the
 * wallet has no account.
 */
async function openWallet(...known: KnownAccount[]): Promise<Page> {
  const page = await open({ permissions: ['notifications'] });
  for (const account of known) await addAccount(page, account);
  return page;
}

/**
 * `push` can return before the screen is there, so this waits for the first question. Keys typed
 * earlier could get lost.
 */
async function openChange(page: Page): Promise<void> {
  await page.evaluate(() => window.inside.Navigator.push('app.Settings.Security.ChangePasscode'));
  await page.getByText('Enter your old passcode').waitFor();
}

/** Types each entry as soon as the app asks for it. */
async function type(page: Page, ...entries: [question: string, digits: string][]): Promise<void> {
  for (const [question, digits] of entries) {
    // `exact` matters here: "Enter your new passcode" is also the beginning of "Enter your new
    // passcode again", and the digits would go to the wrong step.
    await page.getByText(question, { exact: true }).waitFor();
    await page.keyboard.type(digits);
  }
}

const oldOne = 'Enter your old passcode';
const newOne = 'Enter your new passcode';
const again = 'Enter your new passcode again';

test('the new passcode unlocks the app and signs, and the old one is refused', async () => {
  const page = await openWallet(alice);
  await openChange(page);
  // After `123456` the app asks a question first. Its button leads back to the choice of a new
  // passcode, so the next entries begin there.
  await type(page, [oldOne, passcode], [newOne, '123456']);
  await press(page, 'Change Passcode');
  // The repetition differs on purpose. After the message, the app asks for the new passcode again,
  // but not for the old one.
  await type(page, [newOne, newPasscode], [again, passcode]);
  await page.getByText('The new passcodes do not match.').waitFor();
  await press(page, 'OK');
  await type(page, [newOne, newPasscode], [again, newPasscode]);
  await page.getByText('Your passcode change was successfull!').waitFor();

  // A timestamp of 1 is one second after the start of 1970, so the app must be locked after the
  // reload. The write has to be finished before the page goes away.
  await page.evaluate(() => {
    const { CoreRepository, disk } = window.inside;
    CoreRepository.saveSettings({ lastUnlockedTimestamp: 1 });
    return disk.settled();
  });
  await page.reload();
  await shown(page, 'lock-overlay').waitFor();
  await page.keyboard.type(newPasscode);
  await shown(page, 'tab-Home').waitFor();

  // The amount is in drops, a millionth of an XRP each, so this is 1.25 XRP.
  const payment = { TransactionType: 'Payment', Destination: bob.address, Amount: '1250000' };
  // The backend gives a link to the request, which the event below hands to the running app.
  // `reports` fills when the app sends its answer.
  const { link, reports } = app.backend.createRequest({ request_json: payment });
  await page.evaluate((detail) => window.dispatchEvent(new CustomEvent('kelvo:open-link', { detail })), link);
  await acceptReview(page);
  await page.keyboard.type(newPasscode);
  await expect.poll(() => reports[0]?.signed_blob).toBeTruthy();
  // The app forgets the report when it has the answer. Without it, the app would report again after the reload, and the
  // backend would refuse that.
  const unsent = () =>
    page.evaluate(async () => {
      // The value is read before the wait. What this returns has therefore reached the disk, or
      // something newer has, when the test reloads the page.
      const { disk } = window.inside;
      const requests = disk.get('preferences', 'SIGNED_REQUESTS');
      await disk.settled();
      return requests;
    });
  await expect.poll(unsent).not.toContain('signed_blob');
  await page.reload();

  await shown(page, 'tab-Home').waitFor();
  await openChange(page);
  // Six refusals of the old passcode show that it is no longer valid. They also use up the
  // attempts, so even the right passcode is then answered with a wait of one minute.
  for (let attempt = 1; attempt <= 6; attempt++) {
    await page.keyboard.type(passcode);
    await page.getByText('Error: Invalid passcode').waitFor();
    await press(page, 'OK');
  }
  await page.keyboard.type(newPasscode);
  await page.getByText('Please try again in 1 minute.').waitFor();
});

test('people read that a new passcode could not be stored, and the old one still works', async () => {
  const page = await openWallet(alice);
  await openChange(page);
  await type(page, [oldOne, passcode], [newOne, newPasscode]);
  // The old passcode has been checked by now. If the function were replaced earlier, that check
  // could use up the one failure prepared below.
  await page.getByText(again).waitFor();
  await page.evaluate(() => {
    const { CoreRepository } = window.inside;
    const { hashPasscode } = CoreRepository;
    // Fails for a single call: the original is put back first, then an empty hash is returned.
    // Later checks, such as those in `look`, work as usual.
    CoreRepository.hashPasscode = async () => {
      CoreRepository.hashPasscode = hashPasscode;
      return '';
    };
  });
  await page.keyboard.type(newPasscode);
  await page.getByText('Unable to store the passcode.').waitFor();
  // `press` isn't used, because it waits until no `OK` button is left, and a second message
  // follows this one.
  await page.getByRole('button', { name: 'OK', exact: true }).tap();
  await page.getByText('Unexpected error occurred.').waitFor();
  expect(await look(page)).toEqual({ passcode, open: 1 });
});

test('an app that has opened without the passcode asks for it before it stores a key', async () => {
  const page = await openWallet();
  // The reload drops what the page held in memory, and nobody types the passcode afterwards. The
  // app therefore has no key when the new account is to be stored.
  await page.reload();
  await shown(page, 'add-account-button').tap();
  await shown(page, 'degen-radio-button').tap();
  // Runs twice from the same screen, first to be cancelled and then to be completed.
  const store = async () => {
    await shown(page, 'next-button').tap();
    await press(page, 'I accept the risk');
    await shown(page, 'auth-overlay').waitFor();
  };
  await store();
  await press(page, 'Cancel');
  // Without this wait, the second `store` could take the closing overlay for a new one, and the
  // digits would be lost.
  await shown(page, 'auth-overlay').waitFor({ state: 'detached' });
  await store();
  await page.keyboard.type(passcode);
  await shown(page, 'activate-account-button').waitFor();
  expect(await look(page)).toEqual({ passcode, open: 1 });
});

/** Returns the current passcode, and the number of vaults that it opens. */
const look = (page: Page) =>
  page.evaluate(
    async (passcodes) => {
      const { AccountRepository, CoreRepository, Vault } = window.inside;
      // The hashes keep the order of the passcodes. If only the second is accepted, the key has
      // index 1, which leads back to `918273`. Vaults that this key doesn't open are left out of
      // the count.
      const hashes = await Promise.all(passcodes.map((digits) => CoreRepository.checkPasscode(digits)));
      const key = hashes.find(Boolean) ?? '';
      const secrets = await Promise.all(
        AccountRepository.getAccounts().map(({ publicKey = '' }) => Vault.open(publicKey, key)),
      );
      return { passcode: passcodes[hashes.indexOf(key)], open: secrets.filter(Boolean).length };
    },
    [passcode, newPasscode],
  );

test('all twenty accounts open after a crash during the change', async () => {
  const known = Array.from({ length: 20 }, (_, index): KnownAccount => {
    const { address = '', secret } = AccountLib.generate.familySeed();
    return { address, seed: secret.familySeed, name: `Account ${index}` };
  });
  let page = await openWallet(...known);
  // Measures a complete change on this machine, so that the crashes below fall within a change
  // however fast it runs. It also leaves the wallet with the new passcode.
  const started = Date.now();
  await page.evaluate((digits) => window.inside.AccountRepository.changePasscode(digits), newPasscode);
  const usualMs = Date.now() - started;

  let current = newPasscode;
  for (const share of [0.3, 0.7, 1]) {
    // Each round switches to the other passcode, starting from the one that survived the last
    // crash.
    const next = current === passcode ? newPasscode : passcode;
    await openChange(page);
    await type(page, [oldOne, current], [newOne, next], [again, next]);
    // The change begins a moment later, because people need time to read this text.
    await page.getByText('Encrypting...').waitFor();
    const session = await page.context().newCDPSession(page);
    const death = page.waitForEvent('crash');
    // If a change takes 4000 ms, the crashes come after 2700, 4300 and 5500 ms. The 1500 ms allow
    // for the pause before the change begins. `death` is set up first, so the crash can't be
    // missed.
    setTimeout(() => session.send('Page.crash').catch(() => {}), 1500 + share * usualMs);
    await death;

    // The new page belongs to the same context and so finds the storage as the crash left it.
    const fresh = await page.context().newPage();
    await page.close();
    page = fresh;
    await page.goto(app.url);
    await shown(page, 'tab-Home').or(shown(page, 'lock-overlay')).waitFor();
    const found = await look(page);
    // Either passcode may be the valid one, depending on how far the change got. What counts is
    // that it opens all accounts, not only some.
    expect(found).toEqual({ passcode: expect.any(String), open: known.length });
    current = found.passcode ?? '';
    // The app may come back locked or open. The next round needs it open.
    if (await shown(page, 'lock-overlay').isVisible()) await page.keyboard.type(current);
    await shown(page, 'tab-Home').waitFor();
  }
});
